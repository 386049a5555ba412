// What is heard of windows and of the screen that they lie on.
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
// "Start" and "Complete".
inline constexpr EventName<WinName, std::string> Envnt_UI_Open{"Envnt_UI_Open"};
inline constexpr EventName<WinName> Envnt_UI_CloseStart{"Envnt_UI_CloseStart"};
inline constexpr EventName<WinName> Event_CompleteCloseAnim{"Event_CompleteCloseAnim"};

// ---- The screen ----
inline constexpr EventName<ScreenOrientation> Event_ScreenOrientationChange{"Event_ScreenOrientationChange"};

// ---- What a window was asked for ----
inline constexpr EventName<int> Event_SelectChapter{"Event_SelectChapter"};
inline constexpr EventName<> Event_WeaponTipsBtn{"Event_WeaponTipsBtn"};
inline constexpr EventName<> Event_CheckSubState{"Event_CheckSubState"};
inline constexpr EventName<int> Event_PVP_MilepostRef{"Event_PVP_MilepostRef"};
inline constexpr EventName<> Event_PVEResultADS{"Event_PVEResultADS"};

} // namespace ConstKey
} // namespace game
