// What a place's painted sky tells about its light: the colours above the horizon, which water mirrors, and
// the disc of sun or moon, around which the air glows.
#pragma once

#include <array>

#include "engine/base/Math.h"

namespace engine {

class SceneObject;

struct PaintedSky {
    static constexpr int kBands = 16; // of 2.5 degrees, straight ahead
    std::array<Vector4, kBands> bands{};
    Vector3 toDisc{0, 0, 1};
    Vector3 glow{0}; // its colour; black: no disc

    PaintedSky() = default;
    explicit PaintedSky(SceneObject& sky); // its mesh lies around the viewer
};

} // namespace engine
