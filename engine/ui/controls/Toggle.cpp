#include "engine/ui/controls/Toggle.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/ToggleGroup.h"

namespace engine {

REGISTER_COMPONENT(Toggle)

void Toggle::Set(bool on) {
    Change(on, true);
}
void Toggle::SetSilently(bool on) {
    Change(on, false);
}

void Toggle::Change(bool on, bool tell) {
    if (on_ == on) return;
    if (!on && group && !group->allowsNone && group->On() == this) return;
    on_ = on;
    Show();
    if (on && group) group->Chosen(*this, tell);
    if (tell) onChanged.Raise(on);
}

void Toggle::Show() {
    if (mark) mark->SetActive(on_);
    if (offMark) offMark->SetActive(!on_);
}

void Toggle::OnCreated() {
    Show();
}

void Toggle::OnEnabled() {
    if (group) group->Join(*this);
}

void Toggle::OnDisabled() {
    Control::OnDisabled();
    if (group) group->Leave(*this);
}

void Toggle::OnPointerClick(PointerEvent&) {
    if (IsInteractable()) Set(!on_);
}

} // namespace engine
