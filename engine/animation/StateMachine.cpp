#include "engine/animation/StateMachine.h"

#include <utility>

#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"

namespace engine {

REGISTER_COMPONENT(StateMachine)

void StateMachine::OnEnabled() {
    if (state_.empty() && !states.empty()) Play(states[0].name);
}

void StateMachine::Play(const std::string& name, float normalizedTime, float fadeSeconds) {
    AnimationState state{name, name};
    bool known = states.empty();
    for (const AnimationState& each : states)
        if (each.name == name) state = each, known = true;
    if (state.clip.empty()) state.clip = name;
    Ref<ClipPlayer> player = object->GetOrAdd<ClipPlayer>();
    std::shared_ptr<AnimationClip> clip = player->Find(state.clip);
    if (!known || !clip) {
        Log::Error(Label() + (known ? ": there is no clip for the state " : ": there is no state ") + name);
        return;
    }
    const std::string last = std::exchange(state_, state.name);
    player->realTime = realTime_;
    playing_ = player->Play(clip, fadeSeconds);
    playing_->SetNormalizedTime(normalizedTime);
    playing_->speed = state.speed * speed_;
    for (const AnimationTransition& next : transitions)
        if (next.trigger.empty() && next.parameter.empty() &&
            (next.from == state.name || next.from.empty()) && next.to != state.name) {
            playing_->OnEnd([life = Ref<StateMachine>(this), next] {
                if (life) life->Follow(next);
            });
            break;
        }
    if (!last.empty()) onLeave.Raise(last);
    onEnter.Raise(state.name);
    FollowParameters();
}

void StateMachine::Follow(const AnimationTransition& transition) {
    Play(transition.to, 0, transition.fade);
}

void StateMachine::Trigger(const std::string& trigger) {
    for (const AnimationTransition& next : transitions)
        if (!trigger.empty() && next.trigger == trigger && (next.from == state_ || next.from.empty()))
            return Follow(AnimationTransition(next));
}

// ---- Parameters ----

void StateMachine::Set(const std::string& parameter, float value) {
    parameters_[parameter] = value;
    FollowParameters();
}

float StateMachine::Get(const std::string& parameter) const {
    auto found = parameters_.find(parameter);
    return found == parameters_.end() ? 0 : found->second;
}

void StateMachine::FollowParameters() {
    for (const AnimationTransition& next : transitions) {
        if (next.parameter.empty() || next.to == state_ || (next.from != state_ && !next.from.empty()) ||
            Get(next.parameter) != next.is)
            continue;
        if (followed_ >= transitions.size()) // without a circle, each transition is taken once at most
            return Log::Error(Label() + ": its parameters lead in a circle, through " + state_);
        ++followed_;
        Follow(AnimationTransition(next));
        --followed_;
        return;
    }
}

// ---- Time ----

void StateMachine::SetSpeed(float speed) {
    speed_ = speed;
    if (!playing_) return;
    float stateSpeed = 1;
    for (const AnimationState& each : states)
        if (each.name == state_) stateSpeed = each.speed;
    playing_->speed = stateSpeed * speed;
}

void StateMachine::SetRealTime(bool realTime) {
    realTime_ = realTime;
    if (Ref<ClipPlayer> player = object->Get<ClipPlayer>()) player->realTime = realTime;
}

float StateMachine::NormalizedTime() const {
    return playing_ ? playing_->NormalizedTime() : 0;
}

float StateMachine::Length() const {
    return playing_ ? playing_->Length() : 0;
}

} // namespace engine
