// The "quite OK image" format: a pixel is written as its difference from the last one or as one seen before.
// Its files are as large as a PNG's and read many times as fast.
#pragma once

#include <string>
#include <string_view>

#include "engine/render/pictures/Picture.h"

namespace engine {

constexpr std::string_view kQoiMark = "qoif"; // begins each file

Picture ReadQoi(std::string_view file); // throws AssetError
std::string WriteQoi(const Picture& picture);

} // namespace engine
