// Converts an older profile: one that an earlier version of the game has written. Call it before the profile
// is read.
#pragma once

namespace game {

void ConvertOlderProfile(int profileVersion); // the value of `PlayerData::UserVersion`

} // namespace game
