// A picture in memory. The first row is at the bottom, as in screen and texture coordinates. Files have it at
// the top, so pictures are flipped when they are read and written.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

struct Picture {
    Picture() = default;
    Picture(int w, int h, Color fillColor = {0, 0, 0, 0});

    int width = 0, height = 0;
    std::vector<uint8_t> rgba; // four bytes per pixel

    uint8_t* At(int x, int y) { return &rgba[(static_cast<size_t>(y) * width + x) * 4]; }
    const uint8_t* At(int x, int y) const { return &rgba[(static_cast<size_t>(y) * width + x) * 4]; }

    static Picture Read(std::string_view file); // the bytes of a PNG, JPEG or QOI file; throws AssetError
    std::string Png() const;
    std::string Jpeg() const; // much smaller, but without transparency
    std::string Qoi() const;  // the format in asset packages; read ten times as fast as a PNG
    // Writes a JPEG if the path ends in .jpg, otherwise a PNG. If that fails, logs it and returns false.
    bool Save(const std::string& path) const;
};

} // namespace engine
