// The targets on the shooting range of the proving mission.
#pragma once

#include "game/world/animals/IHitObject.h"

namespace proving {

class Can : public engine::Component, public game::IHitObject {
  public:
    void OnHit(game::Bullet&, const engine::RayHit&) override; // hides the can
    REFLECT(Can, Component)
};

} // namespace proving
