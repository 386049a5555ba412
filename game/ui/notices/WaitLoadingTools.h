// The spinner that is shown in front of all windows during a server call. It blocks all touches.
#pragma once

#include "engine/frame/Timers.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class WaitLoadingTools : public Component {
  public:
    static Ref<WaitLoadingTools> Instance(); // created on first use

    void SetActiveHunt(bool isActive);
    void ActiveWithTimeHunt(float seconds); // in real time; then it hides itself

    // For server calls that needn't block the player. These functions do nothing, and nothing calls them.
    void SetActive(bool) {}
    void ActiveWithTime(float) {}
    void UnActiveWithTime(float) {}

    REFLECT(WaitLoadingTools, Component)

  private:
    void Show();
    void Hide();
    Cancellable disposable; // the timer that hides the spinner
};

} // namespace game
