// Marks an animal's front or its rear, so that it falls as the bullet struck it. In a duel none has such
// marks, and all fall as if struck in front.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(HitPart, Head, Body)

class HuntHitPart : public Component {
  public:
    HitPart Part{};
    // Whichever mark below the animal is nearest to its wound.
    static HitPart Nearest(const Component& animal, Ref<Transform> wound);

    REFLECT(HuntHitPart, Component, Part)
};

} // namespace game
