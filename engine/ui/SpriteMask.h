// Shows everything below it only where its sprite is opaque. Nested masks intersect.
#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "engine/ui/Sprite.h"

namespace engine {

class SpriteMask final : public Component {
  public:
    std::shared_ptr<Sprite> sprite; // null = the sprite of the image on the same node

    std::shared_ptr<Sprite> Shape() const;

    REFLECT(SpriteMask, Component, sprite)
};

} // namespace engine
