// "Tap to continue": covers all windows until it is tapped, or the back key is pressed, and then goes on.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

class ClickContinueTools : public engine::Component {
  public:
    static Ref<ClickContinueTools> Instance(); // made on first use, hidden

    void Open(Action callback);
    void OnClickContinue();

    void OnUpdate() override;
    void OnEnabled() override;
    void OnDisabled() override;
    REFLECT(ClickContinueTools, engine::Component, OnClickContinue)

  private:
    Action continueAction;
};

} // namespace game
