// "Tap to continue": covers all windows until the player taps it or presses the back key, then calls an
// action.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

class ClickContinueTools : public Component {
  public:
    static Ref<ClickContinueTools> Instance(); // created on first use, hidden

    void Open(Action onContinue);
    void OnClickContinue();

    void OnUpdate() override;
    void OnEnabled() override;
    void OnDisabled() override;
    REFLECT(ClickContinueTools, Component, OnClickContinue)

  private:
    Action continueAction;
};

} // namespace game
