// The season's leaderboard. The start goes on when its data is there; as yet it needs none.
#pragma once

#include "game/core/AsyncLoadProcess.h"

namespace game {

class HunterRankSystem {
  public:
    explicit HunterRankSystem(AsyncLoadProcess process) { process.SetComplete(); }
};

} // namespace game
