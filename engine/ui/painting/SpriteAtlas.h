// Many sprites in one picture, found by name. The inline pictures of texts come from one too.
//
// A file "icons.atlas" (JSON) tells where they lie, in pixels from the picture's upper left corner:
//     { "picture": "icons.png", "sprites": [ { "name": "gold", "at": [0, 0, 96, 96], "size": [96, 96],
//     "slice": [0, 0, 0, 0] } ] }
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/ui/Sprite.h"

namespace engine {

class SpriteAtlas : public Asset {
  public:
    // Where texts look that have no atlas of their own: the first one that was read in this run. May be none.
    static std::shared_ptr<SpriteAtlas>& Common();

    std::vector<std::shared_ptr<Sprite>> sprites;

    std::shared_ptr<Sprite> Find(std::string_view name) const; // none when there is no such sprite
    std::vector<std::shared_ptr<Asset>> Parts() const override { return {sprites.begin(), sprites.end()}; }
};

} // namespace engine
