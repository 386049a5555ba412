#include "game/campaign/arms/view/PlayerAnimationCtrl.h"

#include <algorithm>

#include "engine/assets/Template.h"
#include "engine/base/Log.h"
#include "game/campaign/arms/view/StateCallbacks.h"
#include "game/campaign/arms/view/Weapon.h"
#include "game/core/FormatText.h"
#include "game/gun/Role.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/resources/ResMgr.h"

namespace game {

namespace {

std::string AnimatorFolder(WeaponType type) {
    return "Weapon/AC/" + ToText(type) + "/";
}
std::string WeaponAnimatorFolder(const WeaponInfo& weapon) {
    return AnimatorFolder(weapon.type) + "WeaponAC/" + weapon.name + "/";
}

// Copies clips, states and callbacks from an authored animator. Returns false if there is no such animator.
bool CopyAnimator(StateMachine& animator, const std::string& path) {
    std::shared_ptr<ObjectTree> animatorTemplate;
    if (Assets::Exists("Assets/HotRes/" + path))
        animatorTemplate = AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<ObjectTree>(path);
    const Ref<StateMachine> authoredAnimator =
        animatorTemplate ? animatorTemplate->Original()->Get<StateMachine>() : nullptr;
    if (!authoredAnimator) {
        Log::Error("there is no animator " + path);
        return false;
    }
    const Ref<ClipPlayer> clipPlayer = animator.object->GetOrAdd<ClipPlayer>();
    if (const Ref<ClipPlayer> authoredClips = authoredAnimator->object->Get<ClipPlayer>())
        for (const auto& clip : authoredClips->clips)
            if (clip && !clipPlayer->Find(clip->name)) clipPlayer->clips.push_back(clip);
    animator.states = authoredAnimator->states;
    animator.transitions = authoredAnimator->transitions;
    if (const Ref<StateCallbacks> callbacks = authoredAnimator->object->Get<StateCallbacks>())
        animator.object->GetOrAdd<StateCallbacks>()->Register(animator, callbacks->states);
    if (!animator.states.empty()) animator.Play(animator.states[0].name);
    return true;
}

} // namespace

// ---- The hands ----

RoleAnimCtrl::RoleAnimCtrl(Role& role) : AnimCtrlBase(role.viewMode->GetOrAdd<StateMachine>()) {}

void RoleAnimCtrl::InitAnimsData(WeaponType type) {
    ReadStates(AnimatorFolder(type) + "RoleAC.json");
}

std::shared_ptr<AnimPlay> RoleAnimCtrl::Play(RoleAnimType type, const std::string& subType, bool force) {
    auto playback = AnimCtrlBase::Play(type, subType, force);
    if (!playback) Log::Error("the hands have no state " + StateName(type, subType));
    return playback;
}

// ---- The weapon ----

WeaponAnimCtrl::WeaponAnimCtrl(Weapon& weapon) : AnimCtrlBase(weapon.object->GetOrAdd<StateMachine>()) {}

void WeaponAnimCtrl::InitAnimsData(WeaponType type) {
    const WeaponInfo* equippedWeapon = CultivateSystem::Instance().weaponSystem->currentWeapon;
    if (!equippedWeapon ||
        !ReadStates(AnimatorFolder(type) + "WeaponAC/" + equippedWeapon->name + "/WeaponAC.json"))
        ReadStates(AnimatorFolder(type) + "WeaponAC.json");
}

// ---- Both ----

PlayerAnimationCtrl::PlayerAnimationCtrl(Weapon& weapon, const WeaponInfo& info, Role& role)
    : RoleCtrl(std::make_unique<RoleAnimCtrl>(role)), WeaponCtrl(std::make_unique<WeaponAnimCtrl>(weapon)) {
    for (AnimCtrlBase* each : std::initializer_list<AnimCtrlBase*>{RoleCtrl.get(), WeaponCtrl.get()})
        each->onPlay.Add([this](RoleAnimType type) { isPlayingType = type; });
    InitAC(info);
    WeaponCtrl->InitAnimsData(info.type);
    RoleCtrl->InitAnimsData(info.type);
}

void PlayerAnimationCtrl::InitAC(const WeaponInfo& info) {
    CopyAnimator(*RoleCtrl->animator, AnimatorFolder(info.type) + "RoleAC.prefab");
    // The weapon's template may have brought its own states.
    if (WeaponCtrl->animator->states.empty())
        CopyAnimator(*WeaponCtrl->animator, WeaponAnimatorFolder(info) + "WeaponAC.prefab");
}

std::shared_ptr<AnimPlay> PlayerAnimationCtrl::Play(RoleAnimType type, const std::string& subType,
                                                    bool force) {
    auto handsPlayback = RoleCtrl->Play(type, subType, force);
    auto weaponPlayback = WeaponCtrl->Play(type, subType, force);
    if (!handsPlayback) return nullptr;
    handsPlayback->BoundPlay = weaponPlayback;
    handsPlayback->SetForcePlay(force);
    return handsPlayback;
}

void PlayerAnimationCtrl::SetEffectByTimeScale(bool isTimeScaled) {
    effectByTimescale = isTimeScaled;
    RoleCtrl->SetTimeScale(isTimeScaled);
    WeaponCtrl->SetTimeScale(isTimeScaled);
}

void PlayerAnimationCtrl::EnableAnim(bool isEnabled) {
    for (const auto& animator : {RoleCtrl->animator, WeaponCtrl->animator})
        if (const auto clipPlayer = animator ? animator->object->Get<ClipPlayer>() : nullptr)
            clipPlayer->SetEnabled(isEnabled);
}

} // namespace game
