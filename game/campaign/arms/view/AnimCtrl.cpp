#include "game/campaign/arms/view/AnimCtrl.h"

#include <cmath>

#include "engine/assets/Assets.h"
#include "engine/base/Guard.h"
#include "game/core/FormatText.h"
#include "game/core/Singleton.h"
#include "game/resources/ResMgr.h"

namespace game {

// ---- One playback ----

AnimPlay::AnimPlay(AnimCtrlBase& ctrl, const AnimStateBase& state)
    : PlayTime(state.totalTime), ctrl_(&ctrl), secondsWithFade_(state.totalTime) {}

AnimPlay& AnimPlay::SetBlendTime(float clipFraction) {
    return ForEachBound([clipFraction](AnimPlay& playback) {
        AnimCtrlBase* ctrl = playback.Ctrl();
        if (!ctrl || ctrl->animator->State().empty()) return;
        playback.secondsWithFade_ += ctrl->animator->Length() * clipFraction;
        playback.BlendTime = clipFraction;
    });
}

AnimPlay& AnimPlay::SetPlayTime(float seconds) {
    if (seconds <= 0) return *this;
    return ForEachBound([seconds](AnimPlay& playback) {
        AnimCtrlBase* ctrl = playback.Ctrl();
        if (!ctrl) return;
        const double roundedTotalTime = std::round(playback.secondsWithFade_ * 100) / 100;
        playback.PlayTime = seconds;
        playback.speedPriority_ = ctrl->CurrentSetSpeedKey + 1;
        playback.SetSpeed(static_cast<float>(roundedTotalTime) / seconds);
    });
}

AnimPlay& AnimPlay::SetSpeed(float speed) {
    if (AnimCtrlBase* ctrl = Ctrl()) ctrl->SetSpeed(speedPriority_, speed);
    return *this;
}

AnimPlay& AnimPlay::ResetSpeed() {
    return ForEachBound([](AnimPlay& each) { each.SetSpeed(1); });
}

AnimPlay& AnimPlay::SetTimeScale(bool isTimeScaled) {
    return ForEachBound([isTimeScaled](AnimPlay& each) {
        if (AnimCtrlBase* ctrl = each.Ctrl()) ctrl->SetTimeScale(isTimeScaled);
    });
}

AnimPlay& AnimPlay::SetForcePlay(bool force) {
    return ForEachBound([force](AnimPlay& each) { each.ForcePlay = force; });
}

AnimPlay& AnimPlay::SetBool(const std::string& parameter, bool value) {
    return SetFloat(parameter, value ? 1 : 0);
}
AnimPlay& AnimPlay::SetInteger(const std::string& parameter, int value) {
    return SetFloat(parameter, static_cast<float>(value));
}
AnimPlay& AnimPlay::SetFloat(const std::string& parameter, float value) {
    if (AnimCtrlBase* ctrl = Ctrl()) ctrl->animator->Set(parameter, value);
    return *this;
}

void AnimPlay::Dispose() {
    ForEachBound([](AnimPlay& playback) {
        playback.Disposed = true;
        playback.onStartPlay.Clear();
        playback.onEndPlay.Clear();
    });
}

// ---- The states of one type ----

std::shared_ptr<AnimPlay> AnimModel::Play(const AnimStateBase& state) {
    Play1 = std::make_shared<AnimPlay>(ctrl_, state);
    playRoutine_ = StartOnRoot(PlayState(state.fullName));
    return Play1;
}

// Plays the state for its `PlayTime`. Then stops the current state of this type, even if it is a newer one.
Routine AnimModel::PlayState(std::string fullName) {
    const Ref<AnimModel> self(this);
    co_await EndOfFrame();
    if (!self || !Play1 || !ctrl_.animator) co_return;
    StateMachine& animator = *ctrl_.animator;
    if (Play1->ForcePlay)
        animator.Play(fullName, Play1->BlendTime);
    else
        animator.Play(fullName, 0, Play1->BlendTime * animator.Length());
    IsPlaying = true;
    IsPlayingFullName = fullName;
    Play1->onStartPlay.Raise();
    if (!Play1) co_return; // a listener has stopped it
    const auto seconds = static_cast<float>(Play1->PlayTime);
    if (animator.RealTime())
        co_await RealSeconds(seconds);
    else
        co_await Seconds(seconds);
    if (self) Stop();
}

void AnimModel::Stop() {
    playRoutine_.Stop();
    IsPlaying = false;
    const std::shared_ptr<AnimPlay> endedPlay = std::exchange(Play1, nullptr);
    if (!endedPlay) return;
    endedPlay->ResetSpeed();
    endedPlay->onEndPlay.Raise(); // a listener may start the next one
    endedPlay->Dispose();
}

// ---- One body ----

std::string AnimCtrlBase::StateName(RoleAnimType type, const std::string& subType) {
    return "Base." + ToText(type) + (subType.empty() ? "" : "." + subType);
}

std::shared_ptr<AnimPlay> AnimCtrlBase::Play(RoleAnimType type, const std::string& subType, bool force) {
    auto found = statesByType_.find(type);
    if (found == statesByType_.end() || !animator) return nullptr;
    AnimModel& model = *found->second;
    const std::string fullName = StateName(type, subType);
    if (model.IsPlaying && !force && model.IsPlayingFullName == fullName) return model.Play1;
    if (model.IsPlaying && force) model.Stop();
    const AnimStateBase* state = model.GetStateInfo(fullName);
    if (!state) return nullptr;
    onPlay.Raise(type);
    return model.Play(*state);
}

void AnimCtrlBase::SetSpeed(int speedKey, float speed) {
    if (speedKey != -1 && speedKey < CurrentSetSpeedKey) return;
    if (speedKey != -1) CurrentSetSpeedKey = speedKey;
    if (animator) animator->SetSpeed(speed);
}

bool AnimCtrlBase::ReadStates(const std::string& path) {
    statesByType_.clear();
    if (!Assets::Exists("Assets/HotRes/" + path)) return false;
    auto file = AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<TextAsset>(path);
    if (!file) return false;
    Guarded(("reading " + path).c_str(), nullptr, [&] { SetStates(ReadAnimStates(file->text)); });
    return true;
}

void AnimCtrlBase::SetStates(AnimStateSets states) {
    statesByType_.clear();
    for (auto& [type, machine] : states)
        statesByType_[type] = std::make_unique<AnimModel>(*this, std::move(machine));
    IsReady = true;
}

} // namespace game
