// Asks the server for the latest version of the game.
#pragma once

#include <string>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class MyWWWDownloader : public Singleton<MyWWWDownloader> {
  public:
    // Writes the answer to `HConstant::SERVIER_GAME_VERSION`, which keeps its value if the request fails.
    AsyncLoadProcess StartDownLoad(const std::string& address);
};

} // namespace game
