#include "engine/ui/CanvasCamera.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/painting/CanvasPainter.h"

namespace engine {

REGISTER_COMPONENT(CanvasCamera)

void CanvasCamera::OnEnabled() {
    if (Ref<Camera> camera = Get<Camera>()) {
        camera->onDrawn.Add(this, &CanvasCamera::Draw);
        camera->over = [this](const Camera& over) { return Prepare(over); };
    }
    Fit();
}

void CanvasCamera::OnDisabled() {
    if (Ref<Camera> camera = Get<Camera>()) {
        camera->onDrawn.Remove(this, &CanvasCamera::Draw);
        camera->over = nullptr;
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

Camera::Over CanvasCamera::Prepare(const Camera& camera) {
    Camera::Over over{.isAsBefore = drawn_ == Canvas::All()};
    for (Canvas* canvas : Canvas::All()) {
        canvas->Painter().Prepare(*canvas, camera.Size());
        over.hidesAll |= canvas->Painter().HidesAll();
        over.isAsBefore &= !canvas->Painter().HasChanged();
    }
    return over;
}

void CanvasCamera::Draw(Camera& camera) {
    drawn_ = Canvas::All();
    for (Canvas* canvas : Canvas::All()) canvas->Painter().Draw(*canvas, camera.Size());
}

} // namespace engine
