#include "engine/animation/ClipPlayer.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"

namespace engine {

REGISTER_COMPONENT(ClipPlayer)

void ClipState::OnEnd(std::function<void()> callback, float normalizedTime) {
    onEnd_ = std::move(callback);
    normalizedEndTime_ = normalizedTime;
}

void ClipPlayer::OnCreated() {
    if (rest.empty()) rest = Rig::RestOf(*object);
}

void ClipPlayer::OnEnabled() {
    Animator::Current().Join(*this);
    if (!playOnEnabled.empty()) Play(playOnEnabled);
}

void ClipPlayer::OnDisabled() {
    Animator::Current().Leave(*this);
}

std::shared_ptr<AnimationClip> ClipPlayer::Find(std::string_view clipName) const {
    for (const auto& clip : clips)
        if (clip && clip->name == clipName) return clip;
    return nullptr;
}

std::shared_ptr<ClipState> ClipPlayer::Play(std::string_view clipName, float fadeSeconds, bool fromStart) {
    std::shared_ptr<AnimationClip> clip = Find(clipName);
    if (!clip) Log::Error(Label() + ": has no clip " + std::string(clipName));
    return Play(std::move(clip), fadeSeconds, fromStart);
}

std::shared_ptr<ClipState> ClipPlayer::Play(std::shared_ptr<AnimationClip> clip, float fadeSeconds,
                                            bool fromStart) {
    if (!clip) return std::make_shared<ClipState>();
    if (!fromStart)
        for (const auto& state : states_)
            if (state->clip_ == clip) return FadeToState(state, fadeSeconds);
    auto newState = std::make_shared<ClipState>();
    newState->startFrame_ = Time::frame;
    newState->length_ = clip->length;
    newState->isLooping_ = clip->loops;
    newState->clip_ = std::move(clip);
    return FadeToState(newState, fadeSeconds);
}

std::shared_ptr<ClipState> ClipPlayer::Play(std::shared_ptr<const ClipBlend> blend, float fadeSeconds) {
    if (!blend) return std::make_shared<ClipState>();
    for (const auto& state : states_)
        if (state->blend_ == blend) return FadeToState(state, fadeSeconds);
    auto newState = std::make_shared<ClipState>();
    newState->startFrame_ = Time::frame;
    newState->isLooping_ = true;
    for (const ClipBlend::Point& point : blend->points)
        if (point.clip) newState->length_ = std::max(newState->length_, point.clip->length);
    newState->blend_ = std::move(blend);
    return FadeToState(newState, fadeSeconds);
}

std::shared_ptr<ClipState> ClipPlayer::FadeToState(std::shared_ptr<ClipState> state, float fadeSeconds) {
    for (const auto& other : states_) other->onEnd_ = nullptr;
    if (rig_ && state != currentState_) rig_->Rebind();
    std::erase(states_, state);
    if (fadeSeconds <= 0 || states_.empty()) {
        states_.clear();
        state->weight_ = 1;
    }
    state->fadeSecondsLeft_ = (1 - state->weight_) * fadeSeconds;
    states_.push_back(state);
    currentState_ = state;
    return state;
}

void ClipPlayer::Stop() {
    for (const auto& state : states_) state->onEnd_ = nullptr;
    states_.clear();
    currentState_ = nullptr;
}

void ClipPlayer::Advance(float seconds) {
    if (!currentState_) return;
    if (currentState_->startFrame_ == Time::frame) seconds = 0;
    // The current state fades in. The others lose weight in proportion.
    float othersWeight = 1 - currentState_->weight_;
    if (currentState_->fadeSecondsLeft_ > seconds) {
        currentState_->weight_ += othersWeight * seconds / currentState_->fadeSecondsLeft_;
        currentState_->fadeSecondsLeft_ -= seconds;
        for (const auto& state : states_)
            if (state != currentState_) state->weight_ *= (1 - currentState_->weight_) / othersWeight;
    } else if (othersWeight > 0 || states_.size() > 1) {
        currentState_->weight_ = 1;
        states_ = {currentState_};
    }

    std::vector<std::function<void()>> endCallbacks;
    for (const auto& state : states_) {
        state->time += state->speed * seconds;
        float normalizedTime = state->length_ > 0 ? state->time / state->length_ : 1;
        if (state->onEnd_ && state->speed != 0 &&
            (state->speed > 0 ? normalizedTime : 1 - normalizedTime) >= state->normalizedEndTime_ - 1e-4f)
            endCallbacks.push_back(std::exchange(state->onEnd_, nullptr));
        if (state->isLooping_ && state->length_ > 0)
            state->time -= std::floor(state->time / state->length_) * state->length_;
        else
            state->time = std::clamp(state->time, 0.0f, state->length_);
    }
    Apply();
    for (const auto& callback : endCallbacks) Guarded("a clip's end", this, callback);
}

// Returns the weight of each clip in a blend. It is 1 at the clip's own point, and falls to 0 towards the
// point of each other clip.
static std::vector<float> BlendWeights(const ClipBlend& blend, Vector2 blendPosition) {
    std::vector<float> weights;
    float totalWeight = 0;
    for (const auto& point : blend.points) {
        float weight = point.clip ? 1 : 0;
        for (const auto& otherPoint : blend.points) {
            Vector2 offsetToOther = otherPoint.at - point.at;
            float lengthSquared = glm::dot(offsetToOther, offsetToOther);
            if (lengthSquared > 0)
                weight = std::min(
                    weight, Clamp01(1 - glm::dot(blendPosition - point.at, offsetToOther) / lengthSquared));
        }
        weights.push_back(weight);
        totalWeight += weight;
    }
    for (float& weight : weights) weight /= std::max(totalWeight, 1e-6f);
    return weights;
}

void ClipPlayer::Apply() {
    if (states_.empty()) return;
    if (rest.empty()) rest = Rig::RestOf(*object);
    if (!rig_) {
        rig_ = std::make_shared<Rig>(*object, rest);
        // The object may have been copied while any of its clips played. So the rig must return the nodes of
        // all clips to their rest pose, not only those of the current clip.
        for (const auto& clip : clips)
            if (clip) rig_->AddNodesOf(*clip);
    }
    std::vector<Rig::PosePart> poseParts;
    for (const auto& state : states_) {
        if (state->clip_) poseParts.push_back({state->clip_.get(), state->time, state->weight_});
        if (!state->blend_) continue;
        std::vector<float> weights = BlendWeights(*state->blend_, state->parameter);
        for (size_t i = 0; i < weights.size(); ++i)
            if (const AnimationClip* clip = state->blend_->points[i].clip.get())
                poseParts.push_back({clip, clip->length > 0 ? std::fmod(state->time, clip->length) : 0,
                                     state->weight_ * weights[i]});
    }
    rig_->Apply(poseParts);
}

} // namespace engine
