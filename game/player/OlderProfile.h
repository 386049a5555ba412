// Converts a profile that an older version of the game has written. Call it before the profile is read.
#pragma once

namespace game {

void ConvertOlderProfile(int writtenBy); // the value of `PlayerData::UserVersion`

} // namespace game
