#include "game/spare/online/NetWorkSocket.h"

#include <atomic>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <deque>
#include <mutex>
#include <thread>

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/base/Log.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/spare/online/Frames.h"

namespace game {

namespace {

constexpr std::chrono::seconds kConnectTimeout(10);
constexpr int kMaxMessagesPerFrame = 6; // passed to the game
constexpr size_t kMaxReceived = 1'000;  // received messages; when reached, reading pauses

std::string NameOf(int socket) {
    sockaddr_in address{};
    socklen_t size = sizeof(address);
    char text[INET_ADDRSTRLEN] = "";
    getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
    inet_ntop(AF_INET, &address.sin_addr, text, sizeof(text));
    return text + (":" + std::to_string(ntohs(address.sin_port)));
}

} // namespace

// One connection, from the attempt to its end.
class NetWorkSocket::Connection {
  public:
    // `received`: messages of the previous connection that the game hasn't handled yet.
    Connection(const sockaddr_in& server, std::deque<std::string> received)
        : socket_(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)),
          wake_(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)), m_ReceiveQueue(std::move(received)),
          worker_([this, server] { Work(server); }) {}
    ~Connection() {
        End();
        close(socket_);
        close(wake_);
    }

    enum class State { Connecting, Open, Closed };
    State state() const { return state_; }

    void Send(std::string frame) {
        {
            std::lock_guard lock(mutex_);
            m_SendQueue.push_back(std::move(frame));
        }
        Wake();
    }
    std::optional<std::string> Next() {
        std::lock_guard lock(mutex_);
        if (m_ReceiveQueue.empty()) return {};
        std::string frame = std::move(m_ReceiveQueue.front());
        m_ReceiveQueue.pop_front();
        return frame;
    }
    std::deque<std::string> Rest() {
        std::lock_guard lock(mutex_);
        return std::move(m_ReceiveQueue);
    }
    void End() {
        isEnding_ = true;
        Wake();
        if (worker_.joinable()) worker_.join();
    }

  private:
    void Wake() { eventfd_write(wake_, 1); }

    void Work(const sockaddr_in& server) {
        if (std::string error = Open(server); error.empty()) {
            state_ = State::Open;
            GameDebug::Log("连接成功");
            Transfer();
            GameDebug::Log(FormatText("服务器{0}断开连接", NameOf(socket_)));
        } else {
            GameDebug::Log("连接失败" + error);
        }
        shutdown(socket_, SHUT_RDWR);
        state_ = State::Closed;
    }

    // Returns what went wrong, or an empty string.
    std::string Open(const sockaddr_in& server) {
        const int yes = 1;
        setsockopt(socket_, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof(yes));
        if (connect(socket_, reinterpret_cast<const sockaddr*>(&server), sizeof(server)) == 0) return {};
        if (errno != EINPROGRESS) return std::strerror(errno);
        const auto late = std::chrono::steady_clock::now() + kConnectTimeout;
        while (!Wait(POLLOUT, 100)) {
            if (isEnding_) return "closed";
            if (std::chrono::steady_clock::now() > late) return "timeout";
        }
        int error = 0;
        socklen_t size = sizeof(error);
        getsockopt(socket_, SOL_SOCKET, SO_ERROR, &error, &size);
        return error ? std::strerror(error) : "";
    }

    // Returns those `events` that the socket is ready for; 0 after a timeout or a call of `Wake`.
    short Wait(short events, int milliseconds) {
        pollfd both[] = {{events ? socket_ : -1, events, 0}, {wake_, POLLIN, 0}};
        poll(both, 2, milliseconds);
        eventfd_t calls;
        if (both[1].revents) eventfd_read(wake_, &calls);
        return both[0].revents;
    }

    void Transfer() {
        FrameStream stream;
        std::string sending;
        while (!isEnding_) {
            bool isFull;
            {
                std::lock_guard lock(mutex_);
                for (; sending.empty() && !m_SendQueue.empty(); m_SendQueue.pop_front())
                    sending = std::move(m_SendQueue.front());
                isFull = m_ReceiveQueue.size() >= kMaxReceived;
            }
            constexpr int kRecheckPause = 20; // milliseconds until it checks whether the queue has room again
            const short ready =
                Wait(static_cast<short>((isFull ? 0 : POLLIN) | (sending.empty() ? 0 : POLLOUT)),
                     isFull ? kRecheckPause : -1);
            if (ready & POLLOUT && !SendSome(sending)) return;
            if (ready & (POLLIN | POLLHUP | POLLERR) && !isFull && !ReceiveSome(stream)) return;
        }
    }

    static bool IsStillOpen(ssize_t count) {
        return count > 0 || (count < 0 && (errno == EAGAIN || errno == EINTR));
    }
    bool SendSome(std::string& sending) {
        const ssize_t count = send(socket_, sending.data(), sending.size(), MSG_NOSIGNAL);
        if (count > 0) sending.erase(0, static_cast<size_t>(count));
        return IsStillOpen(count);
    }
    bool ReceiveSome(FrameStream& stream) {
        char m_ReceiveBuffer[2048];
        const ssize_t count = recv(socket_, m_ReceiveBuffer, sizeof(m_ReceiveBuffer), 0);
        if (count <= 0) return IsStillOpen(count);
        try {
            std::vector<std::string> frames = stream.Take({m_ReceiveBuffer, static_cast<size_t>(count)});
            std::lock_guard lock(mutex_);
            for (std::string& frame : frames) m_ReceiveQueue.push_back(std::move(frame));
            return true;
        } catch (const std::exception& error) {
            Log::Error(std::string("the socket is closed: ") + error.what());
            return false;
        }
    }

    const int socket_, wake_;
    std::atomic<State> state_ = State::Connecting;
    std::atomic<bool> isEnding_ = false;
    std::mutex mutex_; // guards both queues
    std::deque<std::string> m_SendQueue, m_ReceiveQueue;
    std::thread worker_; // the last member: it uses the others
};

NetWorkSocket::NetWorkSocket() = default;
NetWorkSocket::~NetWorkSocket() = default;

AsyncLoadProcess NetWorkSocket::Init(const std::string& ip, int port) {
    AsyncLoadProcess process;
    if (Connect(ip, port))
        starting_ = process;
    else
        process.SetComplete();
    return process;
}

bool NetWorkSocket::Connect(const std::string& ip, int port) {
    if (m_Server && m_Server->state() != Connection::State::Closed) return false;
    sockaddr_in server{.sin_family = AF_INET, .sin_port = htons(static_cast<uint16_t>(port))};
    if (inet_pton(AF_INET, ip.c_str(), &server.sin_addr) != 1) {
        GameDebug::Log("连接失败" + ip);
        return false;
    }
    GamePlay::Instance()->OnGameUpdate.Add(this, &NetWorkSocket::Update);
    m_Server = std::make_unique<Connection>(server, m_Server ? m_Server->Rest() : std::deque<std::string>());
    isConnecting_ = true;
    return true;
}

bool NetWorkSocket::IsConnected() const {
    return m_Server && m_Server->state() == Connection::State::Open;
}

bool NetWorkSocket::SendData(std::string_view message) {
    if (!m_Server || m_Server->state() == Connection::State::Closed) return false;
    try {
        m_Server->Send(MakeSendData(message));
        return true;
    } catch (const std::exception& error) {
        Log::Error(std::string("a message isn't sent: ") + error.what());
        return false;
    }
}

void NetWorkSocket::OnClose() {
    if (m_Server) m_Server->End();
}

void NetWorkSocket::Update() {
    if (isConnecting_ && m_Server->state() != Connection::State::Connecting) {
        isConnecting_ = false;
        if (starting_) starting_->SetComplete();
        starting_.reset();
        OnSocketNetComplete.Raise();
    }
    for (int m_ReceiveCount = 0; m_ReceiveCount < kMaxMessagesPerFrame; ++m_ReceiveCount) {
        std::optional<std::string> frame = m_Server->Next();
        if (!frame) return;
        std::optional<SocketMessage> message = MakeReceiveData(*std::move(frame));
        if (!message) continue;
        const std::string digits = std::to_string(message->protocol);
        EventCenter::Dispatch(Received(digits.c_str()), message->protocol, message->bytes);
    }
}

} // namespace game
