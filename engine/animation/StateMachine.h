// Animation states of a model (a chest that waits, shivers and opens) and the transitions between them.
//
//     machine->Set("idleRandom", 3); // immediately takes a transition that waits for this value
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
    std::string clip; // name of its clip; empty = the name of the state
    float speed = 1;
    REFLECT(AnimationState, void, name, clip, speed)
};

struct AnimationTransition {
    std::string from;    // empty = from any state
    std::string trigger; // empty = at the end of the state's clip
    std::string to;
    float fade = 0.1f;
    // If set, the transition needs no trigger, and is taken as soon as this parameter has the value `is`.
    std::string parameter;
    float is = 0;
    REFLECT(AnimationTransition, void, from, trigger, to, fade, parameter, is)
};

// Uses the clip player of its object, and adds one if there is none.
class StateMachine : public Component {
  public:
    // Starts in the first one. If the list is empty, each clip of the player is a state.
    std::vector<AnimationState> states;
    std::vector<AnimationTransition> transitions;
    Event<const std::string&> onEnter, onLeave;

    void Play(const std::string& state, float normalizedTime = 0, float fadeSeconds = 0);
    // Takes the first matching transition. If the current state has none, the trigger is ignored.
    void Trigger(const std::string& trigger);
    void Set(const std::string& parameter, float value);
    float Get(const std::string& parameter) const; // 0 until it is set
    void SetSpeed(float speed);                    // 0 holds the pose
    float Speed() const { return speed_; }
    void SetRealTime(bool realTime); // whether to ignore slow motion
    bool RealTime() const { return isRealTime_; }
    const std::string& State() const { return stateName_; }
    float NormalizedTime() const;
    float Length() const; // of the state's clip, in seconds at normal speed

    void OnEnabled() override;

    REFLECT(StateMachine, Component, states, transitions, Trigger)

  private:
    void TakeTransition(const AnimationTransition& transition);
    void TakeParameterTransition();
    float speed_ = 1;
    bool isRealTime_ = false;
    std::string stateName_;
    std::map<std::string, float> parameters_;
    size_t transitionDepth_ = 0; // of nested `TakeParameterTransition` calls, to detect endless ones
    std::shared_ptr<ClipState> clipState_;
};

} // namespace engine
