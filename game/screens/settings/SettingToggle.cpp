#include "game/screens/settings/SettingToggle.h"

#include "game/ui/widgets/Appear.h"

namespace game {

REGISTER_COMPONENT(SettingToggle)

void SettingToggle::SwitchTo(bool on) {
    selected_ = on;
    if (SelectedObj) Appear(SelectedObj, on);
}

void SettingToggle::OnChildStart() {
    AddListener([this] {
        SwitchTo(!selected_);
        onSelectedChanged.Raise(selected_);
    });
}

} // namespace game
