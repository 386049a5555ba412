#include "game/core/Grouped.h"

namespace game {

std::string Grouped(int64_t number) {
    std::string text = std::to_string(number);
    const size_t first = number < 0 ? 1 : 0; // digit
    for (size_t place = text.size(); place > first + 3;) text.insert(place -= 3, ",");
    return text;
}

} // namespace game
