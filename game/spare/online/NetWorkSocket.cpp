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
constexpr int kMaxMessagesPerFrame = 6;      // passed to the game
constexpr size_t kMaxReceivedFrames = 1'000; // received messages; when reached, reading pauses

std::string LocalAddressOf(int socket) {
    sockaddr_in address{};
    socklen_t size = sizeof(address);
    char ip[INET_ADDRSTRLEN] = "";
    getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
    inet_ntop(AF_INET, &address.sin_addr, ip, sizeof(ip));
    return ip + (":" + std::to_string(ntohs(address.sin_port)));
}

} // namespace

// One connection, from the attempt to its end.
class NetWorkSocket::Connection {
  public:
    // `unhandledFrames`: messages of the previous connection that the game hasn't handled yet.
    Connection(const sockaddr_in& serverAddress, std::deque<std::string> unhandledFrames)
        : socket_(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)),
          wakeEvent_(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)), m_ReceiveQueue(std::move(unhandledFrames)),
          worker_([this, serverAddress] { RunWorker(serverAddress); }) {}
    ~Connection() {
        Close();
        close(socket_);
        close(wakeEvent_);
    }

    enum class State { Connecting, Open, Closed };
    State state() const { return state_; }

    void Send(std::string frame) {
        {
            std::lock_guard lock(mutex_);
            m_SendQueue.push_back(std::move(frame));
        }
        WakeWorker();
    }
    std::optional<std::string> TakeNextFrame() {
        std::lock_guard lock(mutex_);
        if (m_ReceiveQueue.empty()) return {};
        std::string frame = std::move(m_ReceiveQueue.front());
        m_ReceiveQueue.pop_front();
        return frame;
    }
    std::deque<std::string> TakeUnhandledFrames() {
        std::lock_guard lock(mutex_);
        return std::move(m_ReceiveQueue);
    }
    void Close() {
        isClosing_ = true;
        WakeWorker();
        if (worker_.joinable()) worker_.join();
    }

  private:
    void WakeWorker() { eventfd_write(wakeEvent_, 1); }

    void RunWorker(const sockaddr_in& serverAddress) {
        if (std::string error = OpenSocket(serverAddress); error.empty()) {
            state_ = State::Open;
            GameDebug::Log("连接成功");
            TransferFrames();
            GameDebug::Log(FormatText("服务器{0}断开连接", LocalAddressOf(socket_)));
        } else {
            GameDebug::Log("连接失败" + error);
        }
        shutdown(socket_, SHUT_RDWR);
        state_ = State::Closed;
    }

    // Returns what went wrong, or an empty string.
    std::string OpenSocket(const sockaddr_in& serverAddress) {
        const int isEnabled = 1;
        setsockopt(socket_, IPPROTO_TCP, TCP_NODELAY, &isEnabled, sizeof(isEnabled));
        if (connect(socket_, reinterpret_cast<const sockaddr*>(&serverAddress), sizeof(serverAddress)) == 0)
            return {};
        if (errno != EINPROGRESS) return std::strerror(errno);
        const auto deadline = std::chrono::steady_clock::now() + kConnectTimeout;
        while (!WaitForEvents(POLLOUT, 100)) {
            if (isClosing_) return "closed";
            if (std::chrono::steady_clock::now() > deadline) return "timeout";
        }
        int error = 0;
        socklen_t size = sizeof(error);
        getsockopt(socket_, SOL_SOCKET, SO_ERROR, &error, &size);
        return error ? std::strerror(error) : "";
    }

    // Returns those `events` that the socket is ready for; 0 after a timeout or a call of `WakeWorker`.
    short WaitForEvents(short events, int milliseconds) {
        pollfd pollEntries[] = {{events ? socket_ : -1, events, 0}, {wakeEvent_, POLLIN, 0}};
        poll(pollEntries, 2, milliseconds);
        eventfd_t wakeCount;
        if (pollEntries[1].revents) eventfd_read(wakeEvent_, &wakeCount);
        return pollEntries[0].revents;
    }

    void TransferFrames() {
        FrameStream stream;
        std::string unsentBytes;
        while (!isClosing_) {
            bool isQueueFull;
            {
                std::lock_guard lock(mutex_);
                for (; unsentBytes.empty() && !m_SendQueue.empty(); m_SendQueue.pop_front())
                    unsentBytes = std::move(m_SendQueue.front());
                isQueueFull = m_ReceiveQueue.size() >= kMaxReceivedFrames;
            }
            constexpr int kRecheckPause = 20; // milliseconds until it checks whether the queue has room again
            const short readyEvents = WaitForEvents(
                static_cast<short>((isQueueFull ? 0 : POLLIN) | (unsentBytes.empty() ? 0 : POLLOUT)),
                isQueueFull ? kRecheckPause : -1);
            if (readyEvents & POLLOUT && !SendUnsentBytes(unsentBytes)) return;
            if (readyEvents & (POLLIN | POLLHUP | POLLERR) && !isQueueFull && !ReceiveFrames(stream)) return;
        }
    }

    static bool IsStillOpen(ssize_t byteCount) {
        return byteCount > 0 || (byteCount < 0 && (errno == EAGAIN || errno == EINTR));
    }
    bool SendUnsentBytes(std::string& unsentBytes) {
        const ssize_t byteCount = send(socket_, unsentBytes.data(), unsentBytes.size(), MSG_NOSIGNAL);
        if (byteCount > 0) unsentBytes.erase(0, static_cast<size_t>(byteCount));
        return IsStillOpen(byteCount);
    }
    bool ReceiveFrames(FrameStream& stream) {
        char m_ReceiveBuffer[2048];
        const ssize_t byteCount = recv(socket_, m_ReceiveBuffer, sizeof(m_ReceiveBuffer), 0);
        if (byteCount <= 0) return IsStillOpen(byteCount);
        try {
            std::vector<std::string> frames =
                stream.AddBytes({m_ReceiveBuffer, static_cast<size_t>(byteCount)});
            std::lock_guard lock(mutex_);
            for (std::string& frame : frames) m_ReceiveQueue.push_back(std::move(frame));
            return true;
        } catch (const std::exception& error) {
            Log::Error(std::string("the socket is closed: ") + error.what());
            return false;
        }
    }

    const int socket_, wakeEvent_; // file descriptors; `wakeEvent_` interrupts the worker's wait
    std::atomic<State> state_ = State::Connecting;
    std::atomic<bool> isClosing_ = false;
    std::mutex mutex_;                                   // guards both queues
    std::deque<std::string> m_SendQueue, m_ReceiveQueue; // whole frames
    std::thread worker_;                                 // the last member: it uses the others
};

NetWorkSocket::NetWorkSocket() = default;
NetWorkSocket::~NetWorkSocket() = default;

AsyncLoadProcess NetWorkSocket::Init(const std::string& ip, int port) {
    AsyncLoadProcess process;
    if (Connect(ip, port))
        initProcess_ = process;
    else
        process.SetComplete();
    return process;
}

bool NetWorkSocket::Connect(const std::string& ip, int port) {
    if (m_Server && m_Server->state() != Connection::State::Closed) return false;
    sockaddr_in serverAddress{.sin_family = AF_INET, .sin_port = htons(static_cast<uint16_t>(port))};
    if (inet_pton(AF_INET, ip.c_str(), &serverAddress.sin_addr) != 1) {
        GameDebug::Log("连接失败" + ip);
        return false;
    }
    GamePlay::Instance()->OnGameUpdate.Add(this, &NetWorkSocket::Update);
    m_Server = std::make_unique<Connection>(serverAddress, m_Server ? m_Server->TakeUnhandledFrames()
                                                                    : std::deque<std::string>());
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
    if (m_Server) m_Server->Close();
}

void NetWorkSocket::Update() {
    if (isConnecting_ && m_Server->state() != Connection::State::Connecting) {
        isConnecting_ = false;
        if (initProcess_) initProcess_->SetComplete();
        initProcess_.reset();
        OnSocketNetComplete.Raise();
    }
    for (int m_ReceiveCount = 0; m_ReceiveCount < kMaxMessagesPerFrame; ++m_ReceiveCount) {
        std::optional<std::string> frame = m_Server->TakeNextFrame();
        if (!frame) return;
        std::optional<SocketMessage> message = MakeReceiveData(*std::move(frame));
        if (!message) continue;
        const std::string protocolText = std::to_string(message->protocol);
        EventCenter::Dispatch(Received(protocolText.c_str()), message->protocol, message->bytes);
    }
}

} // namespace game
