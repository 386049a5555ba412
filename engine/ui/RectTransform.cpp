#include "engine/ui/RectTransform.h"

#include "engine/scene/SceneObject.h"

namespace engine {

REGISTER_COMPONENT(RectTransform)

RectTransform* RectOf(const SceneObject* object) {
    PlacementDriver* driver = object ? object->transform->Driver() : nullptr;
    return driver ? driver->AsRectangle() : nullptr;
}

void RectTransform::OnAttached() {
    transform->SetDriver(this);
}

RectTransform* RectTransform::Above() const {
    return RectOf(object->Parent());
}

Vector2 RectTransform::Size() const {
    if (anchorMin_ == anchorMax_) return sizeDelta_;
    RectTransform* above = Above();
    return (above ? (anchorMax_ - anchorMin_) * above->Size() : Vector2(0)) + sizeDelta_;
}

Rect RectTransform::LocalRect() const {
    Vector2 size = Size(), min = -pivot_ * size;
    return {min.x, min.y, size.x, size.y};
}

// A parent without a rectangle counts as a point.
Rect RectTransform::ParentRect() const {
    RectTransform* above = Above();
    return above ? above->LocalRect() : Rect{};
}

void RectTransform::Resolve() {
    Rect parent = ParentRect();
    Vector2 a0 = parent.Min() + anchorMin_ * parent.Size(), a1 = parent.Min() + anchorMax_ * parent.Size();
    transform->DriveLocalPosition(Vector3(a0 + (a1 - a0) * pivot_ + anchoredPosition_, z_));
}

void RectTransform::OnLocalPositionWritten(Vector3 position) {
    Rect parent = ParentRect();
    Vector2 a0 = parent.Min() + anchorMin_ * parent.Size(), a1 = parent.Min() + anchorMax_ * parent.Size();
    anchoredPosition_ = Vector2(position) - a0 - (a1 - a0) * pivot_;
    z_ = position.z;
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    SetAnchorMin(min);
    SetAnchorMax(max);
}

void RectTransform::SetZ(float z) {
    Write(z_, z);
}

void RectTransform::SetSize(Vector2 size) {
    SetSizeDelta(sizeDelta_ + size - Size());
}

void RectTransform::SetOffsets(Vector2 min, Vector2 max) {
    SetSizeDelta(max - min);
    SetAnchoredPosition(min + (max - min) * pivot_);
}

void RectTransform::Stretch(float left, float top, float right, float bottom) {
    SetAnchors({0, 0}, {1, 1});
    SetOffsets({left, bottom}, {-right, -top});
}

} // namespace engine
