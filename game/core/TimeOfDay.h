// A calendar date without a time.
#pragma once

#include <compare>

namespace game {

struct TimeOfDay {
    int Year, Month, Day;
    auto operator<=>(const TimeOfDay&) const = default;
};

} // namespace game
