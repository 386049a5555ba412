// What stands on the range of the proving mission.
#pragma once

#include "game/world/animals/IHitObject.h"

namespace proving {

class Can : public engine::Component, public game::IHitObject {
  public:
    void OnHit(game::Bullet&, const engine::RayHit&) override; // it falls
    REFLECT(Can, engine::Component)
};

} // namespace proving
