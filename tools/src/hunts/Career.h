// Which rifles hunters carry on which ground.
#pragma once

#include <cstddef>
#include <span>

#include "game/data/config/WorldTables.h"

struct OwnedRifle {
    int id, level;
};

// Of the rifles of a career, weakest first, the one that outgrows the ground: whoever has it wins twice as
// often there. At least so many stand before it and after it.
size_t Outgrowing(const game::HuntingGround& ground, std::span<const OwnedRifle> career, size_t before,
                  size_t after);
