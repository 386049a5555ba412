#include "game/gun/SniperGunHunt.h"

#include "engine/assets/Template.h"
#include "engine/audio/Sounds.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/render/land/Flock.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/gun/Role.h"
#include "game/online/phone/SDKManager.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/presentation/ground/GroundSounds.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"

namespace game {

namespace {

constexpr float _TimeScaleShoot = 0.2f; // game speed at the moment of the shot
constexpr float kBulletSize = 15;       // scale that keeps the bullet visible in flight
constexpr float kSightRayLength = 1000;

Ref<AudioPlayer> PlaySoundEffect(EAudioLayer layer, const std::string& name, bool isLooping = false) {
    return AudioManager::Instance().Play(EAudioChannel::Effect, layer, name, isLooping);
}

void SlowTheGame(float speed) {
    if (auto* clock = Battle().clock) clock->FreezeEnvironment(speed);
}

void RestoreFullSpeed() {
    if (auto* clock = Battle().clock) clock->UnFreezeEnvironment();
}

// The heartbeat is the only sound on this layer; closing the scope stops the layer.
void PlayHeartbeat() {
    AudioManager::Instance().StopLayer(EAudioLayer::Environment);
    PlaySoundEffect(EAudioLayer::Environment, "Player_Injured", true);
}

HuntBullet::Animals LivingAnimals() {
    HuntBullet::Animals livingAnimals;
    if (auto* roster = Battle().animals)
        for (const Ref<AIBase>& each : roster->CurrentNodeAIs)
            if (each && !each->isDead() && each->aiView) livingAnimals.push_back(each->aiView);
    return livingAnimals;
}

} // namespace

[[maybe_unused]] static const bool isSniperGunHuntRegistered = Guns::Add<SniperGunHunt>("SniperHunt");

static HunterWeaponInfo& RifleOf(const WeaponInfo& info) {
    if (HunterWeaponInfo* rifle = Rifles().GetWeapon(info.weaponID)) return *rifle;
    throw std::runtime_error("the hunt has no rifle " + std::to_string(info.weaponID));
}

SniperGunHunt::SniperGunHunt(Role& holder, game::WeaponInfo& info)
    : GunBase(holder, info, E_GunType::SniperHunt), HunterWeaponInfo(RifleOf(info)) {}

SniperGunHunt::~SniperGunHunt() {
    if (HuntBullet) Destroy(HuntBullet->object);
}

void SniperGunHunt::ChangeBullet(const HunterBulletInfo* bulletInfo, float speed) {
    std::shared_ptr<ObjectTree> model;
    if (bulletInfo && !bulletInfo->hunterBullet->prefab.empty()) {
        model = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>(
            "Bullet/" + bulletInfo->hunterBullet->prefab + ".prefab");
        maxCount = bulletInfo->hunterBullet->bulletNum;
        OnRestart();
    } else {
        Log::Error("BulletInfo Null");
    }
    if (!model) model = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("Hunt/HuntBullet");
    if (!model) return;
    if (HuntBullet) Destroy(HuntBullet->object);
    HuntBullet = Instantiate(model)->Get<game::HuntBullet>();
    HuntBullet->SetBulletInfo(bulletInfo, speed);
    HuntBullet->OnHit = [this, self = Ref<SniperGunHunt>(this)](game::HuntBullet&,
                                                                const std::optional<RayHit>& hit) {
        if (self) OnHit(hit); // the bullet outlives the rifle until the end of the frame
    };
    HuntBullet->object->SetActive(false);
}

// ---- The scope ----

// Raising the rifle takes longer than zooming, so the camera only shows the zoom once the scope is up.
void SniperGunHunt::OnPlayerAddBuff(Ref<Buff> buff) {
    const bool isScopeUp = buff->buffID == BuffID::GunAim;
    if (!IsActive || (!isScopeUp && buff->buffID != BuffID::GunOpenAim)) return;
    role->camera->environCamera->HideZoom(!isScopeUp);
    if (!isScopeUp) return;
    ActiveRenderer(false);
    role->ActiveRenderer(false);
    SlowTheGame(1 / HunterWeaponInfo.hunterWeaponData->bulletTime);
}

void SniperGunHunt::OnPlayerRemoveBuff(Ref<Buff> buff) {
    if (!IsActive || buff->buffID != BuffID::GunAim) return;
    ActiveRenderer(true);
    role->ActiveRenderer(true);
    role->RemoveBuff(BuffID::GunHold);
    RestoreFullSpeed();
}

// Returns the aspect ratio, at most 1. Portrait windows zoom out by it, so that a whole animal fits.
static float PortraitAspect(const PlayerCameraCtrl& cameras) {
    return std::min(cameras.environCamera->camera->Aspect(), 1.0f);
}

void SniperGunHunt::ChangeAimFOV(float degrees, float seconds) {
    const bool wasScopeOpen = std::exchange(sliderFovValue, degrees) > 0, isScopeOpen = degrees > 0;
    if (role->ContainBuff(BuffID::GunReload)) return;
    if (isScopeOpen && !wasScopeOpen) {
        OpenAim();
        PlayHeartbeat();
    } else if (wasScopeOpen && !isScopeOpen) {
        CloseAim();
    }
    // In a portrait window, the canvas is higher by 1 / aspect², but the scope on it keeps its size. The
    // field of view grows by the same factor, so that the scope shows the same part of the land.
    const float aspect = PortraitAspect(*role->camera);
    role->camera->FovForwardHunt(seconds, isScopeOpen ? degrees / (aspect * aspect) : kNormalFov, false);
}

void SniperGunHunt::ChangeAimFOV(float fovOrZoom, bool openCloseAim, bool realTime, bool realFov,
                                 float seconds) {
    sliderFovValue = fovOrZoom;
    if (role->ContainBuff(BuffID::GunReload)) return;
    if (openCloseAim && fovOrZoom > 0) {
        OpenAim();
        PlayHeartbeat();
    } else if (openCloseAim) {
        CloseAim();
    }
    const bool isMagnified = realFov && fovOrZoom > 0;
    role->camera->FovForwardHunt(
        seconds, isMagnified ? kNormalFov / fovOrZoom / PortraitAspect(*role->camera) : CameraRealFov(),
        realTime);
}

// When `GunAim` is removed, the HUD calls `CloseScope`, which calls this function again. The second call
// returns at once, because `GunAim` and `GunOpenAim` are gone.
void SniperGunHunt::CloseAim() {
    if (!role->ContainBuff(BuffID::GunAim) && !role->ContainBuff(BuffID::GunOpenAim)) return;
    if (!role->AddBuff(BuffID::GunCloseAim)) return;
    scopeClosedTimer_.Cancel();
    scopeClosedTimer_ = After(gunView->firstGunAnim.FP_Close ? gunView->firstGunAnim.FP_Close->length : 0,
                              engine::Clock::Scaled, [holder = role] {
                                  if (holder) holder->RemoveBuff(BuffID::GunCloseAim);
                              });
    AudioManager::Instance().StopLayer(EAudioLayer::Environment);
    PlaySoundEffect(EAudioLayer::UI_Effect, "guanjing");
    role->RemoveBuff(BuffID::GunOpenAim);
    role->RemoveBuff(BuffID::GunAim);
    ActiveWeapon(true);
    PlayThenIdle(&FirstGunAnim::FP_Close);
}

void SniperGunHunt::ResetView() {
    gunView->transform->SetLocalEulerAngles(kHoldAngles);
}

// ---- The shot ----

void SniperGunHunt::AiFire(const BRCalcInfo& recordedResult, const BRShootInfo& recordedShot) {
    shot_.Recorded = recordedShot;
    shot_.RecordedResult = recordedResult;
}

void SniperGunHunt::Fire(Vector2) {
    if (currentBulletCount <= 0 || !HuntBullet || !role->AddBuff(BuffID::GunFire)) return;
    role->AddBuff(BuffID::HuntGunFire);
    if (!IsTutorial()) currentBulletCount = currentBulletCount - 1;
    EventCenter::Dispatch(ConstKey::Event_Hunt_BuletFire, true);
    SlowTheGame(_TimeScaleShoot);
    FireBullets();
    role->RemoveBuff(BuffID::GunFire);
    if (currentBulletCount > 0) role->AddBuff(BuffID::GunInterval, WeaponInfo.GetShotInterval());
}

void SniperGunHunt::FireBullets() {
    IsBulletFly = true;
    const Camera& camera = *role->camera->environCamera->camera;
    const Vector3 startPoint = camera.ScreenToWorld({Hunt().BulletStartPos, 1});
    const Vector3 direction = Normalized(camera.ScreenToWorld({Hunt().BulletStartPos, 5}) - startPoint);
    const auto sightHit = Physics::Ray(startPoint, direction, kSightRayLength, Util::HitLayer());
    shot_.RayHitPoint =
        sightHit && sightHit->collider->object->layer == Layers::Index("NPC") ? sightHit->point : Vector3(0);
    shot_.FirePoint = startPoint + 0.01f * direction;
    shot_.FireTime = Time::realTime;

    // The bullet takes one real second, whatever the distance. Music, wind and water are almost silent then.
    Sounds::Current().Hush(1);
    const HuntBullet::Animals animals = LivingAnimals();
    if (!animals.empty()) {
        const float distance = glm::distance(shot_.FirePoint, animals.back()->transform->Position());
        GameDebug::Log(FormatText("Hunt Gun Shoot time=1 dis={0} scale={1} BulletSpeed={2}", distance,
                                  distance / HuntBullet->Speed, HuntBullet->Speed));
        if (distance > 0) SlowTheGame(distance / HuntBullet->Speed);
        // Seconds after which the game returns to full speed if the bullet has missed every animal.
        constexpr float kMissSeconds = 1.5f;
        fullSpeedTimer_.Cancel();
        fullSpeedTimer_ = After(kMissSeconds, engine::Clock::Real, RestoreFullSpeed);
        shot_.TransAnimalFire = animals.front()->transform->Position();
    }
    HuntBullet->transform->SetPosition(startPoint);
    HuntBullet->transform->SetForward(direction);
    HuntBullet->transform->SetLocalScale(Vector3(kBulletSize));
    HuntBullet->object->SetActive(true);
    if (const auto& recordedShot = shot_.Recorded)
        HuntBullet->FlyTime(
            glm::distance(recordedShot->HitPoint, recordedShot->FirePoint) / HuntBullet->Speed, animals);
    else
        HuntBullet->SetDir(direction, animals);

    role->AddBuff(BuffID::GunFireEffect);
    OnFireEffect();
    role->RemoveBuff(BuffID::GunFireEffect);
    Flock::Startle(startPoint);
}

void SniperGunHunt::OnHit(const std::optional<RayHit>& hit) {
    fullSpeedTimer_.Cancel();
    const HunterWeaponUpgrade& upgrade = *HunterWeaponInfo.HunterWeaponUpgrade;
    shot_.Power = {.Damage = static_cast<float>(upgrade.damage), .ScoreAdd = upgrade.scoreAdd};
    if (const HunterBulletInfo* bulletInfo = HuntBullet->BulletInfo) {
        shot_.Power.DamageBonus = bulletInfo->hunterBullet->DamageBonus;
        shot_.Power.KillBonus = bulletInfo->hunterBullet->killBonus;
        shot_.Power.Penetration = bulletInfo->hunterBullet->Penetration;
    }
    shot_.Shooter = role;
    shot_.Bullet = HuntBullet->object;
    shot_.Hit = hit;
    shot_.OnResolved = [this, self = Ref<SniperGunHunt>(this)] {
        if (!self) return;
        IsBulletFly = false;
        if (role) role->RemoveBuff(BuffID::HuntGunFire);
    };
    hitResolution_.OnHit(shot_);
}

void SniperGunHunt::OnFireEffect() {
    constexpr int kTapVibrationID = 0;
    if (Hunt().IsPlayerRound) SDKManager::Instance().MyCommonSDK.CretePredefinedC(kTapVibrationID);
    AudioManager::Instance().StopLayer(EAudioLayer::Environment);
    const auto& shotSound = WeaponInfo.IsContainSilencer() ? gunView->SilencerFireAudio : gunView->FireAudio;
    if (shotSound) PlaySoundEffect(EAudioLayer::Gun, shotSound->name);
    const Ref<GroundSounds> groundSounds = GroundSounds::Instance();
    if (auto echoPlayer = groundSounds && groundSounds->echo
                              ? PlaySoundEffect(EAudioLayer::Gun, groundSounds->echo->name)
                              : nullptr) {
        echoPlayer->mule = gunView->EchoVolume;
        echoPlayer->ApplyVolume();
    }
    // Works the bolt after a second of game time, when the hunter has lowered the rifle.
    if (gunView->DrawboltAudio && currentBulletCount > 0)
        After(1, engine::Clock::Scaled, [this, self = Ref<SniperGunHunt>(this)] {
            if (self) PlayBoltAnimation();
        });
}

void SniperGunHunt::PlayBoltAnimation() {
    PlaySoundEffect(EAudioLayer::Gun, gunView->DrawboltAudio->name);
    if (!IsActive || role->ContainBuff(BuffID::GunOpenAim) || role->ContainBuff(BuffID::GunAim)) return;
    Play(&FirstGunAnim::FP_Reload)->OnEnd([this, self = Ref<SniperGunHunt>(this)] {
        if (self) Play(&FirstGunAnim::FP_Idle);
    });
}

} // namespace game
