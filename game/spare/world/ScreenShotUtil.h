// Takes pictures of animals.
#pragma once

#include "engine/render/Camera.h"
#include "game/core/Common.h"

namespace game {

struct ScreenShotUtil {
    // Shows a portrait of the animal on `displayObject`, from the next frame on.
    static void BeginSS(Ref<Transform> animal, Ref<SceneObject> displayObject);
    static std::shared_ptr<RenderTexture> CaptureCamera(Camera& camera, int width, int height);
};

} // namespace game
