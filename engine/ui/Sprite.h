// A picture for the UI: its size in canvas units, and the borders that keep their size when it is stretched.
//
// A picture file is a sprite of one unit a pixel, stretched whole. What lies beside it as "slab.sprite"
// (JSON) says more:
//     { "size": [96, 96], "slice": [40, 40, 12, 12] }        left, top, right, bottom
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/assets/Assets.h"
#include "engine/render/pictures/Picture.h"

namespace engine {

class Texture;

class Sprite : public Asset {
  public:
    std::string name;
    Vector2 size{0};  // canvas units
    Vector4 slice{0}; // left, top, right, bottom border in canvas units; all 0: stretched whole
    std::shared_ptr<const Picture> picture;
    int x = 0, y = 0, width = 0, height = 0; // its part of the picture, from the lower left corner

    bool IsSliced() const { return slice != Vector4(0); }
    // How opaque it is at a point, 0..1 from its lower left corner.
    float AlphaAt(Vector2 point) const;
    bool IsOpaque() const; // everywhere; looked up once

    static std::shared_ptr<Sprite> Of(Picture picture, Vector4 slice = Vector4(0));

  private:
    mutable std::optional<bool> opaque_;
};

} // namespace engine
