// An area that tells of every finger that goes down on it, drags and leaves: the player aims there.
#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvent.h"
#include "game/core/Common.h"

namespace game {

class UIScrollBase : public engine::Component,
                     public engine::PointerDownHandler,
                     public engine::PointerUpHandler,
                     public engine::DragHandler,
                     public engine::CancelHandler {
  public:
    Event<PointerEvent&> OnPointDown, OnPointUp, OnDragAction;
    Event<> OnPointLost; // the system took a finger away, without a release: a call came in

    void OnPointerDown(PointerEvent& event) override { OnPointDown.Raise(event); }
    void OnPointerUp(PointerEvent& event) override { OnPointUp.Raise(event); }
    void OnDrag(PointerEvent& event) override { OnDragAction.Raise(event); }
    void OnCancel() override { OnPointLost.Raise(); }
    REFLECT(UIScrollBase, engine::Component)
};

} // namespace game
