// Named states of a model, such as a chest that waits, shivers and opens, and what leads from one to the
// next.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/ClipPlayer.h"

namespace engine {

struct AnimationState {
    std::string name;
    std::string clip; // of the clip player; empty: the clip named like the state
    float speed = 1;
    REFLECT(AnimationState, void, name, clip, speed)
};

struct AnimationTransition {
    std::string from;    // empty: from every state
    std::string trigger; // empty: at the end of the state's clip
    std::string to;
    float fade = 0.1f;
    REFLECT(AnimationTransition, void, from, trigger, to, fade)
};

// Stands on the object of a clip player, or makes one there.
class StateMachine : public Component {
  public:
    std::vector<AnimationState>
        states; // it begins in the first; without any, each clip of the player is a state
    std::vector<AnimationTransition> transitions;

    void Play(const std::string& state, float normalizedTime = 0, float fadeSeconds = 0);
    // Takes the first transition that fits; a trigger that leads nowhere from here is forgotten.
    void Trigger(const std::string& trigger);
    void SetSpeed(float speed); // 0 holds the pose
    float Speed() const { return speed_; }
    const std::string& State() const { return state_; }
    float NormalizedTime() const;

    void OnEnabled() override;

    REFLECT(StateMachine, Component, states, transitions, Trigger)

  private:
    void Follow(const AnimationTransition& transition);
    float speed_ = 1;
    std::string state_;
    std::shared_ptr<ClipState> playing_;
};

} // namespace engine
