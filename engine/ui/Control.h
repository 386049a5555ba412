// Base of all that a finger operates: whether it may be used, and how it looks pressed or off.
#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/PointerEvent.h"

namespace engine {

class Control : public Component,
                public PointerEnterHandler,
                public PointerExitHandler,
                public PointerDownHandler,
                public PointerUpHandler,
                public CancelHandler {
  public:
    bool interactable = true;
    Ref<Graphic> face;   // sinks while it is pressed; none: the graphic on the same node
    float sink = 0;      // how far; everything below the control goes along
    bool greysOut = true; // not interactable: shown without its colours

    bool IsInteractable() const; // and so are all groups above it
    bool IsPressed() const { return pressed_; }

    // For the one who paints: how far it has sunk now.
    float Sunk() const { return sunk_; }

    void OnPointerEnter(PointerEvent&) override {}
    void OnPointerExit(PointerEvent&) override {}
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnCancel() override;
    void OnDisabled() override;
    void OnUpdate() override;

    REFLECT(Control, Component, interactable, face, sink, greysOut)

  private:
    bool pressed_ = false;
    float sunk_ = 0;
};

} // namespace engine
