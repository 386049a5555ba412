// A picture in memory. Rows count from the bottom, as screen points and texture coordinates do; files are
// turned over when read and written.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

struct Picture {
    Picture() = default;
    Picture(int w, int h, Color fill = {0, 0, 0, 0});

    int width = 0, height = 0;
    std::vector<uint8_t> rgba; // four bytes a pixel

    uint8_t* At(int x, int y) { return &rgba[(static_cast<size_t>(y) * width + x) * 4]; }
    const uint8_t* At(int x, int y) const { return &rgba[(static_cast<size_t>(y) * width + x) * 4]; }

    static Picture Read(std::string_view file); // the bytes of a PNG, JPEG or QOI file; throws AssetError
    std::string Png() const;
    std::string Jpeg() const; // much smaller where nothing is see-through
    std::string Qoi() const;  // read ten times as fast as a PNG: what packages hold
    // As JPEG when the path ends in .jpg, otherwise as PNG; false, with a log line, when it can't be written.
    bool Save(const std::string& path) const;
};

} // namespace engine
