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
    : PlayTime(state.totalTime), ctrl_(&ctrl), totalTimeAfterBlend_(state.totalTime) {}

AnimPlay& AnimPlay::SetBlendTime(float share) {
    return Each([share](AnimPlay& each) {
        AnimCtrlBase* ctrl = each.Ctrl();
        if (!ctrl || ctrl->animator->State().empty()) return;
        each.totalTimeAfterBlend_ += ctrl->animator->Length() * share;
        each.BlendTime = share;
    });
}

AnimPlay& AnimPlay::SetPlayTime(float seconds) {
    if (seconds <= 0) return *this;
    return Each([seconds](AnimPlay& each) {
        AnimCtrlBase* ctrl = each.Ctrl();
        if (!ctrl) return;
        const double whole = std::round(each.totalTimeAfterBlend_ * 100) / 100;
        each.PlayTime = seconds;
        each.setSpeedKey_ = ctrl->CurrentSetSpeedKey + 1;
        each.SetSpeed(static_cast<float>(whole) / seconds);
    });
}

AnimPlay& AnimPlay::SetSpeed(float speed) {
    if (AnimCtrlBase* ctrl = Ctrl()) ctrl->SetSpeed(setSpeedKey_, speed);
    return *this;
}

AnimPlay& AnimPlay::ResetSpeed() {
    return Each([](AnimPlay& each) { each.SetSpeed(1); });
}

AnimPlay& AnimPlay::SetTimeScale(bool followsTheGame) {
    return Each([followsTheGame](AnimPlay& each) {
        if (AnimCtrlBase* ctrl = each.Ctrl()) ctrl->SetTimeScale(followsTheGame);
    });
}

AnimPlay& AnimPlay::SetForcePlay(bool force) {
    return Each([force](AnimPlay& each) { each.ForcePlay = force; });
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
    Each([](AnimPlay& each) {
        each.Disposed = true;
        each.onStartPlay.Clear();
        each.onEndPlay.Clear();
    });
}

// ---- The states of one type ----

std::shared_ptr<AnimPlay> AnimModel::Play(const AnimStateBase& state) {
    Play1 = std::make_shared<AnimPlay>(ctrl_, state);
    running_ = StartOnRoot(PlayState(state.fullName));
    return Play1;
}

// Plays the state for its `PlayTime`. Then stops the current state of this type, even if it is a newer one.
Routine AnimModel::PlayState(std::string fullName) {
    const Ref<AnimModel> life(this);
    co_await EndOfFrame();
    if (!life || !Play1 || !ctrl_.animator) co_return;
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
    if (life) Stop();
}

void AnimModel::Stop() {
    running_.Stop();
    IsPlaying = false;
    const std::shared_ptr<AnimPlay> over = std::exchange(Play1, nullptr);
    if (!over) return;
    over->ResetSpeed();
    over->onEndPlay.Raise(); // a listener may start the next one
    over->Dispose();
}

// ---- One body ----

std::string AnimCtrlBase::NameOf(RoleAnimType type, const std::string& subType) {
    return "Base." + ToText(type) + (subType.empty() ? "" : "." + subType);
}

std::shared_ptr<AnimPlay> AnimCtrlBase::Play(RoleAnimType type, const std::string& subType, bool force) {
    auto found = machineSets_.find(type);
    if (found == machineSets_.end() || !animator) return nullptr;
    AnimModel& model = *found->second;
    const std::string fullName = NameOf(type, subType);
    if (model.IsPlaying && !force && model.IsPlayingFullName == fullName) return model.Play1;
    if (model.IsPlaying && force) model.Stop();
    const AnimStateBase* state = model.GetStateInfo(fullName);
    if (!state) return nullptr;
    onPlay.Raise(type);
    return model.Play(*state);
}

void AnimCtrlBase::SetSpeed(int key, float speed) {
    if (key != -1 && key < CurrentSetSpeedKey) return;
    if (key != -1) CurrentSetSpeedKey = key;
    if (animator) animator->SetSpeed(speed);
}

bool AnimCtrlBase::ReadStates(const std::string& path) {
    machineSets_.clear();
    if (!Assets::Exists("Assets/HotRes/" + path)) return false;
    auto file = AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<TextAsset>(path);
    if (!file) return false;
    Guarded(("reading " + path).c_str(), nullptr, [&] { Use(ReadAnimStates(file->text)); });
    return true;
}

void AnimCtrlBase::Use(AnimStateSets states) {
    machineSets_.clear();
    for (auto& [type, machine] : states)
        machineSets_[type] = std::make_unique<AnimModel>(*this, std::move(machine));
    IsReady = true;
}

} // namespace game
