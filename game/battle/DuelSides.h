// What a level can ask for that no hunt has: rooms above the duel bring it as a side of it, by name.
//
//     [[maybe_unused]] const bool known = DuelSides::Add<DeathEvents>("DeathEvents");
#pragma once

#include "game/battle/BattleController.h"
#include "game/core/Registry.h"

namespace game {

using DuelSides = Registry<IBattleCtrl, const LevelInfo&>;

} // namespace game
