// Plays an animal's footsteps: a sound whenever a foot touches the ground, whatever the gait. An animal that
// stands, or shifts its weight, is silent.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(Tread, Light, Middle, Heavy)

class Footsteps : public Component {
  public:
    Tread tread{};
    std::vector<Ref<Transform>> feet;

    void OnLateUpdate() override;

    REFLECT(Footsteps, Component, tread, feet)

  private:
    void PlayStep(const Transform& foot, float speed);

    struct Swing { // heights of one foot: the lowest ever, the highest of this step, and in the last frame
        float lowestHeight = 1e9f, highestHeight = 0, lastHeight = 0;
        bool isRaised = false;
    };
    std::vector<Swing> footSwings_;
    Vector3 lastPosition_{0};
    int stepCount_ = 0;
    double lastSoundTime_ = -1; // real time of the last footstep's sound
};

} // namespace game
