// Answers the game's socket: each message comes back as protocol 1, on a thread of its own, until it is
// destroyed.
#pragma once

#include <string>
#include <thread>

namespace desktop {

class SocketPort {
  public:
    static constexpr int kProtocol = 1;
    // Port 0 takes a free one. Throws when it can't have it.
    explicit SocketPort(int port = 0, const std::string& host = "127.0.0.1");
    ~SocketPort();
    int Port() const { return port_; }

  private:
    void Work();
    int listening_, ends_, port_ = 0;
    std::thread worker_;
};

} // namespace desktop
