// A switch that is on or off. In a group at most one toggle is on.
#pragma once

#include "engine/ui/controls/Control.h"

namespace engine {

class ToggleGroup;

class Toggle : public Control, public PointerClickHandler {
  public:
    MaybeRef<SceneObject> mark;    // shown while it is on
    MaybeRef<SceneObject> offMark; // shown while it is off
    MaybeRef<ToggleGroup> group;
    Event<bool> onChanged;

    bool IsOn() const { return on_; }
    void Set(bool isOn);
    void SetSilently(bool isOn);

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPointerClick(PointerEvent& event) override;

    REFLECT(Toggle, Control, on_, mark, offMark, group, onChanged)

  private:
    friend class ToggleGroup;
    void SetState(bool isOn, bool raisesEvents);
    void UpdateMarks();
    bool on_ = false;
};

} // namespace engine
