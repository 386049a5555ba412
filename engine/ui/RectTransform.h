// The rectangle of a UI node. It hangs on its parent's rectangle by two anchors (0..1 of the parent's size)
// and drives the local position of the node's transform. Every read is current, also before anything was laid
// out or drawn.
//
//     a0 = parent.min + anchorMin * parent.size        size = a1 - a0 + sizeDelta
//     a1 = parent.min + anchorMax * parent.size        local position = a0 + (a1 - a0) * pivot +
//     anchoredPosition
#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace engine {

class RectTransform final : public Component, public PlacementDriver {
  public:
    Vector2 AnchorMin() const { return anchorMin_; }
    Vector2 AnchorMax() const { return anchorMax_; }
    Vector2 Pivot() const { return pivot_; } // 0..1 of its own size; the origin of the node
    Vector2 AnchoredPosition() const { return anchoredPosition_; }
    Vector2 SizeDelta() const { return sizeDelta_; }
    float Z() const { return z_; }

    // Anchors and pivot leave position and size delta as they are: the rectangle may move.
    void SetAnchorMin(Vector2 anchor) { Write(anchorMin_, anchor); }
    void SetAnchorMax(Vector2 anchor) { Write(anchorMax_, anchor); }
    void SetAnchors(Vector2 min, Vector2 max);
    void SetPivot(Vector2 pivot) { Write(pivot_, pivot); }
    void SetAnchoredPosition(Vector2 position) { Write(anchoredPosition_, position); }
    void SetAnchoredX(float x) { SetAnchoredPosition({x, anchoredPosition_.y}); }
    void SetAnchoredY(float y) { SetAnchoredPosition({anchoredPosition_.x, y}); }
    void SetSizeDelta(Vector2 delta) { Write(sizeDelta_, delta); }
    void SetZ(float z);

    Vector2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    // The size it has now, whatever the anchors are.
    void SetSize(Vector2 size);
    void SetWidth(float width) { SetSize({width, Size().y}); }
    void SetHeight(float height) { SetSize({Size().x, height}); }

    // In its own coordinates, whose origin is the pivot.
    Rect LocalRect() const;
    // From the parent's anchors to its own lower left and upper right corner.
    Vector2 OffsetMin() const { return anchoredPosition_ - sizeDelta_ * pivot_; }
    Vector2 OffsetMax() const { return anchoredPosition_ + sizeDelta_ * (Vector2(1) - pivot_); }
    void SetOffsets(Vector2 min, Vector2 max);
    // Fills the parent, but for these margins.
    void Stretch(float left = 0, float top = 0, float right = 0, float bottom = 0);

    // The rectangle above it; null for the topmost one.
    RectTransform* Above() const;

    // Rises with every change that could alter a size anywhere: lets the layout notice.
    static uint64_t SizeWrites() { return sizeWrites_; }

    void Resolve() override;
    void OnLocalPositionWritten(Vector3 position) override;
    RectTransform* AsRectangle() override { return this; }
    void OnAttached() override;

    REFLECT(RectTransform, Component, anchorMin_, anchorMax_, pivot_, anchoredPosition_, sizeDelta_, z_)

  private:
    template <class T>
    void Write(T& field, T value) {
        if (field == value) return;
        field = value;
        sizeWrites_ += &field != static_cast<void*>(&anchoredPosition_);
        transform->Invalidate();
    }
    Rect ParentRect() const;
    static inline uint64_t sizeWrites_ = 0;

    Vector2 anchorMin_{0.5f}, anchorMax_{0.5f}, pivot_{0.5f}, anchoredPosition_{0}, sizeDelta_{100};
    float z_ = 0;
};

// The rectangle of an object, or null.
RectTransform* RectOf(const SceneObject* object);

} // namespace engine
