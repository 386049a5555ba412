// Events of windows and of the screen.
#pragma once

#include <cstdint>
#include <string>

#include "game/core/GameEvent.h"

namespace engine {
enum class ScreenOrientation : int32_t;
}

namespace game {

enum class WinName : int32_t;

namespace ConstKey {

// ---- Windows open and close ----
// Sent twice: with "Start" before the window's enter animation, and with "Complete" after it.
inline constexpr EventName<WinName, std::string> Envnt_UI_Open{"Envnt_UI_Open"};
inline constexpr EventName<WinName> Envnt_UI_CloseStart{"Envnt_UI_CloseStart"};
inline constexpr EventName<WinName> Event_CompleteCloseAnim{"Event_CompleteCloseAnim"};

// ---- The screen ----
inline constexpr EventName<ScreenOrientation> Event_ScreenOrientationChange{"Event_ScreenOrientationChange"};

// ---- Nothing in this game listens to these ----
inline constexpr EventName<int> Event_SelectChapter{"Event_SelectChapter"};
inline constexpr EventName<> Event_WeaponTipsBtn{"Event_WeaponTipsBtn"};
inline constexpr EventName<> Event_CheckSubState{"Event_CheckSubState"};
inline constexpr EventName<int> Event_PVP_MilepostRef{"Event_PVP_MilepostRef"};
inline constexpr EventName<> Event_PVEResultADS{"Event_PVEResultADS"};

} // namespace ConstKey
} // namespace game
