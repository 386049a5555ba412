// A picture for the UI: its size in canvas units, and the borders that keep their size when it is stretched.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/base/Math.h"

namespace engine {

class Sprite : public Asset {
  public:
    // Pixels that several sprites may share: four bytes each, top row first.
    struct Pixels {
        int width = 0, height = 0;
        std::vector<uint8_t> rgba;
    };

    std::string name;
    Vector2 size{0};  // canvas units
    Vector4 slice{0}; // left, top, right, bottom border in canvas units; all 0: stretched whole
    std::shared_ptr<const Pixels> pixels;
    int left = 0, top = 0, width = 0, height = 0; // its part of the pixels

    bool IsSliced() const { return slice != Vector4(0); }
    // How opaque it is at a point, 0..1 from its lower left corner.
    float AlphaAt(Vector2 point) const;

    static std::shared_ptr<Sprite> FromPixels(int width, int height, std::vector<uint8_t> rgba,
                                              Vector4 slice = {});
};

} // namespace engine
