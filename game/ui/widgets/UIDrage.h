// A control that the player puts where they like it: follows the finger and stays whole on the canvas. Its
// child "select" is the frame that counts as its size.
#pragma once

#include <functional>
#include <utility>

#include "engine/ui/PointerEvent.h"
#include "engine/ui/RectTransform.h"
#include "game/core/Common.h"

namespace game {

class UIDrage : public engine::Component,
                public engine::BeginDragHandler,
                public engine::DragHandler,
                public engine::EndDragHandler {
  public:
    bool m_isPrecision = false; // keeps to the point where it was taken, instead of its middle
    Event<UIDrage&> onTaken, onMoved, onDropped; // for the window in which it is arranged

    // The least and the greatest anchored position at which something of that size lies whole on the canvas.
    static std::pair<Vector2, Vector2> WholeOnCanvas(const RectTransform& rect, Vector2 size);

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override { SetDraggedPosition(event); }
    void OnEndDrag(PointerEvent& event) override;
    REFLECT(UIDrage, engine::Component, m_isPrecision)

  protected:
    virtual void SetDragRange();
    Vector2 min_{0}, max_{0}; // of its anchored position

  private:
    void SetDraggedPosition(const PointerEvent& event);
    Vector2 m_offset{0}; // from the finger
};

// Stays in the middle of the canvas, clear of what stands round it.
class UIDrage1 : public UIDrage {
  public:
    REFLECT(UIDrage1, UIDrage)

  private:
    void SetDragRange() override;
};

// Hands a drag on to whoever asked.
class DragPos : public engine::Component, public engine::DragHandler, public engine::EndDragHandler {
  public:
    std::function<void(PointerEvent&)> OnDragCallback, OnEndDragCallback;

    void OnDrag(PointerEvent& event) override {
        if (OnDragCallback) OnDragCallback(event);
    }
    void OnEndDrag(PointerEvent& event) override {
        if (OnEndDragCallback) OnEndDragCallback(event);
    }
    REFLECT(DragPos, engine::Component)
};

} // namespace game
