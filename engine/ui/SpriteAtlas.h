// Many sprites in one picture, found by name. The inline pictures of texts come from one too.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/ui/Sprite.h"

namespace engine {

class SpriteAtlas : public Asset {
  public:
    std::vector<std::shared_ptr<Sprite>> sprites;

    std::shared_ptr<Sprite> Find(std::string_view name) const; // none when there is no such sprite
};

} // namespace engine
