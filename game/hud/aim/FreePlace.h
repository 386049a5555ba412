// Finds room for a control between others, which the player may have moved.
#pragma once

#include <vector>

#include "engine/ui/Canvas.h"
#include "game/core/Common.h"

namespace game {

// Returns the free place nearest to `wanted`: completely inside `room`, and without overlapping `others`.
// Returns `wanted` if there is none.
Rect FreePlace(const Rect& wanted, const std::vector<Rect>& others, const Rect& room);

} // namespace game
