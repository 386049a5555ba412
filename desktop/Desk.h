// Stand-ins for a phone's services and for the game server. Create a `Desk` before the game starts and keep
// it until the game ends. If the settings name a real server, only the phone's services are replaced:
//
//     desktop::Desk desk;
//     game::StartGame();
#pragma once

#include <memory>

namespace desktop {

class DesktopPhone;
class GameServer;
class LoopbackPort;

class Desk {
  public:
    // Needs a current `Runtime`. In real time, the game reaches the server through a port; in simulated time,
    // requests are answered directly. Pass a `server` to share it between devices; otherwise, creates one.
    explicit Desk(std::shared_ptr<GameServer> server = {});
    ~Desk();

    const std::shared_ptr<DesktopPhone> phone;
    std::shared_ptr<GameServer> server; // null if the settings name a real one

  private:
    std::unique_ptr<LoopbackPort> port_;
};

} // namespace desktop
