// What a program on a desktop puts in before it starts the game: a phone's services and, unless the settings
// name a real one, the game server. Both go with it.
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
    // Inside a run; one in real time gets its server on a port, others hear it directly. `server`: one that
    // several devices share, instead of its own.
    explicit Desk(std::shared_ptr<GameServer> server = {});
    ~Desk();

    const std::shared_ptr<DesktopPhone> phone;
    std::shared_ptr<GameServer> server; // none where the settings name one

  private:
    std::unique_ptr<LoopbackPort> port_;
};

} // namespace desktop
