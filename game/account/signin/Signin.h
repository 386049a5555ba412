// Signs the player in at the start. Without a server the game goes on offline.
#pragma once

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class Signin : public Singleton<Signin> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process) {
        process.SetComplete();
        return process;
    }
};

} // namespace game
