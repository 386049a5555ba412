#include "engine/animation/StateMachine.h"

#include <utility>

#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"

namespace engine {

REGISTER_COMPONENT(StateMachine)

void StateMachine::OnEnabled() {
    if (stateName_.empty() && !states.empty()) Play(states[0].name);
}

void StateMachine::Play(const std::string& stateName, float normalizedTime, float fadeSeconds) {
    AnimationState state{stateName, stateName};
    bool isStateKnown = states.empty();
    for (const AnimationState& each : states)
        if (each.name == stateName) state = each, isStateKnown = true;
    if (state.clip.empty()) state.clip = stateName;
    Ref<ClipPlayer> player = object->GetOrAdd<ClipPlayer>();
    std::shared_ptr<AnimationClip> clip = player->Find(state.clip);
    if (!isStateKnown || !clip) {
        Log::Error(Label() + (isStateKnown ? ": there is no clip for the state " : ": there is no state ") +
                   stateName);
        return;
    }
    const std::string previousState = std::exchange(stateName_, state.name);
    player->realTime = isRealTime_;
    clipState_ = player->Play(clip, fadeSeconds);
    clipState_->SetNormalizedTime(normalizedTime);
    clipState_->speed = state.speed * speed_;
    for (const AnimationTransition& transition : transitions)
        if (transition.trigger.empty() && transition.parameter.empty() &&
            (transition.from == state.name || transition.from.empty()) && transition.to != state.name) {
            clipState_->OnEnd([self = Ref<StateMachine>(this), transition] {
                if (self) self->TakeTransition(transition);
            });
            break;
        }
    if (!previousState.empty()) onLeave.Raise(previousState);
    onEnter.Raise(state.name);
    TakeParameterTransition();
}

void StateMachine::TakeTransition(const AnimationTransition& transition) {
    Play(transition.to, 0, transition.fade);
}

void StateMachine::Trigger(const std::string& trigger) {
    for (const AnimationTransition& transition : transitions)
        if (!trigger.empty() && transition.trigger == trigger &&
            (transition.from == stateName_ || transition.from.empty()))
            return TakeTransition(AnimationTransition(transition));
}

// ---- Parameters ----

void StateMachine::Set(const std::string& parameter, float value) {
    parameters_[parameter] = value;
    TakeParameterTransition();
}

float StateMachine::Get(const std::string& parameter) const {
    auto found = parameters_.find(parameter);
    return found == parameters_.end() ? 0 : found->second;
}

void StateMachine::TakeParameterTransition() {
    for (const AnimationTransition& transition : transitions) {
        if (transition.parameter.empty() || transition.to == stateName_ ||
            (transition.from != stateName_ && !transition.from.empty()) ||
            Get(transition.parameter) != transition.is)
            continue;
        if (transitionDepth_ >= transitions.size()) // without a circle, each transition is taken once at most
            return Log::Error(Label() + ": its parameters lead in a circle, through " + stateName_);
        ++transitionDepth_;
        TakeTransition(AnimationTransition(transition));
        --transitionDepth_;
        return;
    }
}

// ---- Time ----

void StateMachine::SetSpeed(float speed) {
    speed_ = speed;
    if (!clipState_) return;
    float stateSpeed = 1;
    for (const AnimationState& each : states)
        if (each.name == stateName_) stateSpeed = each.speed;
    clipState_->speed = stateSpeed * speed;
}

void StateMachine::SetRealTime(bool realTime) {
    isRealTime_ = realTime;
    if (Ref<ClipPlayer> player = object->Get<ClipPlayer>()) player->realTime = realTime;
}

float StateMachine::NormalizedTime() const {
    return clipState_ ? clipState_->NormalizedTime() : 0;
}

float StateMachine::Length() const {
    return clipState_ ? clipState_->Length() : 0;
}

} // namespace engine
