#include "game/hud/aim/SniperGunInputPart.h"

#include <algorithm>
#include <utility>

#include "engine/frame/Time.h"
#include "engine/frame/Timers.h"
#include "engine/input/Input.h"
#include "engine/services/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/UiTweens.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/battle/Kept.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"
#include "game/hud/aim/FreePlace.h"
#include "game/hud/aim/LetTouchesThrough.h"
#include "game/online/reports/ReportOnce.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/Player.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/ui/screen/RootCanvas.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/windows/UICommpont.h"
#include "game/world/animals/PlayPreyAnim.h"

namespace game {

REGISTER_COMPONENT(SniperGunInputPart)

namespace {

constexpr float kZoomSeconds = 0.1f;
constexpr float kNormalFov = 60;
constexpr int kTutorialFov = 40;      // the tutorial's ground has no table row
constexpr float kFullBarFill = 0.25f; // `fill` of a full bar, which shows a quarter of its image
constexpr float kFlashSeconds = 0.15f;
constexpr float kLastBreathSeconds = 2;
// Opacity of `CloseAimBtn` while the finger is on it. If it were opaque, its sign in the same colour would
// vanish.
constexpr float kTouchedButtonAlpha = 0.4f;

// Returns the field of view of the scope in degrees. It depends on the route, the ground and the rifle.
float ScopeFieldOfView(const PlayPreyAnim& route, const HunterWeaponInfo& rifle) {
    const int groundFov =
        IsTutorial() || !Hunt().HuntingGround ? kTutorialFov : Hunt().HuntingGround->groundFOV;
    const auto& upgrade = rifle.HunterWeaponUpgrade;
    float fov = route.AimValue;
    if (upgrade && upgrade->weaponFOV > 0)
        fov = fov * static_cast<float>(groundFov) / static_cast<float>(upgrade->weaponFOV);
    GameDebug::Log(FormatText("路线配置FOV :{0} groundFOV:{1} 武器FOV:{2}  实际FOV:{3}", route.AimValue,
                              groundFov, upgrade ? upgrade->weaponFOV : 0, fov));
    fov = fov > route.AimValueMax ? route.AimValueMax : std::max(fov, route.AimValueMin);
    // Canvas height of a 4:3 screen. On higher canvases the field of view is larger, or a wolf wouldn't fit.
    constexpr float kReferenceHeight = 1620;
    return fov * std::max(RootCanvas::Height / kReferenceHeight, 1.0f);
}

// Returns whether it is the player's turn and they may aim.
bool MayPlayerAim() {
    auto* playerCtrl = Battle().player;
    return Hunt().IsPlayerRound && playerCtrl && playerCtrl->canBeControl;
}

} // namespace

void SniperGunInputPart::OnChildStart() {
    GunInputUIPartBase::OnChildStart();
    scroll->OnPointDown.Add(this, &SniperGunInputPart::OnFingerDown);
    scroll->OnDragAction.Add(this, &SniperGunInputPart::OnFingerMove);
    scroll->OnPointUp.Add(this, &SniperGunInputPart::OnFingerUp);
    scroll->OnPointLost.Add(this, &SniperGunInputPart::OnFingerLost);

    LetTouchesThrough(*object);
    ShowScope(false);
    ShowCloseButton(false);
    ShowFireButton(false);
    FireAnimClose->object->SetActive(true);

    EventCenter::GetEvent(ConstKey::Event_HunterBattleTimeOut)
        ->Register(this, &SniperGunInputPart::HunterBattleTimeOut);
    EventCenter::GetEvent(ConstKey::Event_HunterBattleStartEvent)
        ->Register(this, &SniperGunInputPart::HunterBattleStart);
    EventCenter::GetEvent(ConstKey::Event_HunterRestLockSpeed)
        ->Register(this, &SniperGunInputPart::HunterRestLockSpeed);
    EventCenter::GetEvent(ConstKey::Event_HunterBattleRoundSwitch)
        ->Register(this, &SniperGunInputPart::HunterBattleRoundSwitch);
    EventCenter::GetEvent(ConstKey::Event_Hunt_CanUseSlider)
        ->Register(this, &SniperGunInputPart::CanBeController);
    // This also runs while the component is hidden. While it is shown, its own `OnLateUpdate` runs as well,
    // so the view follows twice as fast.
    GamePlay::Instance()->OnGameLateUpdate.Add(this, &SniperGunInputPart::FollowPrey);

    if (SniperGunHunt* rifle = Rifle()) rifle->Play(&FirstGunAnim::Hunt_IdleFight);
}

// ---- The player's fingers ----

void SniperGunInputPart::OnFingerDown(PointerEvent& event) {
    if (!MayPlayerAim() || isRoundEnd) return;
    // Ignores a second finger that missed the fire button.
    if (aimingFinger_.value_or(event.finger) != event.finger) return;
    aimingFinger_ = event.finger;
    OnDragDown(event.position, false);
}

void SniperGunInputPart::OnFingerMove(PointerEvent& event) {
    if (aimingFinger_ == event.finger) OnDragCb(event.position, false);
}

void SniperGunInputPart::OnFingerUp(PointerEvent& event) {
    if (aimingFinger_ == event.finger) EndAimingTouch(event.position);
}

// The system cancelled the touch, for example because of a phone call or a new window. This doesn't fire.
void SniperGunInputPart::OnFingerLost() {
    if (!aimingFinger_) return;
    isCloseAim = true;
    EndAimingTouch(Vector2(0));
}

void SniperGunInputPart::EndAimingTouch(Vector2 position) {
    aimingFinger_.reset();
    OnBreath.Raise(false);
    if (unintended || isCloseAim) OnRecordDragCancle.Raise(position);
    OnDragUp(position, false);
}

// The fire button, pressed with the other hand, fires at the crosshair. The aiming finger doesn't count any
// more, so lifting it doesn't fire again.
void SniperGunInputPart::OnPointDown() {
    if (!aimingFinger_ || unintended || isCloseAim) return;
    aimingFinger_.reset();
    OnBreath.Raise(false);
    AudioManager::Instance().StopLayer(EAudioLayer::Environment);
    OnRecordDragFire.Raise(Vector2(aimContent->transform->LocalPosition()));
    OnDragFire();
}

// With a mouse there is no second finger, so the space bar fires as well.
void SniperGunInputPart::OnUpdate() {
    ScaleCrosshair();
    if (isFingerOnPicture_ && Hunt().IsPlayerRound && aimContent->ActiveInScene()) Input::hidesPointer = true;
    if (Input::KeyDown("space") && Hud_fireBtn->object->ActiveInScene()) OnPointDown();
}

// ---- Aiming, for the player and the rival ----

void SniperGunInputPart::OnDragDown(Vector2 position, bool isAi) {
    if (isTimeOut) return;
    unintended = true;
    GameDebug::Log("防误触 OnDragDown ");
    SniperGunHunt* rifle = Rifle();
    if (!rifle || rifle->currentBulletCount <= 0) return;
    SetFingerOverCloseButton(false);
    if (!Hunt().CurPlayPreyAnim) return;
    rifle->OpenScope(ScopeFieldOfView(*Hunt().CurPlayPreyAnim, rifle->HunterWeaponInfo), kZoomSeconds);
    if (isAi) {
        PlaceCrosshair(position);
    } else {
        TouchStart = position;
        OnRecordDragDown.Raise(SetAimPos(position));
    }
    lockOn_.Hurry();
}

void SniperGunInputPart::OnDragCb(Vector2 position, bool isAi) {
    if (isAi) return PlaceCrosshair(position);
    OnRecordDrag.Raise(SetAimPos(position));
}

void SniperGunInputPart::OnDragUp(Vector2 position, bool isAi) {
    AudioManager::Instance().StopLayer(EAudioLayer::Environment);
    if (unintended) {
        CloseScopeAutomatically();
        if (auto cameras = PlayerCameraCtrl::Instance())
            cameras->FovForwardHunt(kZoomSeconds, kNormalFov, false);
    } else if (isCloseAim) {
        LeaveScope();
    } else {
        if (isAi)
            PlaceCrosshair(position);
        else
            OnRecordDragFire.Raise(SetAimPos(position));
        OnDragFire();
    }
}

void SniperGunInputPart::LeaveScope() {
    Ref<Role> role = Player::player->role;
    if (!role || !role->ContainBuff(BuffID::GunAim)) return;
    PlayUISound("guanjing");
    role->RemoveBuff(BuffID::GunAim);
}

void SniperGunInputPart::CloseScopeAutomatically() {
    isCloseAim = true;
    if (SniperGunHunt* rifle = Rifle()) {
        rifle->CloseAim();
        rifle->sliderFovValue = 0;
    }
    EventCenter::Dispatch(ConstKey::Event_HuntRobot_CloseAim);
}

// The crosshair starts in the middle of the screen, wherever the finger is, and moves further than the
// finger.
Vector2 SniperGunInputPart::SetAimPos(Vector2 touchPosition) {
    constexpr float kPictureRadius = 800; // radius in canvas units; outside it, the mouse pointer is shown
    isFingerOnPicture_ =
        glm::length(UICommpont::Instance()->m_UICanvas->ScreenToCanvas(touchPosition)) < kPictureRadius;
    const float crosshairSpeed = kCrosshairSpeed;
    const Vector2 screenPosition =
        crosshairSpeed * (touchPosition - TouchStart) + Vector2(Screen::Width(), Screen::Height()) / 2.0f;
    const Vector2 canvasPosition = UICommpont::Instance()->m_UICanvas->ScreenToCanvas(screenPosition);
    const Vector2 localPosition(transform->InverseTransformPoint(Vector3(canvasPosition, 0)));
    PlaceCrosshair(localPosition);
    return localPosition;
}

void SniperGunInputPart::PlaceCrosshair(Vector2 localPosition) {
    for (const Ref<SceneObject>& each : {aimContent, AimLines})
        each->transform->SetLocalPosition(Vector3(localPosition, 0));
    FadeControlsNearCrosshair();
}

// The scores may cover an animal's head, so they turn transparent when the crosshair comes near.
void SniperGunInputPart::FadeControlsNearCrosshair() {
    constexpr float kMinAlpha = 0.25f, kFadeDistance = 200;
    const float crosshairY = aimContent->transform->Position().y;
    for (const Ref<RectTransform>& control : OverPicture) {
        if (!control) continue;
        const float distance =
            aimContent->ActiveInScene() ? OnCanvas(*control).y - crosshairY : kFadeDistance;
        control->object->GetOrAdd<CanvasGroup>()->alpha =
            glm::clamp(kMinAlpha + distance / kFadeDistance, kMinAlpha, 1.0f);
    }
}

void SniperGunInputPart::OnDragFire() {
    const Vector2 canvasPosition(aimContent->transform->Position());
    Hunt().BulletStartPos = UICommpont::Instance()->m_UICanvas->CanvasToScreen(canvasPosition);
    if (SniperGunHunt* rifle = Rifle()) rifle->Fire(Hunt().BulletStartPos);
}

void SniperGunInputPart::SetFingerOverCloseButton(bool isFingerOver) {
    CloseAimBtn->sprite = isFingerOver ? CloseAimEnterTexture : CloseAimTexture;
    CloseAimBtn->color.a = isFingerOver ? kTouchedButtonAlpha : 1;
    isCloseAim = isFingerOver;
}

// ---- Reactions to the hunter's buffs ----

void SniperGunInputPart::OnAddBuff(Ref<Buff> buff) {
    switch (buff->buffID) {
    case BuffID::GunOpenAim:
        FireAnimClose->object->SetActive(false);
        FireAnimClose->Reset();
        InitHuntTimeSlider(true);
        ShowCloseButton(Hunt().IsPlayerRound && Rifle()); // players can't close the rival's scope
        ReportOnce("tutorial_step_2_6");
        break;
    case BuffID::GunCloseAim:
        InitHuntTimeSlider(false);
        ShowCloseButton(false);
        break;
    case BuffID::GunAim:
        GameDebug::Log("OnAddBuff  GunAim");
        ShowScope(true);
        ShowFireButton(Hunt().IsPlayerRound && Rifle());
        unintended = false;
        break;
    case BuffID::GunFire:
        if (Hunt().IsPlayerRound) lastShotTime_ = Time::realTime;
        InitHuntTimeSlider(false);
        ShowCloseButton(false);
        ShowFireButton(false);
        Hud_Shot_Fire->Restart();
        ShootAimEffect->SetActive(true);
        if (auto fadeTween = ShootAimEffect->Get<TweenComponent>()) fadeTween->Restart();
        After(kFlashSeconds, engine::Clock::Real, [flash = ShootAimEffect] {
            if (flash) flash->SetActive(false);
        });
        break;
    case BuffID::GunFireEffect:
        for (const auto& tween : sniperGunFireContent2->object->All<TweenComponent>()) tween->Restart();
        if (FireAnimClose->object->ActiveInScene()) FireAnimClose->Diffuse();
        break;
    default: break;
    }
}

void SniperGunInputPart::OnRemoveBuff(Ref<Buff> buff) {
    if (buff->buffID == BuffID::GunAim) {
        GameDebug::Log("OnRemoveBuff  GunAim");
        ShowScope(false);
        ShowCloseButton(false);
        ShowFireButton(false);
        InitHuntTimeSlider(false);
        if (SniperGunHunt* rifle = Rifle()) {
            rifle->Play(&FirstGunAnim::FP_Close)->OnEnd([this, self = Ref<Component>(this)] {
                if (self) LowerRifle();
            });
            rifle->CloseScope();
        }
    } else if (buff->buffID == BuffID::GunCloseAim) {
        ShowReticleIfScopeClosed();
    }
}

// Scales the crosshair with the height of the canvas, also if the window is resized while a hunter aims.
void SniperGunInputPart::ScaleCrosshair() {
    if (lastCanvasHeight_ == RootCanvas::Height) return;
    lastCanvasHeight_ = RootCanvas::Height;
    for (const Ref<SceneObject>& each : {aimContent, AimLines})
        each->transform->SetLocalScale({lastCanvasHeight_ / 1080, lastCanvasHeight_ / 1080, 1});
}

void SniperGunInputPart::ShowScope(bool isOpen) {
    for (const Ref<SceneObject>& each : {aimContent, AimLines, OpenAimAnim}) each->SetActive(isOpen);
    FadeControlsNearCrosshair();
    SniperGunHunt* rifle = Rifle(); // null for other guns, which have their own zoom and no time limit
    Zoomed->SetActive(isOpen && rifle);
    for (const Ref<Image>& bar : AimTimeSlider) bar->object->Parent()->SetActive(isOpen && rifle);
    // Shows the same number as the rifle's card.
    if (isOpen && rifle && rifle->HunterWeaponInfo.HunterWeaponUpgrade)
        Zoom->text = "X" + std::to_string(rifle->HunterWeaponInfo.HunterWeaponUpgrade->zoom);
}

void SniperGunInputPart::changSlider(float zoomFraction) {
    constexpr int kMinZoom = 2;
    SniperGunHunt* rifle = Rifle();
    if (!rifle || !rifle->HunterWeaponInfo.HunterWeaponUpgrade) return;
    const float magnification =
        zoomFraction * static_cast<float>(rifle->HunterWeaponInfo.HunterWeaponUpgrade->zoom);
    Zoom->text =
        "X" + std::to_string(zoomFraction > 0 ? std::max(static_cast<int>(magnification), kMinZoom) : 0);
}

void SniperGunInputPart::ShowCloseButton(bool isShown) {
    Appear(CloseScope, isShown); // fades, like the rifle's card in the same place
    CloseAimBtn->object->SetActive(isShown);
}

// Puts the fire button on the other half of the screen than the button that closes the scope, where it covers
// no other control.
// A second finger is only recognised while the fire button is shown.
void SniperGunInputPart::ShowFireButton(bool isShown) {
    Input::SetMultiTouch(isShown);
    if (isShown) {
        Rect buttonRect = OnCanvas(*FireButtonPlace);
        if (CloseScope->transform->Position().x < 0) buttonRect.x = -buttonRect.x - buttonRect.width;
        std::vector<Rect> obstacles;
        for (const Ref<RectTransform>& control : AroundFire)
            if (control && control->object->ActiveInScene()) obstacles.push_back(OnCanvas(*control));
        buttonRect = FreePlace(buttonRect, obstacles, OnCanvas(*RectOf(object)));
        Hud_fireBtn->transform->SetPosition(Vector3(buttonRect.Centre(), 0));
        FireHint->text = Words(aimingFinger_ == Input::kMouse ? "hud_fire_key" : "hud_fire_hint");
    }
    Appear(Hud_fireBtn->object, isShown);
}

// Shows the reticle again after `LeaveScope`. All other ways to close the scope add the buff `GunCloseAim`,
// and the reticle is shown when that ends.
void SniperGunInputPart::LowerRifle() {
    if (SniperGunHunt* rifle = Rifle()) rifle->Play(&FirstGunAnim::FP_Idle);
    ShowReticleIfScopeClosed();
}

void SniperGunInputPart::ShowReticleIfScopeClosed() {
    Ref<Role> role = Player::player->role;
    if (!role) return;
    for (BuffID scopeBuff : {BuffID::GunOpenAim, BuffID::GunAim, BuffID::GunCloseAim})
        if (role->ContainBuff(scopeBuff)) return;
    FireAnimClose->object->SetActive(true);
}

// Starts the time to aim when the scope opens (`isOpenAim`), or stops it. It runs in real time, because the
// game is slower while the scope is open.
void SniperGunInputPart::InitHuntTimeSlider(bool isOpenAim) {
    GameDebug::Log("InitHuntTimeSlider  " + ToText(isOpenAim));
    for (Tween& each : std::exchange(animSliders, {})) each.Kill();
    breathWarningTimer_.Cancel();
    if (BreathEnds) BreathEnds->SetActive(false);
    SniperGunHunt* rifle = Rifle();
    if (!isOpenAim || !rifle) return;
    const auto aimSeconds = static_cast<float>(rifle->HunterWeaponInfo.hunterWeaponData->openTime),
               halfAimSeconds = aimSeconds / 2;
    breathWarningTimer_ =
        After(aimSeconds - kLastBreathSeconds, engine::Clock::Real, [this, self = Ref<Component>(this)] {
            if (self) OnLastBreath();
        });
    auto startTween = [this](Tween tween) { animSliders.push_back(tween.Eased(Ease::Linear).RealTime()); };
    for (const Ref<Image>& bar : AimTimeSlider) {
        bar->fill = kFullBarFill;
        bar->color = Green;
        startTween(TweenFill(bar, 0, aimSeconds).OnComplete([this] { OnAimTimeOver(); }));
        startTween(TweenColor(bar, Yellow, halfAimSeconds));
        startTween(TweenColor(bar, Red, halfAimSeconds).Delay(halfAimSeconds + 0.1f));
    }
}

// Reddens the rim of the scope, and plays a faster heartbeat.
void SniperGunInputPart::OnLastBreath() {
    if (BreathEnds) BreathEnds->SetActive(true);
    AudioManager::Instance().StopLayer(EAudioLayer::Environment);
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Environment, "Player_Injured", true,
                                  1.5f);
}

void SniperGunInputPart::OnAimTimeOver() {
    AudioManager::Instance().StopLayer(EAudioLayer::Environment);
    CloseScopeAutomatically();
    if (aimingFinger_) OnBreath.Raise(true);
}

// ---- The view, and the turn ----

void SniperGunInputPart::FollowPrey() {
    if (isTimeOut || isRoundEnd) return lockOn_.Slow();
    if (!lockOn_.Step(IsHitLockAim) || std::exchange(IsPlayFightIdleAnim, true)) return;
    if (SniperGunHunt* rifle = Rifle()) rifle->PlayThenIdle(&FirstGunAnim::Hunt_Idle);
}

// Closes an open scope without a shot. It stays open while a bullet flies, because the match closes it after
// showing the hit.
void SniperGunInputPart::HunterBattleTimeOut() {
    GameDebug::Log("======战斗时间结束======");
    isTimeOut = isCloseAim = true;
    SniperGunHunt* rifle = Rifle();
    if (rifle && rifle->IsBulletFly) return aimingFinger_.reset();
    EndAimingTouch(Vector2(0));
    LeaveScope();
}

void SniperGunInputPart::HunterBattleStart(bool) {
    isTimeOut = isCloseAim = false;
    ShowReticleIfScopeClosed();
}

// If the player pressed while a banner or a hit was shown, they can aim now without lifting the finger first.
void SniperGunInputPart::CanBeController(bool isAllowed) {
    GameDebug::Log("CanBeController  " + ToText(isAllowed));
    if (isAllowed && !aimingFinger_ && scroll)
        EventSystem::Current().PressAgain(*scroll->object, lastShotTime_);
}

void SniperGunInputPart::HunterRestLockSpeed(bool isLockAim, bool isLockTargetNull) {
    if (isLockTargetNull) lockOn_.LockTarget = nullptr;
    lockOn_.Slow();
    lockOn_.IsLockAim = isLockAim;
}

void SniperGunInputPart::HunterBattleRoundSwitch(bool isTurnOver) {
    isRoundEnd = isTurnOver;
    aimingFinger_.reset();
}

} // namespace game
