// Base class of buttons and other controls. Handles whether a control can be used, and how it looks while
// pressed or disabled.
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
    // How far the control sinks while it is pressed, in canvas units. All nodes below it move down; its own
    // graphic gets flatter, because its lower edge stays in place.
    float sink = 0;
    bool greysOut = true; // drawn without colours while not interactable

    bool IsInteractable() const; // also false if a group above it isn't interactable
    bool IsPressed() const { return isPressed_; }
    float CurrentSink() const;
    // Returns whether the control uses touches at all. A progress bar leaves them to the node above.
    virtual bool IsOperable() const { return true; }

    void OnPointerEnter(PointerEvent&) override {}
    void OnPointerExit(PointerEvent&) override {}
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnCancel() override;
    void OnDisabled() override;

    REFLECT(Control, Component, interactable, sink, greysOut)

  private:
    void SetPressed(bool isPressed);
    bool isPressed_ = false;
    double pressChangeTime_ = -1;
    float sinkAtPressChange_ = 0;
};

} // namespace engine
