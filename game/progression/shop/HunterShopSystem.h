// What the gift shelves offer. Empty yet.
#pragma once

#include "game/core/AsyncLoadProcess.h"

namespace game {

class HunterShopSystem {
  public:
    explicit HunterShopSystem(AsyncLoadProcess) {}
};

} // namespace game
