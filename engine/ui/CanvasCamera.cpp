#include "engine/ui/CanvasCamera.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/painting/CanvasPainter.h"

namespace engine {

REGISTER_COMPONENT(CanvasCamera)

namespace {

constexpr size_t kMostParts = 6; // each part needs its own draw calls

// Adds a part that has to be redrawn. Merges overlapping parts, because transparent graphics would be drawn
// twice there.
void AddMerged(std::vector<Rect>& parts, Rect part) {
    for (size_t i = 0; i < parts.size();) {
        const Rect both = parts[i].With(part);
        const bool overlap =
            both.width < parts[i].width + part.width && both.height < parts[i].height + part.height;
        if (!overlap && (parts.size() < kMostParts || i + 1 < parts.size())) {
            ++i;
            continue;
        }
        part = both;
        parts.erase(parts.begin() + static_cast<long>(i));
        i = 0;
    }
    parts.push_back(part);
}

} // namespace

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
    constexpr float kAway = 100; // leaves room for objects in front of the canvas
    camera->orthographic = true;
    camera->orthographicSize = canvas->Size().y * 0.5f;
    camera->transform->SetPosition({0, 0, -kAway});
    camera->transform->SetRotation(kIdentity);
}

Camera::Over CanvasCamera::Prepare(const Camera& camera) {
    Camera::Over over{.isUnchanged = drawn_ == Canvas::All()};
    for (Canvas* canvas : Canvas::All()) {
        canvas->Painter().Prepare(*canvas, camera.Size());
        over.hidesAll |= canvas->Painter().HidesAll();
        over.isUnchanged &= !canvas->Painter().HasChanged();
        over.open = over.open.Common(canvas->Painter().Open());
    }
    return over;
}

void CanvasCamera::Draw(Camera& camera) {
    std::vector<Rect> parts; // empty = the whole picture
    if (camera.continues && drawn_ == Canvas::All()) {
        for (Canvas* canvas : Canvas::All())
            for (const Rect& part : canvas->Painter().ChangedParts()) AddMerged(parts, part);
        if (parts.empty()) return;
    }
    drawn_ = Canvas::All();
    for (Canvas* canvas : Canvas::All()) canvas->Painter().Draw(*canvas, camera.Size(), parts);
}

} // namespace engine
