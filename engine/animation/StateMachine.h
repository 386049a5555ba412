// Named states of a model, such as a chest that waits, shivers and opens, and what leads from one to the
// next.
//
//     machine->Set("idleRandom", 3); // a transition that waits for this value is taken at once
//     machine->onEnter.Add([](const std::string& state) { … });
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/ClipPlayer.h"
#include "engine/base/Event.h"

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
    std::string parameter; // named: neither of the two, but as soon as it has this value
    float is = 0;
    REFLECT(AnimationTransition, void, from, trigger, to, fade, parameter, is)
};

// Stands on the object of a clip player, or makes one there.
class StateMachine : public Component {
  public:
    // It begins in the first; without any, each clip of the player is a state.
    std::vector<AnimationState> states;
    std::vector<AnimationTransition> transitions;
    Event<const std::string&> onEnter, onLeave;

    void Play(const std::string& state, float normalizedTime = 0, float fadeSeconds = 0);
    // Takes the first transition that fits; a trigger that leads nowhere from here is forgotten.
    void Trigger(const std::string& trigger);
    void Set(const std::string& parameter, float value);
    float Get(const std::string& parameter) const; // 0 until it is set
    void SetSpeed(float speed);                    // 0 holds the pose
    float Speed() const { return speed_; }
    void SetRealTime(bool realTime); // it moves on however slow the game goes
    bool RealTime() const { return realTime_; }
    const std::string& State() const { return state_; }
    float NormalizedTime() const;
    float Length() const; // seconds of the state's clip at its own pace

    void OnEnabled() override;

    REFLECT(StateMachine, Component, states, transitions, Trigger)

  private:
    void Follow(const AnimationTransition& transition);
    void FollowParameters();
    float speed_ = 1;
    bool realTime_ = false;
    std::string state_;
    std::map<std::string, float> parameters_;
    size_t followed_ = 0; // transitions in a row that parameters led through
    std::shared_ptr<ClipState> playing_;
};

} // namespace engine
