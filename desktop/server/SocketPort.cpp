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

constexpr size_t kMaxUnsent = 1 << 20; // bytes of unsent answers; when reached, reading pauses

struct Client {
    int socket;
    std::string received, answers;

    // A frame from the game has a length, a flag, a checksum and a message. An answer is the same with a
    // protocol number after the length.
    void Answer() {
        auto number = [](const std::string& bytes) {
            return static_cast<size_t>(static_cast<unsigned char>(bytes[0]) |
                                       static_cast<unsigned char>(bytes[1]) << 8);
        };
        while (received.size() >= 2 && received.size() >= number(received) + 2) {
            const size_t length = number(received), answer = length + 2;
            if (answer <= UINT16_MAX) { // drops a frame whose answer would be too long
                answers += {static_cast<char>(answer), static_cast<char>(answer >> 8)};
                answers += {static_cast<char>(SocketPort::kProtocol), 0};
                answers += received.substr(2, length);
            }
            received.erase(0, length + 2);
        }
    }

    // Returns false if the client has disconnected.
    bool Serve(short ready) {
        char part[4096];
        if (ready & (POLLIN | POLLHUP | POLLERR)) {
            const ssize_t count = recv(socket, part, sizeof(part), 0);
            if (count == 0 || (count < 0 && errno != EAGAIN)) return false;
            if (count > 0) received.append(part, static_cast<size_t>(count));
            Answer();
        }
        if (answers.empty()) return true;
        const ssize_t count = send(socket, answers.data(), answers.size(), MSG_NOSIGNAL);
        if (count > 0) answers.erase(0, static_cast<size_t>(count));
        return count > 0 || errno == EAGAIN;
    }
};

} // namespace

SocketPort::SocketPort(int port, const std::string& host)
    : listening_(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)),
      ends_(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {
    const int yes = 1;
    setsockopt(listening_, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(static_cast<uint16_t>(port))};
    socklen_t size = sizeof(address);
    const bool isAddress = inet_pton(AF_INET, host.c_str(), &address.sin_addr) == 1;
    if (!isAddress || bind(listening_, reinterpret_cast<sockaddr*>(&address), size) != 0 ||
        listen(listening_, 8) != 0) {
        close(listening_);
        close(ends_);
        throw std::runtime_error("the socket server can't open port " + std::to_string(port) + " at " + host);
    }
    getsockname(listening_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
    worker_ = std::thread([this] { Work(); });
}

SocketPort::~SocketPort() {
    eventfd_write(ends_, 1);
    worker_.join();
    close(listening_);
    close(ends_);
}

void SocketPort::Work() {
    std::list<Client> clients;
    bool isFull = false; // no client can be accepted, usually for lack of file descriptors; retried soon
    for (std::vector<pollfd> all; all.empty() || !all[0].revents;) {
        all = {{ends_, POLLIN, 0}, {listening_, static_cast<short>(isFull ? 0 : POLLIN), 0}};
        for (const Client& client : clients)
            all.push_back({client.socket,
                           static_cast<short>((client.answers.size() < kMaxUnsent ? POLLIN : 0) |
                                              (client.answers.empty() ? 0 : POLLOUT)),
                           0});
        poll(all.data(), all.size(), isFull ? 500 : -1);
        size_t index = 2;
        for (auto client = clients.begin(); client != clients.end();) {
            const short ready = all[index++].revents;
            if (!ready || client->Serve(ready)) {
                ++client;
                continue;
            }
            close(client->socket);
            client = clients.erase(client);
        }
        isFull = false;
        if (!all[1].revents) continue;
        const int client = accept4(listening_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        isFull = client < 0;
        if (!isFull) clients.push_back({client, {}, {}});
    }
    for (const Client& client : clients) close(client.socket);
}

} // namespace desktop
