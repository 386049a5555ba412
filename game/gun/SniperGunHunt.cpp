#include "game/gun/SniperGunHunt.h"

#include "engine/assets/Template.h"
#include "engine/base/Log.h"
#include "engine/render/Flock.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/gun/Role.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"

namespace game {

namespace {

constexpr float _TimeScaleShoot = 0.2f; // of the game, when the trigger breaks
constexpr float kBulletSize = 15;       // so that it can be seen in flight
constexpr float kFar = 1000;

void PlayEffect(EAudioLayer layer, const std::string& name, bool loop = false) {
    AudioManager::Instance().Play(EAudioChannel::Effect, layer, name, loop);
}

void SlowTheGame(float speed) {
    if (auto* clock = BattleController::Instance().GetCtrl<BattleTimerCtrl>())
        clock->FreezeEnvironment(speed);
}

} // namespace

SniperGunHunt::SniperGunHunt(Role& holder, game::HunterWeaponInfo& info)
    : GunBase(holder, info.weaponInfo), HunterWeaponInfo(info) {}

SniperGunHunt::~SniperGunHunt() {
    if (HuntBullet) Destroy(HuntBullet->object);
}

void SniperGunHunt::ChangeBullet(const HunterBulletInfo* info, float speed) {
    std::shared_ptr<ObjectTree> model;
    if (info && !info->hunterBullet->prefab.empty()) {
        model = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("Bullet/" + info->hunterBullet->prefab +
                                                                    ".prefab");
        maxCount = info->hunterBullet->bulletNum;
        OnRestart();
    } else {
        engine::Log::Error("BulletInfo Null");
    }
    if (!model) model = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("Hunt/HuntBullet");
    if (!model) return;
    if (HuntBullet) Destroy(HuntBullet->object);
    HuntBullet = Instantiate(model)->Get<game::HuntBullet>();
    HuntBullet->SetBulletInfo(info, speed);
    HuntBullet->object->SetActive(false);
}

// ---- The scope ----

void SniperGunHunt::OnPlayerAddBuff(Ref<Buff> buff) {
    if (!IsActive || buff->buffID != BuffID::GunAim) return;
    ActiveRenderer(false);
    role->ActiveRenderer(false);
    SlowTheGame(1 / HunterWeaponInfo.hunterWeaponData->bulletTime);
}

void SniperGunHunt::OnPlayerRemoveBuff(Ref<Buff> buff) {
    if (!IsActive || buff->buffID != BuffID::GunAim) return;
    ActiveRenderer(true);
    role->ActiveRenderer(true);
    role->RemoveBuff(BuffID::GunHold);
    if (auto* clock = BattleController::Instance().GetCtrl<BattleTimerCtrl>()) clock->UnFreezeEnvironment();
}

void SniperGunHunt::ListenToTheHeart() {
    AudioManager::Instance().StopLayer(EAudioLayer::Environment);
    PlayEffect(EAudioLayer::Environment, "Player_Injured", true);
}

void SniperGunHunt::ChangeAimFOV(float value, float seconds) {
    const bool wasOpen = std::exchange(sliderFovValue, value) > 0, opens = value > 0;
    if (role->ContainBuff(BuffID::GunReload)) return;
    if (opens && !wasOpen) {
        OpenAim();
        ListenToTheHeart();
    } else if (wasOpen && !opens) {
        CloseAim();
    }
    role->camera->FovForwardHunt(seconds, opens ? value : kNormalFov, false);
}

void SniperGunHunt::ChangeAimFOV(float value, bool openCloseAim, bool realTime, bool realFov, float seconds) {
    sliderFovValue = value;
    if (role->ContainBuff(BuffID::GunReload)) return;
    if (openCloseAim && value > 0) {
        OpenAim();
        ListenToTheHeart();
    } else if (openCloseAim) {
        CloseAim();
    }
    role->camera->FovForwardHunt(seconds, realFov && value > 0 ? kNormalFov / value : CameraRealFov(),
                                 realTime);
}

// Windows that hear of the buffs close the scope, too; by then none is left, and that call does nothing.
void SniperGunHunt::CloseAim() {
    if (!role->ContainBuff(BuffID::GunAim) && !role->ContainBuff(BuffID::GunOpenAim)) return;
    if (!role->AddBuff(BuffID::GunCloseAim)) return;
    closed_.Cancel();
    closed_ = engine::After(gunView->firstGunAnim.FP_Close ? gunView->firstGunAnim.FP_Close->length : 0,
                            engine::Clock::Scaled, [holder = role] {
                                if (holder) holder->RemoveBuff(BuffID::GunCloseAim);
                            });
    AudioManager::Instance().StopLayer(EAudioLayer::Environment);
    PlayEffect(EAudioLayer::UI_Effect, "guanjing");
    role->RemoveBuff(BuffID::GunOpenAim);
    role->RemoveBuff(BuffID::GunAim);
    ActiveWeapon(true);
    Play(&FirstGunAnim::FP_Close)->OnEnd([this, life = Ref<SniperGunHunt>(this)] {
        if (life) Play(&FirstGunAnim::FP_Idle);
    });
}

// ---- The shot ----

void SniperGunHunt::AiFire(const BRCalcInfo& calc, const BRShootInfo& shoot) {
    _BRCalcInfo = calc;
    _BRShootInfo = shoot;
}

void SniperGunHunt::Fire(Vector2) {
    if (currentBulletCount <= 0 || !HuntBullet || !role->AddBuff(BuffID::GunFire)) return;
    role->AddBuff(BuffID::HuntGunFire);
    if (CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd)
        currentBulletCount = currentBulletCount - 1;
    EventCenter::Dispatch(ConstKey::Event_Hunt_BuletFire, true);
    SlowTheGame(_TimeScaleShoot);
    FireBullets();
    role->RemoveBuff(BuffID::GunFire);
    if (currentBulletCount > 0) role->AddBuff(BuffID::GunInterval, WeaponInfo.GetShotInterval());
}

// A recorded shot flies along the same line, but only for its time.
void SniperGunHunt::FireBullets() {
    IsBulletFly = true;
    const Camera& eye = *role->camera->environCamera->camera;
    const Vector2 aim = Hunt().BulletStartPos;
    const Vector3 start = eye.ScreenToWorld({aim, 1}), ahead = eye.ScreenToWorld({aim, 5});
    const Vector3 direction = glm::normalize(ahead - start);
    auto seen =
        Physics::Ray(start, direction, kFar,
                     Layers::Mask({"NPC", "Shield", "RagDoll", "Default", "Ground", "Building", "Water"}));
    _RayHitPoint = seen && seen->collider->object->layer == Layers::Index("NPC") ? seen->point : Vector3(0);
    _FirePoint = start + 0.01f * direction;

    HuntBullet::Animals animals;
    HuntBullet->transform->SetPosition(start);
    HuntBullet->transform->LookAt(ahead);
    HuntBullet->transform->SetLocalScale(Vector3(kBulletSize));
    HuntBullet->object->SetActive(true);
    if (_BRShootInfo)
        HuntBullet->FlyTime(
            glm::distance(_BRShootInfo->HitPoint, _BRShootInfo->FirePoint) / HuntBullet->Speed, animals);
    else
        HuntBullet->SetDir(direction, animals);

    role->AddBuff(BuffID::GunFireEffect);
    OnFireEffect();
    role->RemoveBuff(BuffID::GunFireEffect);
    engine::Flock::Startle(start);
}

void SniperGunHunt::OnFireEffect() {
    AudioManager::Instance().StopLayer(EAudioLayer::Environment);
    const auto& shot = WeaponInfo.IsContainSilencer() ? gunView->SilencerFireAudio : gunView->FireAudio;
    if (shot) PlayEffect(EAudioLayer::Gun, shot->name);
    // In the game's time: it is heard when the hunter lowers the rifle.
    if (gunView->DrawboltAudio && currentBulletCount > 0)
        engine::After(1, engine::Clock::Scaled,
                      [bolt = gunView->DrawboltAudio] { PlayEffect(EAudioLayer::Gun, bolt->name); });
}

} // namespace game
