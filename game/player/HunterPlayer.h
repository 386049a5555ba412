// The player as a hunter: gold, diamonds, scores.
#pragma once

#include "game/core/AsyncLoadProcess.h"

namespace game {

class HunterPlayer {
  public:
    static void Init(AsyncLoadProcess) {} // completes nothing: the start doesn't wait for it
};

} // namespace game
