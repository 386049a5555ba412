// Toggles of which one is on.
#pragma once

#include <vector>

#include "engine/ui/Toggle.h"

namespace engine {

class ToggleGroup final : public Component {
  public:
    bool allowsNone = false; // a tap on the toggle that is on switches it off

    Ref<Toggle> On() const; // none when all are off
    void AllOff(bool tell = true);

    void Join(Toggle& toggle);
    void Leave(Toggle& toggle);
    REFLECT(ToggleGroup, Component, allowsNone)

  private:
    friend class Toggle;
    std::vector<Ref<Toggle>> toggles_;
};

} // namespace engine
