#include "engine/ui/controls/ToggleGroup.h"

#include <algorithm>

namespace engine {

REGISTER_COMPONENT(ToggleGroup)

void ToggleGroup::AddToggle(Toggle& toggle) {
    toggles_.push_back(&toggle);
    if (toggle.IsOn()) SwitchOthersOff(toggle, false);
}

void ToggleGroup::RemoveToggle(Toggle& toggle) {
    std::erase_if(toggles_, [&](const Ref<Toggle>& each) { return !each || each == &toggle; });
}

Ref<Toggle> ToggleGroup::On() const {
    for (const Ref<Toggle>& toggle : toggles_)
        if (toggle && toggle->IsOn()) return toggle;
    return nullptr;
}

void ToggleGroup::SwitchOthersOff(Toggle& activeToggle, bool raisesEvents) {
    for (const Ref<Toggle>& toggle : std::vector(toggles_))
        if (toggle && toggle != &activeToggle) SwitchOff(*toggle, raisesEvents);
}

void ToggleGroup::SwitchOff(Toggle& toggle, bool raisesEvents) {
    if (!toggle.on_) return;
    toggle.on_ = false;
    toggle.UpdateMarks();
    if (raisesEvents) toggle.onChanged.Raise(false);
}

} // namespace engine
