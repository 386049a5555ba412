// Events of the player's database.
#pragma once

#include "game/core/GameEvent.h"

namespace game::ConstKey {

// A change can't be saved, for example because the disk is full. Raised in the middle of that change. Also
// raised after a change if the player's file was deleted or replaced while the game runs.
inline constexpr EventName<> Event_NotSaved{"Event_NotSaved"};
// Rows of a table have changed. Raised for each change, before it is written to the file.
inline constexpr EventName<> Event_RowsChanged{"Event_RowsChanged"};

} // namespace game::ConstKey
