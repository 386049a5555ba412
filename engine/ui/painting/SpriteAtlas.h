// A picture with many sprites, which are found by name. Inline sprites in texts also come from an atlas.
//
// A JSON file such as "icons.atlas" lists them, with positions in pixels from the upper left corner:
//     { "picture": "icons.png", "sprites": [
//         { "name": "gold", "at": [0, 0, 96, 96], "size": [96, 96], "slice": [0, 0, 0, 0] } ] }
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/ui/Sprite.h"

namespace engine {

class SpriteAtlas : public Asset {
  public:
    // The atlas for texts without one of their own: the first that was loaded in this run. May be null.
    static std::shared_ptr<SpriteAtlas>& Common();

    std::vector<std::shared_ptr<Sprite>> sprites;

    std::shared_ptr<Sprite> Find(std::string_view name) const; // null if there is no such sprite
    std::vector<std::shared_ptr<Asset>> Parts() const override { return {sprites.begin(), sprites.end()}; }
};

} // namespace engine
