#include "game/campaign/arms/FieldGun.h"

#include <cmath>

#include "engine/frame/Time.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/arms/view/CameraRenderingPhotos.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/gun/Role.h"
#include "game/player/weapons/WeaponPartInfo.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/world/WorldEvents.h"

namespace game {

namespace {

constexpr float kHandsFadeSeconds = 0.1f; // from one clip of the hands to the next
// The trial weapon gets the parts that another weapon has at this level.
constexpr int kTrialWeaponID = 140101, kPartsWeaponID = 130101, kTrialLevel = 6;

} // namespace

FieldGun::FieldGun(Role& holder, game::WeaponInfo& info, E_GunType type)
    : GunBase(holder, info, type), parts_(BattleParts(info)) {
    maxCount = static_cast<int>(TotalProperty(WeaponPropertyType::MaxArrow));
    OnRestart();
    const FirstGunAnim& armClips = gunView->firstGunAnim;
    ClipBlend swayBlend;
    for (const auto& [clip, swayDirection] : {std::pair(armClips.FP_Idle_Up, Vector2(0, -1)),
                                              {armClips.FP_Idle_Down, {0, 1}},
                                              {armClips.FP_Idle_Left, {-1, 0}},
                                              {armClips.FP_Idle_Right, {1, 0}}})
        if (clip) swayBlend.points.push_back({clip, swayDirection});
    swayBlend_ = std::make_shared<ClipBlend>(std::move(swayBlend));
    EventCenter::GetEvent(ConstKey::Event_ChangeCurrentEvent)->Register(this, &FieldGun::OnNewNode);
    if (Ref<GamePlay> gamePlay = GamePlay::Instance())
        gamePlay->OnGameUpdate.Add(this, &FieldGun::OnGameUpdate);
}

FieldGun::~FieldGun() {
    IsActive = false; // so that removing the buffs neither refills the magazine nor opens the scope
    reloadDelayTimer_.Cancel();
    scopeCloseTimer_.Cancel();
    EventCenter::GetEvent(ConstKey::Event_ChangeCurrentEvent)->Unregister(this, &FieldGun::OnNewNode);
    GunPicture::ReleaseRT();
    if (!role) return;
    for (BuffID buffId : {BuffID::GunPreReload, BuffID::GunReload, BuffID::GunHoldFire, BuffID::GunFire,
                          BuffID::GunInterval, BuffID::GunOpenAim, BuffID::GunCloseAim, BuffID::GunAim,
                          BuffID::GunTakePhone, BuffID::UseEagleEyeSkill})
        role->RemoveBuff(buffId);
    if (roleClipPlayer) roleClipPlayer->realTime = false;
    role->ActiveRenderer(true);
}

// ---- Properties ----

// Returns the parts that the gun has in this battle: those that the player has fitted or, for the trial
// weapon while the player doesn't own it, better ones.
FieldGun::Parts FieldGun::BattleParts(game::WeaponInfo& info) {
    Parts parts = info.partInfo;
    if (info.weaponID != kTrialWeaponID || info.owenState != OwnState::NoOwend) return parts;
    for (auto& [slot, part] : parts) {
        if (slot == WeaponPartName::Sight || slot == WeaponPartName::Muffler || part->level >= kTrialLevel)
            continue;
        if (auto row =
                info.system.GetNewWeaponPartData(kPartsWeaponID, static_cast<int>(slot), kTrialLevel, info))
            part = std::make_shared<WeaponPartInfo>(info, row, info.PlayerPartRows());
    }
    return parts;
}

float FieldGun::TotalProperty(WeaponPropertyType property) const {
    float sum = WeaponPropertyExtension::GetWeaponPropertyBaseValue(WeaponInfo, property);
    for (const auto& [slot, part] : parts_)
        sum += WeaponPropertyExtension::GetWeaponPropertyBaseValue(*part, property);
    return sum;
}

// ---- The magazine ----

void FieldGun::Reload(bool needDelay) {
    constexpr float kDelaySeconds = 0.5f;
    if (role->ContainBuff(BuffID::UseEagleEyeSkill)) return;
    if (!needDelay) return Reload();
    if (!role->AddBuff(BuffID::GunPreReload)) return;
    reloadDelayTimer_ = After(kDelaySeconds, engine::Clock::Scaled, [this, self = Ref<FieldGun>(this)] {
        if (!self || !role) return;
        role->RemoveBuff(BuffID::GunPreReload);
        Reload();
    });
}

void FieldGun::Reload() {
    const float reloadSeconds = GetReloadTime();
    if (reloadSeconds <= 0) return OnRestart();
    if (!role->AddBuff(BuffID::GunReload, reloadSeconds)) return;
    const auto& clip = gunView->firstGunAnim.FP_Reload;
    const float playbackSpeed = clip && clip->length > 0 ? clip->length / reloadSeconds : 1;
    PlayThenIdle(&FirstGunAnim::FP_Reload);
    if (clip) roleClipPlayer->Current()->speed = playbackSpeed;
    if (gunView->ReloadAudio)
        AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Gun, gunView->ReloadAudio->name,
                                      false, playbackSpeed);
}

void FieldGun::OnPlayerAddBuff(Ref<Buff> buff) {
    if (!IsActive || &buff->AttachMent != &role->Buffs()) return;
    if (buff->buffID == BuffID::GunReload) {
        forceCloseAim_ = true;
        ChangeAimFOV(sliderFovValue, 0.1f);
    } else if (buff->buffID == BuffID::GunAim) {
        ActiveRenderer(false);
        role->ActiveRenderer(false);
    }
}

void FieldGun::OnPlayerRemoveBuff(Ref<Buff> buff) {
    if (!IsActive || &buff->AttachMent != &role->Buffs()) return;
    if (buff->buffID == BuffID::GunReload) {
        OnRestart();
        forceCloseAim_ = false;
        ChangeAimFOV(sliderFovValue, 0.1f);
    } else if (buff->buffID == BuffID::GunAim) {
        ActiveRenderer(true);
        role->ActiveRenderer(true);
    }
}

// A new node begins. The hunter's buffs are about to be cleared without an event, so whatever depends on them
// ends here.
void FieldGun::OnNewNode(const std::shared_ptr<const NodeInfo>&) {
    StopFire();
    reloadDelayTimer_.Cancel();
    forceCloseAim_ = blockIdleAnim_ = false;
    CloseScope();
}

// ---- The scope ----

float FieldGun::GetFov(float fovFraction) const {
    return glm::mix(90 / WeaponInfo.GetTrueZoom(), kNormalFov, glm::clamp(fovFraction, 0.f, 1.f));
}

float FieldGun::CameraRealFov() const {
    const bool isScopeClosed = forceCloseAim_ || sliderFovValue <= 0;
    return (isScopeClosed ? kNormalFov : glm::clamp(sliderFovValue, GetFov(0), kNormalFov)) -
           holdFovChangeValue;
}

void FieldGun::ChangeAimFOV(float degrees, float seconds) {
    sliderFovValue = degrees;
    if (!forceCloseAim_ && role->ContainBuff(BuffID::GunReload)) return;
    if (!forceCloseAim_ && degrees > 0)
        OpenAim();
    else
        CloseAim();
    role->camera->FovForwardHunt(seconds, CameraRealFov(), false);
}

void FieldGun::ChangeAimFOV(float fovOrZoom, bool openCloseAim, bool realTime, bool realFov, float seconds) {
    if (openCloseAim) {
        sliderFovValue = fovOrZoom;
        if (fovOrZoom > 0 && !forceCloseAim_)
            OpenAim();
        else
            CloseAim();
    }
    const float fov = fovOrZoom <= 0 ? kNormalFov : realFov ? kNormalFov / fovOrZoom : CameraRealFov();
    role->camera->FovForwardHunt(seconds, fov, realTime);
}

void FieldGun::CloseAim() {
    if (!role->ContainBuff(BuffID::GunAim) && !role->ContainBuff(BuffID::GunOpenAim)) return;
    if (!role->AddBuff(BuffID::GunCloseAim)) return;
    const auto& clip = gunView->firstGunAnim.FP_Close;
    scopeCloseTimer_.Cancel();
    scopeCloseTimer_ = After(clip ? clip->length : 0, engine::Clock::Scaled, [holder = role] {
        if (holder) holder->RemoveBuff(BuffID::GunCloseAim);
    });
    PlayUISound("guanjing");
    role->RemoveBuff(BuffID::GunOpenAim);
    role->RemoveBuff(BuffID::GunAim);
    ActiveWeapon(true);
    PlayThenIdle(&FirstGunAnim::FP_Close);
}

// ---- The arms ----

void FieldGun::SetMixStateParameter(Vector2 drag) {
    constexpr float kSwayPerPixel = 0.6f;
    targetSway_ = glm::clamp(drag * kSwayPerPixel, Vector2(-1), Vector2(1));
}

void FieldGun::OnGameUpdate() {
    // The effect of a drag fades equally fast at any frame rate.
    constexpr float kDecayPerSecond = 36, kMinSway = 0.05f;
    if (!role || blockIdleAnim_ || !gunView->object->ActiveSelf()) return;
    for (BuffID busyBuff : {BuffID::GunReload, BuffID::GunOpenAim, BuffID::GunCloseAim, BuffID::GunAim,
                            BuffID::GunHoldFire, BuffID::GunFire, BuffID::PlayerMove})
        if (role->ContainBuff(busyBuff)) return;
    const float followSpeed = glm::length(targetSway_) < kMinSway ? 3 : 1;
    currentSway_ += (targetSway_ - currentSway_) * glm::clamp(Time::dt * followSpeed, 0.f, 1.f);
    targetSway_ *= std::exp(-kDecayPerSecond * Time::dt);
    if (glm::length(currentSway_) >= kMinSway && !swayBlend_->points.empty())
        roleClipPlayer->Play(swayBlend_, kHandsFadeSeconds)->parameter = currentSway_;
}

void FieldGun::PlayPlayerAnim(std::shared_ptr<AnimationClip> clip, std::function<void()> onComplete) {
    blockIdleAnim_ = clip != nullptr;
    GunBase::PlayPlayerAnim(std::move(clip), [this, self = Ref<FieldGun>(this), onComplete] {
        if (self) blockIdleAnim_ = false;
        if (onComplete) onComplete();
    });
}

void FieldGun::PlayFire(float playbackSpeed) {
    if (role->ContainBuff(BuffID::GunAim)) return;
    if (const auto& fireClip = gunView->firstGunAnim.FP_IdleFire)
        roleClipPlayer->Play(fireClip)->speed = playbackSpeed;
}

} // namespace game
