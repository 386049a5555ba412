// The front of the running battle.
#pragma once

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class BattleController : public Singleton<BattleController> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process) {
        process.SetComplete();
        return process;
    }
};

} // namespace game
