// A button, which raises events when it is pressed, held, released or clicked.
#pragma once

#include "engine/ui/controls/Control.h"

namespace engine {

class Button : public Control, public PointerClickHandler {
  public:
    Event<> onClick, onPress, onRelease, onEnter, onExit;
    Event<> onCancel;    // the press ended without a release, e.g. because the button was hidden
    Event<float> onHold; // in every frame while pressed, with the real seconds since the press

    void Click(); // as if tapped

    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnCancel() override;
    void OnDisabled() override;
    void OnUpdate() override;

    REFLECT(Button, Control, onClick, onPress, onRelease, onEnter, onExit, onCancel, onHold)

  private:
    float heldSeconds_ = 0;
};

} // namespace engine
