// Chooses the rifles with which simulated players hunt on a ground.
#pragma once

#include <cstddef>
#include <span>

#include "game/data/config/WorldTables.h"

struct OwnedRifle {
    int id, level;
};

// Returns the index of the first rifle that is so strong for the ground that the game doubles the player's
// chance to win (`MatchOutcome`). Leaves at least `minRiflesBefore` rifles before the index, and
// `minRiflesAfter` behind it. `sortedRifles` begins with the weakest.
size_t TooStrongRifleIndex(const game::HuntingGround& ground, std::span<const OwnedRifle> sortedRifles,
                           size_t minRiflesBefore, size_t minRiflesAfter);
