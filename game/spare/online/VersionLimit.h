// Asks the server whether this version of the game may play the older battles, those of the campaign. The
// hunt has replaced them.
#pragma once

#include "game/core/Singleton.h"

namespace game {

class VersionLimit : public Singleton<VersionLimit> {
  public:
    void RequestConfig(); // does nothing once the server has answered
    // Whether this version may not play the older battles, and whether the server has answered.
    bool currentVersionLimit = false, afterGetVersionConfig = false;
};

} // namespace game
