#include "engine/ui/CanvasCamera.h"

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasPainter.h"

namespace engine {

REGISTER_COMPONENT(CanvasCamera)

void CanvasCamera::OnEnabled() {
    if (Ref<Camera> camera = Get<Camera>()) camera->onDrawn.Add(this, &CanvasCamera::Draw);
}

void CanvasCamera::OnDisabled() {
    if (Ref<Camera> camera = Get<Camera>()) camera->onDrawn.Remove(this, &CanvasCamera::Draw);
}

void CanvasCamera::Draw(Camera& camera) {
    for (Canvas* canvas : Canvas::All()) canvas->Painter().Draw(*canvas, camera.Size());
}

} // namespace engine
