// The QOI format ("Quite OK Image"). Its files are about as large as PNGs, but are read many times faster.
#pragma once

#include <string>
#include <string_view>

#include "engine/render/pictures/Picture.h"

namespace engine {

constexpr std::string_view kQoiMark = "qoif"; // the first bytes of each file

Picture ReadQoi(std::string_view file); // throws AssetError
std::string WriteQoi(const Picture& picture);

} // namespace engine
