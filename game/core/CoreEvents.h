// Events of the program itself.
#pragma once

#include <cstdint>

#include "game/core/DateTime.h"
#include "game/core/GameEvent.h"

namespace game {

enum class Quality : int32_t;

namespace ConstKey {

// All managers are ready, and the game begins.
inline constexpr EventName<> Event_GamePlay{"Event_GamePlay"};
// The first start on a new day, with the date of the last one. Sticky: handlers that register later are
// called, too.
inline constexpr EventName<DateTime> LastLoginDay{"LastLoginDay"};
inline constexpr EventName<Quality> Event_DeviceQualityChanged{"Event_DeviceQualityChanged"};
// The server has answered whether there is a forum.
inline constexpr EventName<> Event_CommunityForum{"Event_CommunityForum"};

} // namespace ConstKey
} // namespace game
