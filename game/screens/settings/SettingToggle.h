// A switch between two looks: what it covers while it is on, and what is seen below while it is off.
#pragma once

#include "game/ui/widgets/UIBtnBase.h"

namespace game {

class SettingToggle : public UIBtnBase {
  public:
    MaybeRef<SceneObject> SelectedObj;     // the look of "on"
    engine::Event<bool> onSelectedChanged; // by a finger

    bool selected() const { return selected_; }
    void SwitchTo(bool on);

    REFLECT(SettingToggle, UIBtnBase, SelectedObj, onSelectedChanged)

  protected:
    void OnChildStart() override;

  private:
    bool selected_ = false;
};

} // namespace game
