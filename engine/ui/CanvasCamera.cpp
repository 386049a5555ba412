#include "engine/ui/CanvasCamera.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/painting/CanvasPainter.h"

namespace engine {

REGISTER_COMPONENT(CanvasCamera)

namespace {

constexpr size_t kMaxRedrawnAreas = 6; // each needs its own draw calls

// Adds an area that has to be redrawn. Merges overlapping areas, because transparent graphics would be drawn
// twice there.
void AddRedrawnArea(std::vector<Rect>& areas, Rect newArea) {
    for (size_t i = 0; i < areas.size();) {
        const Rect mergedArea = areas[i].With(newArea);
        const bool isOverlapping = mergedArea.width < areas[i].width + newArea.width &&
                                   mergedArea.height < areas[i].height + newArea.height;
        if (!isOverlapping && (areas.size() < kMaxRedrawnAreas || i + 1 < areas.size())) {
            ++i;
            continue;
        }
        newArea = mergedArea;
        areas.erase(areas.begin() + static_cast<long>(i));
        i = 0;
    }
    areas.push_back(newArea);
}

} // namespace

void CanvasCamera::OnEnabled() {
    if (Ref<Camera> camera = Get<Camera>()) {
        camera->onDrawn.Add(this, &CanvasCamera::DrawCanvases);
        camera->over = [this](const Camera& drawingCamera) { return PrepareCanvases(drawingCamera); };
    }
    FitToCanvas();
}

void CanvasCamera::OnDisabled() {
    if (Ref<Camera> camera = Get<Camera>()) {
        camera->onDrawn.Remove(this, &CanvasCamera::DrawCanvases);
        camera->over = nullptr;
    }
}

void CanvasCamera::FitToCanvas() {
    Ref<Camera> camera = Get<Camera>();
    const Canvas* canvas = Canvas::Main();
    if (!camera || !canvas || camera->layerMask != 0) return;
    constexpr float kDistance = 100; // leaves room for objects in front of the canvas
    camera->orthographic = true;
    camera->orthographicSize = canvas->Size().y * 0.5f;
    camera->transform->SetPosition({0, 0, -kDistance});
    camera->transform->SetRotation(kIdentity);
}

Camera::Over CanvasCamera::PrepareCanvases(const Camera& camera) {
    Camera::Over overlay{.isUnchanged = lastDrawnCanvases_ == Canvas::All()};
    for (Canvas* canvas : Canvas::All()) {
        canvas->Painter().Prepare(*canvas, camera.Size());
        overlay.hidesAll |= canvas->Painter().HidesAll();
        overlay.isUnchanged &= !canvas->Painter().HasChanged();
        overlay.open = overlay.open.Common(canvas->Painter().SeeThroughArea());
    }
    return overlay;
}

void CanvasCamera::DrawCanvases(Camera& camera) {
    std::vector<Rect> changedAreas; // empty = the whole picture
    if (camera.continues && lastDrawnCanvases_ == Canvas::All()) {
        for (Canvas* canvas : Canvas::All())
            for (const Rect& area : canvas->Painter().ChangedAreas()) AddRedrawnArea(changedAreas, area);
        if (changedAreas.empty()) return;
    }
    lastDrawnCanvases_ = Canvas::All();
    for (Canvas* canvas : Canvas::All()) canvas->Painter().Draw(*canvas, camera.Size(), changedAreas);
}

} // namespace engine
