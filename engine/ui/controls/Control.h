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
    float sink = 0; // how far the top edge of its own graphic, and all below it, go down while it is pressed
    bool greysOut = true; // not interactable: shown without its colours

    bool IsInteractable() const; // and so are all groups above it
    bool IsPressed() const { return pressed_; }
    float Sunk() const;
    // Whether fingers are its business at all: a bar that only shows something leaves them to the node above.
    virtual bool IsOperable() const { return true; }

    void OnPointerEnter(PointerEvent&) override {}
    void OnPointerExit(PointerEvent&) override {}
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnCancel() override;
    void OnDisabled() override;

    REFLECT(Control, Component, interactable, sink, greysOut)

  private:
    void SetPressed(bool pressed);
    bool pressed_ = false;
    double changed_ = -1;
    float sunkBefore_ = 0;
};

} // namespace engine
