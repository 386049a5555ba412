// Finds room for a control between others, which the player may have moved.
#pragma once

#include <vector>

#include "engine/ui/Canvas.h"
#include "game/core/Common.h"

namespace game {

// Returns the free place nearest to `preferredRect`: completely inside `area`, and without overlapping
// `obstacles`. Returns `preferredRect` if there is none.
Rect FreePlace(const Rect& preferredRect, const std::vector<Rect>& obstacles, const Rect& area);

} // namespace game
