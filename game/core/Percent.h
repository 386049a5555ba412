// Writes shares as percentages for the player.
#pragma once

#include <cmath>

#include "game/core/FormatText.h"

namespace game {

inline std::string Percent(float share) { // 0.125 is "12.5%"
    return ToText(share * 100) + "%";
}
inline std::string WholePercent(float share) { // rounded: 0.125 is "13%"
    const double tenths = std::round(static_cast<double>(share) * 1000) / 10;
    return std::to_string(static_cast<int>(std::floor(tenths + 0.5))) + "%";
}
inline std::string ReachedPercent(float share) { // rounded down: 0.129 is "12%"
    return std::to_string(static_cast<int>(std::floor(share * 100))) + "%";
}

} // namespace game
