// What people score with which rifle, as the lines of a table.
#pragma once

#include <cstdint>

// On one mission, so many hunts a line.
void MeasureHunts(int mission, int hunts, uint64_t seed);
