// Asks which version of the game the server has.
#pragma once

#include <string>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class MyWWWDownloader : public Singleton<MyWWWDownloader> {
  public:
    // The answer is HConstant::SERVIER_GAME_VERSION, which keeps its value when there is none.
    AsyncLoadProcess StartDownLoad(const std::string& address);
};

} // namespace game
