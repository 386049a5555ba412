// Records the turns that the rival replays, from hunts of simulated players of all kinds and skills.
#pragma once

#include <cstdint>

// Plays `huntCount` hunts on the mission and writes their turns into a file in content/plays/. `mission`:
// 0 = all missions.
void RecordPlays(int mission, int huntCount, uint64_t seed);
