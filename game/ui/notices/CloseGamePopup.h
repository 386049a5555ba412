// The notice before the game closes itself, after the player's data has changed under it.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

class CloseGamePopup : public engine::Component {
  public:
    void Show(Action callback = {});
    void Close(); // its button: the callback, and a second later the end of the game

    REFLECT(CloseGamePopup, engine::Component, Close)

  private:
    Action CB;
    bool isClick = false;
};

} // namespace game
