// An area that reports the fingers that press, drag and lift on it. The player aims on such an area. Values
// that are bound to a handler are passed after the other arguments:
//
//     area->AddDrag([this](Vector2 position, Vector2 delta, float, int axis) { Turn(delta[axis]); }, 0);
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvent.h"
#include "game/core/Common.h"

namespace game {

class UIScrollBase : public Component,
                     public PointerDownHandler,
                     public PointerUpHandler,
                     public DragHandler,
                     public EndDragHandler,
                     public CancelHandler {
  public:
    struct PointInfo { // state of a finger, for callers that track several
        explicit PointInfo(const PointerEvent& event) : isPointing(true), lastPos(event.position) {}
        void SetDefault(const PointerEvent& event) {
            *this = PointInfo(event);
            isPointing = false;
        }
        float time = 0;
        bool isPointing;
        Vector2 lastPos;
    };
    Event<PointerEvent&> OnPointDown, OnPointUp, OnDragAction;
    Event<> OnPointLost; // the system cancelled a touch, for example because of a phone call

    // ---- Position and movement of fingers that went down here ----
    template <class F, class... Bound>
    void AddDragPrepare(F handler, Bound... boundValues) { // a finger goes down
        onDragPrepare.push_back([=](Vector2 position) { handler(position, boundValues...); });
    }
    // For subclasses that detect a drag's direction; not called here.
    template <class F, class... Bound>
    void AddDragDown(F handler, Bound... boundValues) {
        onDragDown.push_back(
            [=](Vector2 position, Vector2 direction) { handler(position, direction, boundValues...); });
    }
    template <class F, class... Bound>
    void AddDrag(F handler, Bound... boundValues) { // `time` is always 0
        onDrag.push_back([=](Vector2 position, Vector2 delta, float time) {
            handler(position, delta, time, boundValues...);
        });
    }
    template <class F, class... Bound>
    void AddDragUp(F handler, Bound... boundValues) { // a drag ends
        onDragUp.push_back(
            [=](Vector2 position, Vector2 delta) { handler(position, delta, boundValues...); });
    }
    void ClearDragDown() { onDragDown.clear(); }
    void ClearDrag() { onDrag.clear(); }
    void ClearDragUp() { onDragUp.clear(); }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnCancel() override { OnPointLost.Raise(); }
    REFLECT(UIScrollBase, Component)

  protected:
    std::vector<std::function<void(Vector2)>> onDragPrepare;
    std::vector<std::function<void(Vector2, Vector2)>> onDragDown, onDragUp;
    std::vector<std::function<void(Vector2, Vector2, float)>> onDrag;

  private:
    template <class Handlers, class... Values>
    void RunHandlers(const Handlers& handlers, Values... values);
    bool IsOwnFinger(const PointerEvent& event) const;

    std::vector<int> pointerIds; // of the fingers that went down here
};

} // namespace game
