// A control that the player can drag to another place. All of it stays on the canvas. Its size is that of its
// child node "select".
#pragma once

#include <functional>
#include <utility>

#include "engine/ui/PointerEvent.h"
#include "engine/ui/RectTransform.h"
#include "game/core/Common.h"

namespace game {

class UIDrage : public Component, public BeginDragHandler, public DragHandler, public EndDragHandler {
  public:
    bool m_isPrecision = false;                  // keeps its offset to the finger, instead of centring on it
    Event<UIDrage&> onTaken, onMoved, onDropped; // for the window in which players arrange the controls

    // Returns the lowest and the highest anchored position that keep a rectangle of that size on the canvas.
    static std::pair<Vector2, Vector2> PositionLimits(const RectTransform& rect, Vector2 size);

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override { SetDraggedPosition(event); }
    void OnEndDrag(PointerEvent& event) override;
    REFLECT(UIDrage, Component, m_isPrecision)

  protected:
    virtual void SetDragRange();
    Vector2 minPosition_{0}, maxPosition_{0}; // limits of its anchored position

  private:
    void SetDraggedPosition(const PointerEvent& event);
    Vector2 m_offset{0}; // offset to the finger
};

// Can only be dragged within the middle of the canvas, clear of the controls around it. No layout uses it.
class UIDrage1 : public UIDrage {
  public:
    REFLECT(UIDrage1, UIDrage)

  private:
    void SetDragRange() override;
};

// Passes drags on to callbacks.
class DragPos : public Component, public DragHandler, public EndDragHandler {
  public:
    std::function<void(PointerEvent&)> OnDragCallback, OnEndDragCallback;

    void OnDrag(PointerEvent& event) override {
        if (OnDragCallback) OnDragCallback(event);
    }
    void OnEndDrag(PointerEvent& event) override {
        if (OnEndDragCallback) OnEndDragCallback(event);
    }
    REFLECT(DragPos, Component)
};

} // namespace game
