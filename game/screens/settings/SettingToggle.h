// An on/off switch. While it is on, `SelectedObj` covers the look of "off".
#pragma once

#include "game/ui/widgets/UIBtnBase.h"

namespace game {

class SettingToggle : public UIBtnBase {
  public:
    MaybeRef<SceneObject> SelectedObj; // the look of "on"
    Event<bool> onSelectedChanged;     // raised by taps, not by `SwitchTo`

    bool selected() const { return isSelected_; }
    void SwitchTo(bool isOn);

    REFLECT(SettingToggle, UIBtnBase, SelectedObj, onSelectedChanged)

  protected:
    void OnChildStart() override;

  private:
    bool isSelected_ = false;
};

} // namespace game
