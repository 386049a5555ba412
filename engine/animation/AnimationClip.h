// Keyed movement of named nodes: what a clip player, a state machine or a timeline plays.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/base/Math.h"

namespace engine {

class AnimationClip : public Asset {
  public:
    // Keys of one node. Empty lists leave that part of its placement at rest.
    struct Channel {
        std::string node; // path below the object that plays the clip; "" for the object itself
        std::vector<float> positionTimes, rotationTimes, scaleTimes;
        std::vector<Vector3> positions, scales;
        std::vector<Quaternion> rotations;
    };

    std::string name;
    float length = 0; // seconds
    bool loops = false;
    std::vector<Channel> channels;
};

} // namespace engine
