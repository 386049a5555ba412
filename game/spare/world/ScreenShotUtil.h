// Photographs an animal.
#pragma once

#include "engine/render/Camera.h"
#include "game/core/Common.h"

namespace game {

struct ScreenShotUtil {
    // Its portrait is what that thing wears from the end of this frame on.
    static void BeginSS(Ref<Transform> animal, Ref<SceneObject> target);
    static std::shared_ptr<engine::RenderTexture> CaptureCamera(engine::Camera& camera, int width,
                                                                int height);
};

} // namespace game
