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

RectTransform* RectTransform::ParentTransform() const {
    return RectOf(object->Parent());
}

Vector2 RectTransform::Size() const {
    if (anchorMin_ == anchorMax_) return sizeDelta_;
    RectTransform* parent = ParentTransform();
    return (parent ? (anchorMax_ - anchorMin_) * parent->Size() : Vector2(0)) + sizeDelta_;
}

Rect RectTransform::LocalRect() const {
    Vector2 size = Size(), min = -pivot_ * size;
    return {min.x, min.y, size.x, size.y};
}

// A parent without a rectangle counts as a point.
Rect RectTransform::ParentRect() const {
    RectTransform* parent = ParentTransform();
    return parent ? parent->LocalRect() : Rect{};
}

void RectTransform::Resolve() {
    Rect parentRect = ParentRect();
    Vector2 lowerAnchor = parentRect.Min() + anchorMin_ * parentRect.Size(),
            upperAnchor = parentRect.Min() + anchorMax_ * parentRect.Size();
    transform->DriveLocalPosition(
        Vector3(lowerAnchor + (upperAnchor - lowerAnchor) * pivot_ + anchoredPosition_, z_));
}

void RectTransform::OnLocalPositionWritten(Vector3 position) {
    Rect parentRect = ParentRect();
    Vector2 lowerAnchor = parentRect.Min() + anchorMin_ * parentRect.Size(),
            upperAnchor = parentRect.Min() + anchorMax_ * parentRect.Size();
    anchoredPosition_ = Vector2(position) - lowerAnchor - (upperAnchor - lowerAnchor) * pivot_;
    z_ = position.z;
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    SetAnchorMin(min);
    SetAnchorMax(max);
}

void RectTransform::SetZ(float z) {
    SetField(z_, z);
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
