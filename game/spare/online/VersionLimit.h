// Which versions of the game may play the older battles, as the server has it.
#pragma once

#include "game/core/Singleton.h"

namespace game {

class VersionLimit : public Singleton<VersionLimit> {
  public:
    void RequestConfig(); // once it has answered, it isn't asked again
    bool currentVersionLimit = false, afterGetVersionConfig = false;
};

} // namespace game
