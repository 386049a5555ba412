// Measures what players score with which rifle, for content/tables/measured.csv.
#pragma once

#include <cstdint>

// Prints the table's lines for one mission. Each is the result of `huntCount` hunts.
void MeasureHunts(int mission, int huntCount, uint64_t seed);
