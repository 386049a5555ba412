#include "game/spare/ui/SelectedGroup.h"

#include <utility>

#include "engine/scene/SceneObject.h"

namespace game {

REGISTER_COMPONENT(SelectedSwitcher)
REGISTER_COMPONENT(SelectedGroup)

void SelectedSwitcher::SwitchState(bool isSelected) {
    if (isSelected == IsSelected && std::exchange(inited, true)) return;
    IsSelected = isSelected;
    OnSelectedChanged(isSelected);
}

void SelectedGroup::OnInit() {
    if (!GroupRoot) return;
    SelectedArray.clear();
    for (SceneObject* child : GroupRoot->Children())
        if (Ref<SelectedSwitcher> switcher = child->Get<SelectedSwitcher>()) {
            switcher->CurrentSelectedGroup = this;
            SelectedArray.push_back(switcher);
        }
}

void SelectedGroup::SelectIndex(int index) {
    CurrentSelectedIndex = index;
    for (const Ref<SelectedSwitcher>& switcher : SelectedArray)
        switcher->SwitchState(index == switcher->CurrentIndex);
}

} // namespace game
