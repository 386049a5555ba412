// Looks up in the tables how an animal reacts to a hit during its current animation.
#pragma once

#include <memory>
#include <string_view>

#include "game/core/Common.h"
#include "game/data/config/WorldTables.h"

namespace game {

class BattleHuntPreyAnimCtrl {
  public:
    // Returns null if the tables have no reaction for this prey and animation.
    static std::shared_ptr<HunterAnimation> GetHunterAnimationList(int preyID, std::string_view currentAnim);
};

} // namespace game
