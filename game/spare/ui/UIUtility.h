// Converts positions in the 3D world to the UI, for markers that follow an object.
#pragma once

#include "engine/render/Camera.h"
#include "game/core/Common.h"

namespace game {

class UIUtility {
  public:
    // Returns canvas units from the centre, or 0, 0 if `camera` is null.
    static Vector2 Convert3DToUI(const Ref<Camera>& camera, Vector3 pos);
};

} // namespace game
