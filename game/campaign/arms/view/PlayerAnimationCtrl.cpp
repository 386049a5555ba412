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

std::string Folder(WeaponType type) {
    return "Weapon/AC/" + ToText(type) + "/";
}
std::string FolderOf(const WeaponInfo& weapon) {
    return Folder(weapon.type) + "WeaponAC/" + weapon.name + "/";
}

// Copies clips, states and callbacks from an authored animator. Returns false if there is no such animator.
bool CopyAnimator(StateMachine& animator, const std::string& path) {
    std::shared_ptr<ObjectTree> asset;
    if (Assets::Exists("Assets/HotRes/" + path))
        asset = AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<ObjectTree>(path);
    const Ref<StateMachine> authored = asset ? asset->Original()->Get<StateMachine>() : nullptr;
    if (!authored) {
        Log::Error("there is no animator " + path);
        return false;
    }
    const Ref<ClipPlayer> player = animator.object->GetOrAdd<ClipPlayer>();
    if (const Ref<ClipPlayer> clips = authored->object->Get<ClipPlayer>())
        for (const auto& clip : clips->clips)
            if (clip && !player->Find(clip->name)) player->clips.push_back(clip);
    animator.states = authored->states;
    animator.transitions = authored->transitions;
    if (const Ref<StateCallbacks> callbacks = authored->object->Get<StateCallbacks>())
        animator.object->GetOrAdd<StateCallbacks>()->Register(animator, callbacks->states);
    if (!animator.states.empty()) animator.Play(animator.states[0].name);
    return true;
}

} // namespace

// ---- The hands ----

RoleAnimCtrl::RoleAnimCtrl(Role& role) : AnimCtrlBase(role.viewMode->GetOrAdd<StateMachine>()) {}

void RoleAnimCtrl::InitAnimsData(WeaponType type) {
    ReadStates(Folder(type) + "RoleAC.json");
}

std::shared_ptr<AnimPlay> RoleAnimCtrl::Play(RoleAnimType type, const std::string& subType, bool force) {
    auto play = AnimCtrlBase::Play(type, subType, force);
    if (!play) Log::Error("the hands have no state " + NameOf(type, subType));
    return play;
}

// ---- The weapon ----

WeaponAnimCtrl::WeaponAnimCtrl(Weapon& weapon) : AnimCtrlBase(weapon.object->GetOrAdd<StateMachine>()) {}

void WeaponAnimCtrl::InitAnimsData(WeaponType type) {
    const WeaponInfo* equipped = CultivateSystem::Instance().weaponSystem->currentWeapon;
    if (!equipped || !ReadStates(Folder(type) + "WeaponAC/" + equipped->name + "/WeaponAC.json"))
        ReadStates(Folder(type) + "WeaponAC.json");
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
    CopyAnimator(*RoleCtrl->animator, Folder(info.type) + "RoleAC.prefab");
    // The weapon's template may have brought its own states.
    if (WeaponCtrl->animator->states.empty())
        CopyAnimator(*WeaponCtrl->animator, FolderOf(info) + "WeaponAC.prefab");
}

std::shared_ptr<AnimPlay> PlayerAnimationCtrl::Play(RoleAnimType type, const std::string& subType,
                                                    bool force) {
    auto hands = RoleCtrl->Play(type, subType, force);
    auto weapon = WeaponCtrl->Play(type, subType, force);
    if (!hands) return nullptr;
    hands->BoundPlay = weapon;
    hands->SetForcePlay(force);
    return hands;
}

void PlayerAnimationCtrl::SetEffectByTimeScale(bool followsTheGame) {
    effectByTimescale = followsTheGame;
    RoleCtrl->SetTimeScale(followsTheGame);
    WeaponCtrl->SetTimeScale(followsTheGame);
}

void PlayerAnimationCtrl::EnableAnim(bool on) {
    for (const auto& animator : {RoleCtrl->animator, WeaponCtrl->animator})
        if (const auto clips = animator ? animator->object->Get<ClipPlayer>() : nullptr)
            clips->SetEnabled(on);
}

} // namespace game
