// Draws lines in the world for debugging. Does nothing unless the game's log is on.
#pragma once

#include "engine/base/Math.h"
#include "game/core/Common.h"

namespace game::DebugDraw {

void DrawLine(Vector3 from, Vector3 to, Color color, float seconds = 0); // in game time; 0 = one frame
// `depthTest` is ignored: objects in front of the line always hide it.
inline void DrawRay(Vector3 from, Vector3 direction, Color color = {}, float seconds = 0,
                    bool /*depthTest*/ = true) {
    DrawLine(from, from + direction, color, seconds);
}

} // namespace game::DebugDraw
