// Tells the player that the game is about to close, after they have deleted their account, or replaced the
// cloud save with this device's progress.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

class CloseGamePopup : public Component {
  public:
    void Show(Action callback = {});
    void Close(); // calls the callback of `Show`. The first call also quits the game, a second later

    REFLECT(CloseGamePopup, Component, Close)

  private:
    Action CB;            // the callback of `Show`
    bool isClick = false; // whether the game is already about to quit
};

} // namespace game
