// The chests that the player holds and opens. Empty yet.
#pragma once

#include "game/core/AsyncLoadProcess.h"

namespace game {

class HuntingChestSystem {
  public:
    explicit HuntingChestSystem(AsyncLoadProcess) {}
};

} // namespace game
