// The spinner in front of all windows while a server call runs. Fingers reach nothing meanwhile.
#pragma once

#include "engine/frame/Timers.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class WaitLoadingTools : public engine::Component {
  public:
    static Ref<WaitLoadingTools> Instance(); // made on first use

    void SetActiveHunt(bool active);
    void ActiveWithTimeHunt(float seconds); // real ones; then it goes by itself

    // For calls during which the player may go on: they show nothing.
    void SetActive(bool) {}
    void ActiveWithTime(float) {}
    void UnActiveWithTime(float) {}

    REFLECT(WaitLoadingTools, engine::Component)

  private:
    void Show();
    void Hide();
    Cancellable disposable;
};

} // namespace game
