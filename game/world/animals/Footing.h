// Keeps the feet of an animal on the land, which is seldom as even as a pose: legs stretch down the slope and
// bend up it. Where there is no land below, as in deep water, they stay as the pose has them.
#pragma once

#include <array>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"
#include "game/core/Common.h"

namespace game {

class Footing : public Component {
  public:
    std::vector<Ref<Transform>> feet; // the last joint of each leg; three more are above it

    void OnLateUpdate() override;

    REFLECT(Footing, Component, feet)

  private:
    using Turns = std::array<Quaternion, 3>; // of hip, knee and hock, below their parents
    struct Leg {
        std::array<Ref<Transform>, 3> joints;
        Turns posed{}, stretched{};
        float lift = 0; // metres
    };
    void Stand(Leg& leg, const Transform& foot);

    std::vector<Leg> legs_;
    Leg neck_; // lays a dead head down as a leg does its foot
};

} // namespace game
