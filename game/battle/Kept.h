// What is remembered from one run to the next.
#pragma once

#include "engine/services/Kept.h"

namespace game {

using engine::Kept;

inline const Kept<bool> kRivalMaySpeak{"IsShieldChat", true};  // despite its name
inline const Kept<float> kReach{"testOffsetPosText", 1.5f};    // the crosshair's way to the finger's
inline const Kept<bool> kAimsAhead{"AimsAhead"};               // of what moves: he has done it once
inline const Kept<std::string> kLastScene{"currentSceneName"}; // of the last hunt
inline const Kept<int> kLastGround{"EnterBattleChapter"};      // its place on the main screen

} // namespace game
