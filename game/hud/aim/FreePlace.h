// Room for something between others that the player may have put anywhere.
#pragma once

#include <vector>

#include "engine/ui/Canvas.h"
#include "game/core/Common.h"

namespace game {

// As near to `wanted` as can be, whole within `room` and beside all others; `wanted` when there is no such
// place.
Rect FreePlace(const Rect& wanted, const std::vector<Rect>& others, const Rect& room);

} // namespace game
