#include "engine/ui/controls/Button.h"

#include "engine/frame/Time.h"

namespace engine {

REGISTER_COMPONENT(Button)

void Button::Click() {
    if (IsInteractable() && ActiveAndEnabled()) onClick.Raise();
}

void Button::OnPointerEnter(PointerEvent&) {
    onEnter.Raise();
}
void Button::OnPointerExit(PointerEvent&) {
    onExit.Raise();
}

void Button::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    if (!IsPressed()) return;
    heldSeconds_ = 0;
    onPress.Raise();
}

void Button::OnPointerUp(PointerEvent& event) {
    bool wasPressed = IsPressed();
    Control::OnPointerUp(event);
    if (wasPressed) onRelease.Raise();
}

void Button::OnPointerClick(PointerEvent&) {
    Click();
}

void Button::OnCancel() {
    bool wasPressed = IsPressed();
    Control::OnCancel();
    if (wasPressed) onCancel.Raise();
}

void Button::OnDisabled() {
    bool wasPressed = IsPressed();
    Control::OnDisabled();
    if (wasPressed) onCancel.Raise();
}

void Button::OnUpdate() {
    if (!IsPressed()) return;
    heldSeconds_ += Time::realDt;
    onHold.Raise(heldSeconds_);
}

} // namespace engine
