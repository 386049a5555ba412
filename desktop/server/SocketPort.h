// Echo server for the game's socket: sends each message back, with the protocol number 1. Runs on its own
// thread until it is destroyed.
#pragma once

#include <string>
#include <thread>

namespace desktop {

class SocketPort {
  public:
    static constexpr int kProtocol = 1;
    // Port 0 picks a free port. Throws if the port can't be opened.
    explicit SocketPort(int port = 0, const std::string& host = "127.0.0.1");
    ~SocketPort();
    int Port() const { return port_; }

  private:
    void RunServer();
    int listeningSocket_, endEvent_, port_ = 0;
    std::thread thread_;
};

} // namespace desktop
