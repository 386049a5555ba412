// Daily, weekly and career tasks. It hears what happens in hunts; nobody counts it yet.
#pragma once

#include "game/core/AsyncLoadProcess.h"

namespace game {

class HunterTaskSystem {
  public:
    explicit HunterTaskSystem(AsyncLoadProcess) {}
    void GetScoreRecord(int /*score*/) {}
    void GetScoreInCharpterRecord(int /*score*/, int /*ground*/) {}
    void WinningStreakRecord(int /*streak*/) {}
};

} // namespace game
