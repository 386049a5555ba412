// Marks the front or the rear of an animal, so that it falls according to where it was hit. No animal of the
// duel has such marks; all fall as if hit in front.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(HitPart, Head, Body)

class HuntHitPart : public Component {
  public:
    HitPart Part{};
    // Returns the `Part` of the animal's mark nearest to the wound; `Head` if there is no mark or no wound.
    static HitPart Nearest(const Component& animal, Ref<Transform> wound);

    REFLECT(HuntHitPart, Component, Part)
};

} // namespace game
