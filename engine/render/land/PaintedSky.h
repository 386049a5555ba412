// Colours that are read from the mesh of a place's sky: those above the horizon, which water reflects, and
// the glow around the disc of the sun or the moon.
#pragma once

#include <array>

#include "engine/base/Math.h"

namespace engine {

class SceneObject;

struct PaintedSky {
    static constexpr int kBands = 16; // each 2.5 degrees high, from the horizon upwards
    // The sky's colour in each band, in the direction of its z axis. Alpha is 0 where the mesh has no sky.
    std::array<Vector4, kBands> bands{};
    Vector3 toDisc{0, 0, 1};
    Vector3 glow{0}; // colour of the air around the disc; black = there is no disc

    PaintedSky() = default;
    explicit PaintedSky(SceneObject& sky); // reads the mesh of this object, which surrounds the viewer
};

} // namespace engine
