// Registry of battle controllers for levels that need more than a hunt has. Modules that are built on the
// duel register them by name:
//
//     [[maybe_unused]] const bool isRegistered = ExtraControllers::Add<DeathEvents>("DeathEvents");
#pragma once

#include "game/battle/BattleController.h"
#include "game/core/Registry.h"

namespace game {

using ExtraControllers = Registry<IBattleCtrl, const LevelInfo&>;

} // namespace game
