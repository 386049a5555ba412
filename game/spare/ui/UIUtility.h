// Where something of the 3D world stands on the UI, for signs that follow it.
#pragma once

#include "engine/render/Camera.h"
#include "game/core/Common.h"

namespace game {

class UIUtility {
  public:
    // In canvas units from the centre; the centre itself without a camera.
    static Vector2 Convert3DToUI(const Ref<Camera>& camera, Vector3 pos);
};

} // namespace game
