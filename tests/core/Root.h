// A root object that tells of the frames without booting the game, so that managers can be tried one by one.
#pragma once

#include "game/core/GamePlay.h"

class Root : public game::GamePlay {
  public:
    void OnStarted() override {}
    static void Stand() { engine::Create("GamePlay")->Add<Root>(); }
};
