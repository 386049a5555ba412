// What is for sale, and what was bought.
#pragma once

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class PurchaseSystem : public Singleton<PurchaseSystem> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process) {
        process.SetComplete();
        return process;
    }
};

} // namespace game
