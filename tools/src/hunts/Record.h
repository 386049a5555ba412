// Hunts on every mission as hunters of all characters and skills, and keeps their turns for the robot.
#pragma once

#include <cstdint>

// Into `content/plays/`, a file a mission; 0: all of them. `hunts`: on each one.
void RecordPlays(int mission, int hunts, uint64_t seed);
