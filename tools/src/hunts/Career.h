// Chooses the rifles with which simulated players hunt on a ground.
#pragma once

#include <cstddef>
#include <span>

#include "game/data/config/WorldTables.h"

struct OwnedRifle {
    int id, level;
};

// Returns the index of the first rifle that is so strong for the ground that the game doubles the player's
// chance to win (`MatchOutcome`). `career` is sorted from the weakest to the strongest. Leaves at
// least `minBefore` rifles before the index, and `minAfter` behind it.
size_t FirstTooStrongRifle(const game::HuntingGround& ground, std::span<const OwnedRifle> career,
                           size_t minBefore, size_t minAfter);
