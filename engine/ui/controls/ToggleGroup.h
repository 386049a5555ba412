// A group of toggles of which only one can be on.
#pragma once

#include <vector>

#include "engine/ui/controls/Toggle.h"

namespace engine {

class ToggleGroup final : public Component {
  public:
    bool allowsNone = false; // whether a tap on the toggle that is on switches it off

    Ref<Toggle> On() const; // null if all are off

    REFLECT(ToggleGroup, Component, allowsNone)

  private:
    friend class Toggle;
    void AddToggle(Toggle& toggle);
    void RemoveToggle(Toggle& toggle);
    void SwitchOthersOff(Toggle& activeToggle, bool raisesEvents);
    void SwitchOff(Toggle& toggle, bool raisesEvents);
    std::vector<Ref<Toggle>> toggles_; // the active ones
};

} // namespace engine
