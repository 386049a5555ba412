// What the tables say of an animal's movements: how it takes a hit in each state.
#pragma once

#include <memory>
#include <string_view>

#include "game/core/Common.h"
#include "game/data/config/WorldTables.h"

namespace game {

class BattleHuntPreyAnimCtrl {
  public:
    // None when the prey isn't known to do that.
    static std::shared_ptr<HunterAnimation> GetHunterAnimationList(int prey, std::string_view currentAnim);
};

} // namespace game
