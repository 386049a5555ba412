// A group of switches, one of which is selected, for tabs and pages.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class SelectedGroup;

class SelectedSwitcher : public Component {
  public:
    bool IsSelected = false;
    int CurrentIndex = 0;
    Ref<SelectedGroup> CurrentSelectedGroup;

    void SwitchState(bool isSelected);
    virtual void OnSelectedChanged(bool) {}
    REFLECT(SelectedSwitcher, Component, IsSelected, CurrentIndex)

  private:
    bool inited = false; // the first `SwitchState` to the same state still counts as a change
};

class SelectedGroup : public Component {
  public:
    std::vector<Ref<SelectedSwitcher>> SelectedArray;
    MaybeRef<SceneObject> GroupRoot; // its children are the switchers
    int CurrentSelectedIndex = 0;

    void OnCreated() override { OnInit(); }
    void OnInit();
    void SelectIndex(int index);
    REFLECT(SelectedGroup, Component, SelectedArray, GroupRoot, CurrentSelectedIndex)
};

} // namespace game
