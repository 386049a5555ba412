// A picture for the UI, with its size in canvas units and the borders that keep their width when it is
// stretched.
//
// A picture file gives a sprite with one unit per pixel and without borders. A JSON file of the same name
// beside it, such as "slab.sprite", can change this:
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
    Vector4 slice{0}; // borders left, top, right, bottom in canvas units; all 0 = no borders
    std::shared_ptr<const Picture> picture;
    int x = 0, y = 0, width = 0, height = 0; // its part of the picture in pixels, from the lower left corner

    bool IsSliced() const { return slice != Vector4(0); }
    // Returns the opacity at a point, which is 0..1 from the lower left corner.
    float AlphaAt(Vector2 point) const;
    bool IsOpaque() const; // whether every pixel is opaque; computed once

    static std::shared_ptr<Sprite> Of(Picture picture, Vector4 slice = Vector4(0));

  private:
    mutable std::optional<bool> isOpaque_;
};

} // namespace engine
