// Settings and progress that are kept from one run to the next.
#pragma once

#include "engine/services/Kept.h"
#include "game/core/Common.h"

namespace game {

inline const Kept<bool> kRivalMaySpeak{"IsShieldChat", true};        // misnamed: true allows the rival's chat
inline const Kept<float> kCrosshairSpeed{"testOffsetPosText", 1.5f}; // crosshair movement per finger movement
inline const Kept<bool> kKnowsToAimAhead{"AimsAhead"};               // the player has learned to aim ahead
// Where the player hunted last: the scene, and the ground's index on the main screen. Nothing reads them.
inline const Kept<std::string> kLastScene{"currentSceneName"};
inline const Kept<int> kLastGround{"EnterBattleChapter"};

} // namespace game
