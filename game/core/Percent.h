// Shares as players read them.
#pragma once

#include <cmath>

#include "game/core/FormatText.h"

namespace game {

inline std::string Percent(float share) { // 0.125 is "12.5%"
    return ToText(share * 100) + "%";
}
inline std::string WholePercent(float share) { // "13%", for places that are seen in passing
    const double tenths = std::round(static_cast<double>(share) * 1000) / 10;
    return std::to_string(static_cast<int>(std::floor(tenths + 0.5))) + "%";
}
inline std::string ReachedPercent(float share) { // "12%": the next one isn't full yet
    return std::to_string(static_cast<int>(std::floor(share * 100))) + "%";
}

} // namespace game
