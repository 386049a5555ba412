#include "engine/ui/CanvasCamera.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/painting/CanvasPainter.h"

namespace engine {

REGISTER_COMPONENT(CanvasCamera)

void CanvasCamera::OnEnabled() {
    if (Ref<Camera> camera = Get<Camera>()) {
        camera->onDrawn.Add(this, &CanvasCamera::Draw);
        camera->hidesAll = [](const Camera& over) {
            return std::ranges::any_of(Canvas::All(), [&](Canvas* canvas) {
                return canvas->Painter().HidesAll(*canvas, over.Size());
            });
        };
    }
    Fit();
}

void CanvasCamera::OnDisabled() {
    if (Ref<Camera> camera = Get<Camera>()) {
        camera->onDrawn.Remove(this, &CanvasCamera::Draw);
        camera->hidesAll = nullptr;
    }
}

void CanvasCamera::Fit() {
    Ref<Camera> camera = Get<Camera>();
    const Canvas* canvas = Canvas::Main();
    if (!camera || !canvas || camera->layerMask != 0) return;
    constexpr float kAway = 100; // room for what stands in front of the canvas
    camera->orthographic = true;
    camera->orthographicSize = canvas->Size().y * 0.5f;
    camera->transform->SetPosition({0, 0, -kAway});
    camera->transform->SetRotation(kIdentity);
}

void CanvasCamera::Draw(Camera& camera) {
    for (Canvas* canvas : Canvas::All()) canvas->Painter().Draw(*canvas, camera.Size());
}

} // namespace engine
