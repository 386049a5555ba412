// The rectangle of a UI node. It is attached to its parent's rectangle by two anchors (0..1 of the parent's
// size) and sets the local position of the node's transform. Its values are computed when they are read, so
// they are right even before the first layout.
//
//     lowerAnchor = parent.min + anchorMin * parent.size
//     upperAnchor = parent.min + anchorMax * parent.size
//     size = upperAnchor - lowerAnchor + sizeDelta
//     local position = lowerAnchor + (upperAnchor - lowerAnchor) * pivot + anchoredPosition
#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace engine {

class RectTransform final : public Component, public PlacementDriver {
  public:
    Vector2 AnchorMin() const { return anchorMin_; }
    Vector2 AnchorMax() const { return anchorMax_; }
    Vector2 Pivot() const { return pivot_; } // 0..1 of its size; the origin of the node's coordinates
    Vector2 AnchoredPosition() const { return anchoredPosition_; }
    Vector2 SizeDelta() const { return sizeDelta_; }
    float Z() const { return z_; }

    // Changing anchors or pivot keeps the anchored position and the size delta, so the rectangle may move.
    void SetAnchorMin(Vector2 anchor) { SetField(anchorMin_, anchor); }
    void SetAnchorMax(Vector2 anchor) { SetField(anchorMax_, anchor); }
    void SetAnchors(Vector2 min, Vector2 max);
    void SetPivot(Vector2 pivot) { SetField(pivot_, pivot); }
    void SetAnchoredPosition(Vector2 position) { SetField(anchoredPosition_, position); }
    void SetAnchoredX(float x) { SetAnchoredPosition({x, anchoredPosition_.y}); }
    void SetAnchoredY(float y) { SetAnchoredPosition({anchoredPosition_.x, y}); }
    void SetSizeDelta(Vector2 delta) { SetField(sizeDelta_, delta); }
    void SetZ(float z);

    Vector2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    // Sets the resulting size, whatever the anchors are.
    void SetSize(Vector2 size);
    void SetWidth(float width) { SetSize({width, Size().y}); }
    void SetHeight(float height) { SetSize({Size().x, height}); }

    // Returns the rectangle in the node's coordinates, whose origin is the pivot.
    Rect LocalRect() const;
    // Distances from the lower anchor to the lower left corner, and from the upper anchor to the upper right
    // corner.
    Vector2 OffsetMin() const { return anchoredPosition_ - sizeDelta_ * pivot_; }
    Vector2 OffsetMax() const { return anchoredPosition_ + sizeDelta_ * (Vector2(1) - pivot_); }
    void SetOffsets(Vector2 min, Vector2 max);
    // Fills the parent except for these margins.
    void Stretch(float left = 0, float top = 0, float right = 0, float bottom = 0);

    // Returns the parent's rectangle, or null.
    RectTransform* ParentTransform() const;

    // Rises with every change that could affect the size of any rectangle, so that the layout can notice.
    static uint64_t SizeChangeCount() { return sizeChangeCount_; }

    void Resolve() override;
    void OnLocalPositionWritten(Vector3 position) override;
    RectTransform* AsRectangle() override { return this; }
    void OnAttached() override;

    REFLECT(RectTransform, Component, anchorMin_, anchorMax_, pivot_, anchoredPosition_, sizeDelta_, z_)

  private:
    // Sets one of the fields below, and makes the transform compute its position again.
    template <class T>
    void SetField(T& field, T value) {
        if (field == value) return;
        field = value;
        sizeChangeCount_ += &field != static_cast<void*>(&anchoredPosition_);
        transform->Invalidate();
    }
    Rect ParentRect() const;
    static inline uint64_t sizeChangeCount_ = 0;

    // See the formulas at the top of this file.
    Vector2 anchorMin_{0.5f}, anchorMax_{0.5f}, pivot_{0.5f}, anchoredPosition_{0}, sizeDelta_{100};
    float z_ = 0; // of the local position
};

// Returns the rectangle of an object, or null.
RectTransform* RectOf(const SceneObject* object);

} // namespace engine
