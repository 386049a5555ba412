#include "engine/ui/controls/ToggleGroup.h"

#include <algorithm>

namespace engine {

REGISTER_COMPONENT(ToggleGroup)

void ToggleGroup::Join(Toggle& toggle) {
    toggles_.push_back(&toggle);
    if (toggle.IsOn()) Chosen(toggle, false);
}

void ToggleGroup::Leave(Toggle& toggle) {
    std::erase_if(toggles_, [&](const Ref<Toggle>& each) { return !each || each == &toggle; });
}

Ref<Toggle> ToggleGroup::On() const {
    for (const Ref<Toggle>& toggle : toggles_)
        if (toggle && toggle->IsOn()) return toggle;
    return nullptr;
}

void ToggleGroup::Chosen(Toggle& chosen, bool tell) {
    for (const Ref<Toggle>& toggle : std::vector(toggles_))
        if (toggle && toggle != &chosen) SwitchOff(*toggle, tell);
}

void ToggleGroup::SwitchOff(Toggle& toggle, bool tell) {
    if (!toggle.on_) return;
    toggle.on_ = false;
    toggle.Show();
    if (tell) toggle.onChanged.Raise(false);
}

} // namespace engine
