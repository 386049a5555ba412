// What the hunter can do instead of shooting: use a phone or a drone. Also the shaking of the camera.
#include "engine/frame/Time.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/arms/FieldGun.h"
#include "game/campaign/arms/RandomInDisc.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/gun/Role.h"
#include "game/presentation/sound/AudioManager.h"

namespace game {

// How much of the clip `takePhone` has played when the hunter's hands are out of sight. The phone then
// replaces the gun.
constexpr float kOutOfSight = 0.45f;

void FieldGun::PlayThen(const std::shared_ptr<AnimationClip>& clip, void (FieldGun::*next)(), float share) {
    if (!clip) return (this->*next)();
    const auto call = [this, life = Ref<FieldGun>(this), next] {
        if (life) (this->*next)();
    };
    roleClipPlayer->Play(clip)->OnEnd(call, share);
}

// ---- The phone ----

void FieldGun::PlayTakePhone() {
    if (role->ContainBuff(BuffID::GunTakePhone)) return;
    CloseScope();
    if (!role->AddBuff(BuffID::GunTakePhone)) return;
    blockIdleAnim_ = true;
    roleClipPlayer->realTime = true; // slow motion doesn't affect the phone
    PlayThen(takePhone, &FieldGun::ShowPhone, kOutOfSight);
}

void FieldGun::ShowPhone() {
    ActiveWeapon(false);
    if (phoneObj) phoneObj->SetActive(true);
}

void FieldGun::PlayPutDownPhone() {
    if (role->ContainBuff(BuffID::GunTakePhone))
        PlayThen(putDownPhone, &FieldGun::PutPhoneAway, 1 - kOutOfSight);
}

void FieldGun::PutPhoneAway() {
    if (phoneObj) phoneObj->SetActive(false);
    ActiveWeapon(true);
    const auto& rises = roleClipPlayer->Current();
    if (putDownPhone && rises && rises->Clip() == putDownPhone)
        rises->OnEnd([this, life = Ref<FieldGun>(this)] {
            if (life) OnPhoneAway();
        });
    else
        OnPhoneAway();
}

void FieldGun::OnPhoneAway() {
    roleClipPlayer->realTime = false;
    role->RemoveBuff(BuffID::GunTakePhone);
    TakeGunAgain();
}

void FieldGun::TakeGunAgain() {
    role->RemoveBuff(BuffID::UseEagleEyeSkill);
    blockIdleAnim_ = false;
    Play(&FirstGunAnim::FP_Idle);
}

// ---- The drone ----

void FieldGun::PlayTakeUAV(std::function<void()> seen) {
    if (!role->AddBuff(BuffID::UseEagleEyeSkill)) return;
    GameDebug::Log("无人机飞");
    blockIdleAnim_ = true;
    onDroneBack_ = std::move(seen);
    ActiveRenderer(false);
    if (role->eagle) role->eagle->SetActive(true);
    PlayGunSound("zhenchaji");
    EventCenter::Dispatch(ConstKey::Event_UAVFly);
    PlayThen(wurenji, &FieldGun::OnDroneBack);
}

void FieldGun::OnDroneBack() {
    ActiveRenderer(true);
    if (role->eagle) role->eagle->SetActive(false);
    PlayGunSound("taiqiwuqi");
    PlayThen(gunView->firstGunAnim.FP_Take, &FieldGun::TakeGunAgain);
    if (auto seen = std::exchange(onDroneBack_, nullptr)) seen();
    After(1, engine::Clock::Scaled, [] {
        AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::UI_Effect, "suodingmubiao");
        EventCenter::Dispatch(ConstKey::Event_UAVFlyEnd);
    });
}

// ---- Shaking ----

Routine FieldGun::CameraShake(Ref<Transform> camera, std::function<void()> onDone) {
    constexpr float kDuration = 0.3f, kDegrees = 4, kPause = 0.01f;
    if (shaking_) co_return;
    shaking_ = true;
    const Ref<FieldGun> life(this);
    const Vector3 still = camera->LocalEulerAngles();
    for (float passed = 0, next = 0; passed < kDuration && camera; passed += Time::dt) {
        if (passed >= next) {
            camera->SetLocalEulerAngles(still + Vector3(RandomInDisc() * kDegrees, 0));
            next = passed + kPause;
        }
        co_await NextFrame();
    }
    if (camera) camera->SetLocalEulerAngles(still);
    if (life) shaking_ = false;
    if (onDone) onDone();
}

} // namespace game
