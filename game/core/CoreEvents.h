// What is heard of the program itself.
#pragma once

#include <cstdint>

#include "game/core/DateTime.h"
#include "game/core/GameEvent.h"

namespace game {

enum class Quality : int32_t;

namespace ConstKey {

// All managers are there: the game begins.
inline constexpr EventName<> Event_GamePlay{"Event_GamePlay"};
// A new day, with the one before. Sticky: who asks late hears it too.
inline constexpr EventName<DateTime> LastLoginDay{"LastLoginDay"};
inline constexpr EventName<Quality> Event_DeviceQualityChanged{"Event_DeviceQualityChanged"};
// The server has said whether there is a forum.
inline constexpr EventName<> Event_CommunityForum{"Event_CommunityForum"};

} // namespace ConstKey
} // namespace game
