// Shows a part of larger content, which can be scrolled with a finger, the mouse wheel or by code.
#pragma once

#include "engine/ui/PointerEvent.h"
#include "engine/ui/RectTransform.h"

namespace engine {

class ScrollArea : public Component,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
  public:
    Ref<RectTransform> content;
    MaybeRef<RectTransform> viewport; // null = its own rectangle
    bool horizontal = false, vertical = true;
    bool inertia = true;         // moves on after the finger is lifted
    float deceleration = 0.135f; // share of the speed that is left after a second
    bool overshoots = true;      // can be pulled beyond its ends, and springs back
    float returnSeconds = 0.1f;
    float wheelStep = 120;    // canvas units per notch
    Event<Vector2> onChanged; // position, content or view size changed

    // The scroll position, 0..1 on both axes; y is 1 at the top. Content that is smaller than the view stays
    // at its start (x 0, y 1).
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    void SetHorizontal(float position) { SetNormalizedPosition({position, NormalizedPosition().y}); }
    void SetVertical(float position) { SetNormalizedPosition({NormalizedPosition().x, position}); }

    Vector2 Velocity() const { return velocity_; }
    void SetVelocity(Vector2 velocity) { velocity_ = velocity; }
    void Stop() { velocity_ = Vector2(0); }
    bool IsDragged() const { return isDragged_; }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDragPossible(PointerEvent& event) override;
    bool WantsDrag(const PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

    // Called in every frame after all late updates. Continues the movement, springs back from beyond the ends
    // and raises `onChanged`.
    void Advance();

    REFLECT(ScrollArea, Component, content, viewport, horizontal, vertical, inertia, deceleration, overshoots,
            returnSeconds, wheelStep, onChanged)

  protected:
    RectTransform* View() const;

  private:
    struct Bounds {
        Vector2 min{0}, max{0};
    };
    Bounds ContentBounds() const;
    Vector2 GapCorrection(const Bounds& bounds) const; // how far the content must move back
    void MoveContent(Vector2 offset);

    Vector2 velocity_{0}, dragStartFingerPoint_{0}, dragStartContentPosition_{0}, lastContentPosition_{0};
    bool isDragged_ = false, hasEverReportedChange_ = false;
    Bounds reportedContentBounds_; // as of the last `onChanged`
    Vector2 reportedViewSize_{0};
};

} // namespace engine
