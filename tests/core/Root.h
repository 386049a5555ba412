// A root object that raises the events of each frame but doesn't start the game, to test single managers.
#pragma once

#include "game/core/GamePlay.h"

class Root : public game::GamePlay {
  public:
    void OnStarted() override {}
    static void AddToScene() { engine::Create("GamePlay")->Add<Root>(); }
};
