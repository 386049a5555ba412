// Writes shares as percentages for the player.
#pragma once

#include <cmath>

#include "game/core/FormatText.h"

namespace game {

inline std::string Percent(float fraction) { // 0.125 is "12.5%"
    return ToText(fraction * 100) + "%";
}
inline std::string WholePercent(float fraction) { // rounded: 0.125 is "13%"
    const double percent = std::round(static_cast<double>(fraction) * 1000) / 10;
    return std::to_string(static_cast<int>(std::floor(percent + 0.5))) + "%";
}
inline std::string ReachedPercent(float fraction) { // rounded down: 0.129 is "12%"
    return std::to_string(static_cast<int>(std::floor(fraction * 100))) + "%";
}

} // namespace game
