// What is heard of the player's file.
#pragma once

#include "game/core/GameEvent.h"

namespace game::ConstKey {

// Database: start. The file refuses a change: the disk is full, say. Raised in the middle of that change.
inline constexpr EventName<> Event_NotSaved{"Event_NotSaved"};
// For each table whose rows have changed, in the middle of that change.
inline constexpr EventName<> Event_RowsChanged{"Event_RowsChanged"};

} // namespace game::ConstKey
