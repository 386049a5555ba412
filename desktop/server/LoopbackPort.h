// Carries the game server over HTTP, on a thread of its own, until it is destroyed.
#pragma once

#include <memory>
#include <string>

namespace desktop {

class GameServer;

class LoopbackPort {
  public:
    // Only this machine reaches it, unless `host` names another address of it. Port 0 takes a free one.
    // Throws when it can't have the port.
    explicit LoopbackPort(GameServer& server, int port = 0, const std::string& host = "127.0.0.1");
    ~LoopbackPort();

    std::string Address() const { return address_; } // "http://127.0.0.1:40123"

  private:
    struct Carrier;
    std::unique_ptr<Carrier> carrier_;
    std::string address_;
};

} // namespace desktop
