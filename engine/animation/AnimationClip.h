// An animation clip: keyframes for the nodes of a model. Clip players, state machines and timelines play it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/base/Math.h"

namespace engine {

class AnimationClip : public Asset {
  public:
    // The keyframes of one node. Where the lists are empty, the node keeps its rest pose.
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
