#include "game/screens/settings/SettingToggle.h"

#include "game/ui/widgets/Appear.h"

namespace game {

REGISTER_COMPONENT(SettingToggle)

void SettingToggle::SwitchTo(bool isOn) {
    isSelected_ = isOn;
    if (SelectedObj) Appear(SelectedObj, isOn);
}

void SettingToggle::OnChildStart() {
    AddListener([this] {
        SwitchTo(!isSelected_);
        onSelectedChanged.Raise(isSelected_);
    });
}

} // namespace game
