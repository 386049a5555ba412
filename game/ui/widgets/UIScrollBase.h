// An area that tells of every finger that goes down on it, drags and leaves: the player aims there.
// Handlers can also be given values of their own, which are handed over last:
//
//     area->AddDrag([this](Vector2 at, Vector2 by, float, int axis) { Turn(by[axis]); }, 0);
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvent.h"
#include "game/core/Common.h"

namespace game {

class UIScrollBase : public engine::Component,
                     public engine::PointerDownHandler,
                     public engine::PointerUpHandler,
                     public engine::DragHandler,
                     public engine::EndDragHandler,
                     public engine::CancelHandler {
  public:
    struct PointInfo { // a finger, for who follows several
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
    Event<> OnPointLost; // the system took a finger away, without a release: a call came in

    // ---- Position and movement of fingers that went down here ----
    template <class F, class... Bound>
    void AddDragPrepare(F call, Bound... bound) { // a finger goes down
        onDragPrepare.push_back([=](Vector2 at) { call(at, bound...); });
    }
    template <class F, class... Bound>
    void AddDragDown(F call, Bound... bound) { // for areas that tell when a drag has a direction
        onDragDown.push_back([=](Vector2 at, Vector2 direction) { call(at, direction, bound...); });
    }
    template <class F, class... Bound>
    void AddDrag(F call, Bound... bound) { // the time is 0
        onDrag.push_back([=](Vector2 at, Vector2 by, float time) { call(at, by, time, bound...); });
    }
    template <class F, class... Bound>
    void AddDragUp(F call, Bound... bound) { // a drag ends
        onDragUp.push_back([=](Vector2 at, Vector2 by) { call(at, by, bound...); });
    }
    void ClearDragDown() { onDragDown.clear(); }
    void ClearDrag() { onDrag.clear(); }
    void ClearDragUp() { onDragUp.clear(); }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnCancel() override { OnPointLost.Raise(); }
    REFLECT(UIScrollBase, engine::Component)

  protected:
    std::vector<std::function<void(Vector2)>> onDragPrepare;
    std::vector<std::function<void(Vector2, Vector2)>> onDragDown, onDragUp;
    std::vector<std::function<void(Vector2, Vector2, float)>> onDrag;

  private:
    template <class Chain, class... Values>
    void Run(const Chain& chain, Values... values);
    bool IsOwn(const PointerEvent& event) const;

    std::vector<int> pointerIds; // that went down here
};

} // namespace game
