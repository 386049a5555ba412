// Keeps an animal's feet on uneven ground: legs stretch down the slope and bend up it (inverse kinematics).
// Where there is no ground below, as in deep water, the legs keep the pose of the animation.
#pragma once

#include <array>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"
#include "game/core/Common.h"

namespace game {

class Footing : public Component {
  public:
    std::vector<Ref<Transform>> feet; // the last joint of each leg; its three parents are hock, knee and hip

    void OnLateUpdate() override;

    REFLECT(Footing, Component, feet)

  private:
    using Rotations = std::array<Quaternion, 3>; // local rotations of hip, knee and hock
    struct Leg {
        std::array<Ref<Transform>, 3> joints;
        Rotations animatedRotations{}, placedRotations{};
        float lift = 0; // how far the ground raises or lowers the foot, in metres
    };
    void PlaceFoot(Leg& leg, const Transform& foot);

    std::vector<Leg> legs_;
    Leg neck_; // lays a dead animal's head on the ground, like a foot
};

} // namespace game
