#include "desktop/server/SocketPort.h"

#include <cerrno>
#include <list>
#include <stdexcept>
#include <string>
#include <vector>

#include <arpa/inet.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

namespace desktop {

namespace {

constexpr size_t kMaxUnsentBytes = 1 << 20; // bytes of unsent answers; when reached, reading pauses

struct Client {
    int socket;
    std::string receivedBytes, unsentAnswers;

    // A frame from the game has a length, a flag, a checksum and a message. An answer is the same with a
    // protocol number after the length.
    void AnswerFrames() {
        auto readLength = [](const std::string& bytes) {
            return static_cast<size_t>(static_cast<unsigned char>(bytes[0]) |
                                       static_cast<unsigned char>(bytes[1]) << 8);
        };
        while (receivedBytes.size() >= 2 && receivedBytes.size() >= readLength(receivedBytes) + 2) {
            const size_t frameLength = readLength(receivedBytes), answerLength = frameLength + 2;
            if (answerLength <= UINT16_MAX) { // drops a frame whose answer would be too long
                unsentAnswers += {static_cast<char>(answerLength), static_cast<char>(answerLength >> 8)};
                unsentAnswers += {static_cast<char>(SocketPort::kProtocol), 0};
                unsentAnswers += receivedBytes.substr(2, frameLength);
            }
            receivedBytes.erase(0, frameLength + 2);
        }
    }

    // Returns false if the client has disconnected.
    bool ReceiveAndSend(short readyEvents) {
        char buffer[4096];
        if (readyEvents & (POLLIN | POLLHUP | POLLERR)) {
            const ssize_t receivedByteCount = recv(socket, buffer, sizeof(buffer), 0);
            if (receivedByteCount == 0 || (receivedByteCount < 0 && errno != EAGAIN)) return false;
            if (receivedByteCount > 0) receivedBytes.append(buffer, static_cast<size_t>(receivedByteCount));
            AnswerFrames();
        }
        if (unsentAnswers.empty()) return true;
        const ssize_t sentByteCount = send(socket, unsentAnswers.data(), unsentAnswers.size(), MSG_NOSIGNAL);
        if (sentByteCount > 0) unsentAnswers.erase(0, static_cast<size_t>(sentByteCount));
        return sentByteCount > 0 || errno == EAGAIN;
    }
};

} // namespace

SocketPort::SocketPort(int port, const std::string& host)
    : listeningSocket_(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)),
      endEvent_(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {
    const int yes = 1;
    setsockopt(listeningSocket_, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(static_cast<uint16_t>(port))};
    socklen_t addressSize = sizeof(address);
    const bool isValidAddress = inet_pton(AF_INET, host.c_str(), &address.sin_addr) == 1;
    if (!isValidAddress || bind(listeningSocket_, reinterpret_cast<sockaddr*>(&address), addressSize) != 0 ||
        listen(listeningSocket_, 8) != 0) {
        close(listeningSocket_);
        close(endEvent_);
        throw std::runtime_error("the socket server can't open port " + std::to_string(port) + " at " + host);
    }
    getsockname(listeningSocket_, reinterpret_cast<sockaddr*>(&address), &addressSize);
    port_ = ntohs(address.sin_port);
    thread_ = std::thread([this] { RunServer(); });
}

SocketPort::~SocketPort() {
    eventfd_write(endEvent_, 1);
    thread_.join();
    close(listeningSocket_);
    close(endEvent_);
}

void SocketPort::RunServer() {
    std::list<Client> clients;
    bool isOutOfSockets =
        false; // no client can be accepted, usually for lack of file descriptors; retried soon
    for (std::vector<pollfd> pollEntries; pollEntries.empty() || !pollEntries[0].revents;) {
        pollEntries = {{endEvent_, POLLIN, 0},
                       {listeningSocket_, static_cast<short>(isOutOfSockets ? 0 : POLLIN), 0}};
        for (const Client& client : clients)
            pollEntries.push_back(
                {client.socket,
                 static_cast<short>((client.unsentAnswers.size() < kMaxUnsentBytes ? POLLIN : 0) |
                                    (client.unsentAnswers.empty() ? 0 : POLLOUT)),
                 0});
        poll(pollEntries.data(), pollEntries.size(), isOutOfSockets ? 500 : -1);
        size_t pollIndex = 2;
        for (auto client = clients.begin(); client != clients.end();) {
            const short readyEvents = pollEntries[pollIndex++].revents;
            if (!readyEvents || client->ReceiveAndSend(readyEvents)) {
                ++client;
                continue;
            }
            close(client->socket);
            client = clients.erase(client);
        }
        isOutOfSockets = false;
        if (!pollEntries[1].revents) continue;
        const int clientSocket = accept4(listeningSocket_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        isOutOfSockets = clientSocket < 0;
        if (!isOutOfSockets) clients.push_back({clientSocket, {}, {}});
    }
    for (const Client& client : clients) close(client.socket);
}

} // namespace desktop
