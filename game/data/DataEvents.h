// Events of the player's database.
#pragma once

#include "game/core/GameEvent.h"

namespace game::ConstKey {

// The player's file refuses a change, for example because the disk is full. Raised in the middle of that
// change.
inline constexpr EventName<> Event_NotSaved{"Event_NotSaved"};
// Rows of a table have changed. Raised for each change, before it is written to the file.
inline constexpr EventName<> Event_RowsChanged{"Event_RowsChanged"};

} // namespace game::ConstKey
