// Lines in the world, to look for a fault with: only while the game's log is switched on.
#pragma once

#include "engine/base/Math.h"
#include "game/core/Common.h"

namespace game::DebugDraw {

void DrawLine(Vector3 from, Vector3 to, Color color, float seconds = 0); // of the game's time; 0: one frame
// What stands before a line always hides it.
inline void DrawRay(Vector3 from, Vector3 direction, Color color = {}, float seconds = 0,
                    bool /*depthTest*/ = true) {
    DrawLine(from, from + direction, color, seconds);
}

} // namespace game::DebugDraw
