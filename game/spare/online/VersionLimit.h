// Asks the server whether this version of the game may play the older battles.
#pragma once

#include "game/core/Singleton.h"

namespace game {

class VersionLimit : public Singleton<VersionLimit> {
  public:
    void RequestConfig(); // does nothing once the server has answered
    bool currentVersionLimit = false, afterGetVersionConfig = false;
};

} // namespace game
