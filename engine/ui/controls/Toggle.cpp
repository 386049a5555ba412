#include "engine/ui/controls/Toggle.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/ToggleGroup.h"

namespace engine {

REGISTER_COMPONENT(Toggle)

void Toggle::Set(bool isOn) {
    SetState(isOn, true);
}
void Toggle::SetSilently(bool isOn) {
    SetState(isOn, false);
}

void Toggle::SetState(bool isOn, bool raisesEvents) {
    if (on_ == isOn) return;
    if (!isOn && group && !group->allowsNone && group->On() == this) return;
    on_ = isOn;
    UpdateMarks();
    if (isOn && group) group->SwitchOthersOff(*this, raisesEvents);
    if (raisesEvents) onChanged.Raise(isOn);
}

void Toggle::UpdateMarks() {
    if (mark) mark->SetActive(on_);
    if (offMark) offMark->SetActive(!on_);
}

void Toggle::OnCreated() {
    UpdateMarks();
}

void Toggle::OnEnabled() {
    if (group) group->AddToggle(*this);
}

void Toggle::OnDisabled() {
    Control::OnDisabled();
    if (group) group->RemoveToggle(*this);
}

void Toggle::OnPointerClick(PointerEvent&) {
    if (IsInteractable()) Set(!on_);
}

} // namespace engine
