// A number as people read it: 12,480.
#pragma once

#include <cstdint>
#include <string>

namespace game {

std::string Grouped(int64_t number);

} // namespace game
