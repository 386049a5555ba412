// What a profile written by an older version of the game needs before anybody reads it.
#pragma once

namespace game {

void BringUpToDate(int writtenBy); // `PlayerData::UserVersion`

} // namespace game
