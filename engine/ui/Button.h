// Tells of presses, releases and clicks.
#pragma once

#include "engine/ui/Control.h"

namespace engine {

class Button : public Control, public PointerClickHandler {
  public:
    Event<> onClick, onPress, onRelease, onEnter, onExit;
    Event<> onCancel;     // the press was taken away
    Event<float> onHold;  // each frame while it is pressed, with the seconds since
    bool holdsInRealTime = true;

    void Click(); // as if tapped

    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnCancel() override;
    void OnUpdate() override;

    REFLECT(Button, Control, onClick, onPress, onRelease, onEnter, onExit, onCancel, onHold, holdsInRealTime)

  private:
    float held_ = 0;
};

} // namespace engine
