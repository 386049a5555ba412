// "Tap to continue": covers all windows until it is tapped, or the back key is pressed, and then goes on.
#pragma once

#include "game/ui/widgets/UIBtnBase.h"

namespace game {

class ClickContinueTools : public engine::Component {
  public:
    Ref<UIBtnBase> Anywhere;

    static Ref<ClickContinueTools> Instance(); // made on first use, hidden

    void Open(Action callback);
    void OnClickContinue();

    void OnStarted() override;
    void OnUpdate() override;
    void OnEnabled() override;
    void OnDisabled() override;
    REFLECT(ClickContinueTools, engine::Component, Anywhere)

  private:
    Action continueAction;
};

} // namespace game
