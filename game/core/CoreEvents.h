// Events of the program itself.
#pragma once

#include <cstdint>

#include "game/core/DateTime.h"
#include "game/core/GameEvent.h"

namespace game {

enum class Quality : int32_t;

namespace ConstKey {

// All managers are ready, and the main screen is about to open. Nothing in the game listens.
inline constexpr EventName<> Event_GamePlay{"Event_GamePlay"};
// Raised at the first start of each day, with the time at which it was raised before. Sticky: handlers that
// register later are called, too. Nothing in the game listens.
inline constexpr EventName<DateTime> LastLoginDay{"LastLoginDay"};
// Raised by `Device::SetQuality`: at the start, and when the player chooses another graphics quality.
inline constexpr EventName<Quality> Event_DeviceQualityChanged{"Event_DeviceQualityChanged"};
// The server has answered whether there is a forum. Nothing in the game listens.
inline constexpr EventName<> Event_CommunityForum{"Event_CommunityForum"};

} // namespace ConstKey
} // namespace game
