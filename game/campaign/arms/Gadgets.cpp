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
constexpr float kHandsHiddenFraction = 0.45f;

void FieldGun::PlayClipThen(const std::shared_ptr<AnimationClip>& clip, void (FieldGun::*nextStep)(),
                            float clipFraction) {
    if (!clip) return (this->*nextStep)();
    const auto onClipEnd = [this, self = Ref<FieldGun>(this), nextStep] {
        if (self) (this->*nextStep)();
    };
    roleClipPlayer->Play(clip)->OnEnd(onClipEnd, clipFraction);
}

// ---- The phone ----

void FieldGun::PlayTakePhone() {
    if (role->ContainBuff(BuffID::GunTakePhone)) return;
    CloseScope();
    if (!role->AddBuff(BuffID::GunTakePhone)) return;
    blockIdleAnim_ = true;
    roleClipPlayer->realTime = true; // slow motion doesn't affect the phone
    PlayClipThen(takePhone, &FieldGun::ShowPhone, kHandsHiddenFraction);
}

void FieldGun::ShowPhone() {
    ActiveWeapon(false);
    if (phoneObj) phoneObj->SetActive(true);
}

void FieldGun::PlayPutDownPhone() {
    if (role->ContainBuff(BuffID::GunTakePhone))
        PlayClipThen(putDownPhone, &FieldGun::HidePhone, 1 - kHandsHiddenFraction);
}

void FieldGun::HidePhone() {
    if (phoneObj) phoneObj->SetActive(false);
    ActiveWeapon(true);
    const auto& currentClip = roleClipPlayer->Current();
    if (putDownPhone && currentClip && currentClip->Clip() == putDownPhone)
        currentClip->OnEnd([this, self = Ref<FieldGun>(this)] {
            if (self) OnPhoneAway();
        });
    else
        OnPhoneAway();
}

void FieldGun::OnPhoneAway() {
    roleClipPlayer->realTime = false;
    role->RemoveBuff(BuffID::GunTakePhone);
    TakeUpGunAgain();
}

void FieldGun::TakeUpGunAgain() {
    role->RemoveBuff(BuffID::UseEagleEyeSkill);
    blockIdleAnim_ = false;
    Play(&FirstGunAnim::FP_Idle);
}

// ---- The drone ----

void FieldGun::PlayTakeUAV(std::function<void()> onDroneBack) {
    if (!role->AddBuff(BuffID::UseEagleEyeSkill)) return;
    GameDebug::Log("无人机飞");
    blockIdleAnim_ = true;
    onDroneBack_ = std::move(onDroneBack);
    ActiveRenderer(false);
    if (role->eagle) role->eagle->SetActive(true);
    PlayGunSound("zhenchaji");
    EventCenter::Dispatch(ConstKey::Event_UAVFly);
    PlayClipThen(wurenji, &FieldGun::OnDroneBack);
}

void FieldGun::OnDroneBack() {
    ActiveRenderer(true);
    if (role->eagle) role->eagle->SetActive(false);
    PlayGunSound("taiqiwuqi");
    PlayClipThen(gunView->firstGunAnim.FP_Take, &FieldGun::TakeUpGunAgain);
    if (auto onDroneBack = std::exchange(onDroneBack_, nullptr)) onDroneBack();
    After(1, engine::Clock::Scaled, [] {
        AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::UI_Effect, "suodingmubiao");
        EventCenter::Dispatch(ConstKey::Event_UAVFlyEnd);
    });
}

// ---- Shaking ----

Routine FieldGun::CameraShake(Ref<Transform> camera, std::function<void()> onDone) {
    constexpr float kShakeSeconds = 0.3f, kMaxDegrees = 4, kStepSeconds = 0.01f;
    if (isCameraShaking_) co_return;
    isCameraShaking_ = true;
    const Ref<FieldGun> self(this);
    const Vector3 restAngles = camera->LocalEulerAngles();
    for (float elapsedSeconds = 0, nextStepTime = 0; elapsedSeconds < kShakeSeconds && camera;
         elapsedSeconds += Time::dt) {
        if (elapsedSeconds >= nextStepTime) {
            camera->SetLocalEulerAngles(restAngles + Vector3(RandomInDisc() * kMaxDegrees, 0));
            nextStepTime = elapsedSeconds + kStepSeconds;
        }
        co_await NextFrame();
    }
    if (camera) camera->SetLocalEulerAngles(restAngles);
    if (self) isCameraShaking_ = false;
    if (onDone) onDone();
}

} // namespace game
