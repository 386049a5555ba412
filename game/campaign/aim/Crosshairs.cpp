#include "game/campaign/aim/Crosshairs.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Random.h"
#include "engine/frame/Time.h"
#include "engine/frame/TweenComponent.h"
#include "game/battle/BattleController.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/arms/ArrowFlight.h"
#include "game/core/EventCenter.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/world/WorldEvents.h"
#include "game/world/role/PlayerCameraCtrl.h"

namespace game {

REGISTER_COMPONENT(CompositeCrosshair)
REGISTER_COMPONENT(HandCrosshair)
REGISTER_COMPONENT(HiddenCrosshair)

namespace {

constexpr float kCloseSeconds = 0.3f; // while the view widens after a shot

const WeaponData* HeldWeaponData() {
    const Ref<Role> role = Player::player->role;
    return role && role->gun ? role->gun->WeaponInfo.weaponData.get() : nullptr;
}

bool HasBuff(BuffID buffId) {
    const Ref<Role> role = Player::player->role;
    return role && role->ContainBuff(buffId);
}

} // namespace

// ---- All crosshairs ----

void CrosshairBase::OnCreated() {
    if (dieIcon) dieIcon->SetActive(false);
    EventCenter::GetEvent(ConstKey::Event_AddBuff)->Register(this, &CrosshairBase::OnAddBuff);
    EventCenter::GetEvent(ConstKey::Event_RemoveBuff)->Register(this, &CrosshairBase::OnRemoveBuff);
    EventCenter::GetEvent(ConstKey::Event_PopDeclarationOfDeath)
        ->Register(this, &CrosshairBase::ShowDeclarationOfDeath);
}

void CrosshairBase::ShowDeclarationOfDeath() {
    time = 1;
    if (dieIcon) dieIcon->SetActive(true);
}

void CrosshairBase::OnUpdate() {
    if (time <= 0) return;
    time -= Time::dt;
    if (time <= 0 && dieIcon) dieIcon->SetActive(false);
}

// ---- Bows ----

void CompositeCrosshair::OnCreated() {
    CrosshairBase::OnCreated();
    HitEnemy->SetActive(false);
    NewXING->color.a = 0;
    SwitchBattleType();
    Restart();
    EventCenter::GetEvent(ConstKey::Event_PVP_OnRoleDie)->Register(this, &CompositeCrosshair::OnRoleDie);
}

// Against other players, the crosshair is only a dot.
void CompositeCrosshair::SwitchBattleType() {
    const bool isPvp = BattleController::Instance().CurrentBattleType() == BattleType::PVP;
    for (const char* lineName : {"down", "right", "left", "top"})
        if (auto line = Content->object->Child(lineName)) line->SetActive(!isPvp);
    if (auto dot = Content->object->Child("dian")) RectOf(dot.Get())->SetSizeDelta(Vector2(isPvp ? 5 : 10));
}

void CompositeCrosshair::OnRoleDie(Ref<IRole> deadRole, Ref<IRole>, HitMaterial, Ref<IArrow>) {
    const Ref<Role> hunter = Player::player->role;
    if (hunter && deadRole.Get() == hunter.Get()) Restart();
}

void CompositeCrosshair::OnAddBuff(Ref<Buff> buff) {
    switch (buff->buffID) {
    case BuffID::Draw:
    case BuffID::HoldBreath:
        if (HeldWeaponData()) Open(GetDrawFullTime(*HeldWeaponData()));
        break;
    case BuffID::Shot:
    case BuffID::DrawBreak: return Close(kCloseSeconds);
    case BuffID::DrawFull:
        if (!HasBuff(BuffID::PreDrawBreak)) FlashFullDrawMark();
        break;
    case BuffID::PreDrawBreak: return ShowCancelIcon(true, 0.2f);
    case BuffID::WaitShake:
        PulseContentSize();
        ShakeTools->SetRangeSpeed(FullShakeStrong, FullShakeSpeed);
        break;
    case BuffID::Death: return Restart();
    default: break;
    }
}

void CompositeCrosshair::OnRemoveBuff(Ref<Buff> buff) {
    if (buff->buffID == BuffID::PreDrawBreak) ShowCancelIcon(false, 0.2f);
    if (buff->buffID != BuffID::WaitShake) return;
    scaleShakeTweener.Kill();
    ShakeTools->SetRangeSpeed(30, 5);
}

// Narrows the crosshair in step with the zoom.
void CompositeCrosshair::Open(float seconds) {
    const float cancelSeconds = HeldWeaponData() ? std::min(CancelTime(*HeldWeaponData()), seconds) : 0;
    const auto canvasGroup = Content->object->GetOrAdd<CanvasGroup>();
    const Ref<PlayerCameraCtrl> cameras = PlayerCameraCtrl::Instance();
    const Curve zoomCurve = cameras ? cameras->fovForward : Curve{{0, 0}, {1, 1}};
    sequence.Kill();
    sequence = Sequence();
    sequence.Target(object)
        .Append(TweenSize(Content, Vector2(MaxBianPos), cancelSeconds))
        .Join(TweenAlpha(canvasGroup, 0.25f, cancelSeconds))
        .Append(TweenSize(Content, Vector2(MinBianPos), seconds - cancelSeconds).Eased(zoomCurve))
        .Join(TweenAlpha(canvasGroup, 1, seconds - cancelSeconds).Eased(zoomCurve))
        .RealTime();
}

void CompositeCrosshair::Close(float seconds) {
    sequence.Kill();
    ShakeTools->SetRangeSpeed(30, 5);
    ShakeTools->Shake();
    sequence = Sequence();
    sequence.Target(object)
        .Append(TweenSize(Content, Vector2(0), (1 - ShootTime) * seconds))
        .AppendCall([group = Content->object->GetOrAdd<CanvasGroup>()] { group->alpha = 1; })
        .RealTime();
}

void CompositeCrosshair::ShowCancelIcon(bool isShown, float seconds) {
    DrawBreaksequence.Kill();
    Transform &oldIcon = isShown ? *CancelFireContent : *Quxiao_go,
              &newIcon = isShown ? *Quxiao_go : *CancelFireContent;
    const Vector3 hiddenScale(0, 1, 1);
    if (seconds <= 0) {
        oldIcon.SetLocalScale(hiddenScale);
        return newIcon.SetLocalScale(Vector3(1));
    }
    DrawBreaksequence = Sequence();
    DrawBreaksequence.Target(object)
        .Append(TweenScale(&oldIcon, hiddenScale, seconds))
        .Append(TweenScale(&newIcon, 1, seconds))
        .RealTime();
}

void CompositeCrosshair::FlashFullDrawMark() {
    constexpr float kFlashSeconds = 0.05f, kFlashScale = 8;
    NewXING->color.a = 1;
    NewXING->transform->SetLocalScale(Vector3(1));
    TweenScale(NewXING->transform, kFlashScale, kFlashSeconds).OnComplete([mark = NewXING->transform] {
        mark->SetLocalScale(Vector3(1));
    });
    TweenAlpha(Ref<Graphic>(NewXING), 0, kFlashSeconds);
    if (particleSystem) particleSystem->Play();
}

// Goes from one random size to the next, until the tween is killed.
void CompositeCrosshair::PulseContentSize() {
    const float currentSize = Content->Width(), nextSize = Random::Float(MinShakeScale, MaxShakeScale);
    const float seconds =
        std::abs(nextSize - currentSize) / std::max(MaxShakeScale - MinShakeScale, 1e-3f) * 0.3f;
    scaleShakeTweener.Kill();
    scaleShakeTweener = TweenSize(Content, Vector2(nextSize), std::max(seconds, 0.05f));
    scaleShakeTweener.OnComplete([this] { PulseContentSize(); });
}

void CompositeCrosshair::ShowHitEnemy(Color color) {
    constexpr float kGrowSeconds = 0.25f * 0.33f, kFadeSeconds = 0.5f;
    for (const Ref<Image>& line : HitEnemy->AllBelow<Image>(true)) line->color = color;
    const auto canvasGroup = HitEnemy->GetOrAdd<CanvasGroup>();
    Tweens::Kill(HitEnemy);
    HitEnemy->SetActive(true);
    HitEnemy->transform->SetLocalScale(Vector3(1));
    canvasGroup->alpha = 1;
    Sequence animation;
    animation.Target(HitEnemy)
        .Append(TweenScale(HitEnemy->transform, 1.5f, kGrowSeconds))
        .Append(TweenScale(HitEnemy->transform, 1, kGrowSeconds))
        .Append(TweenAlpha(canvasGroup, 0, kFadeSeconds))
        .AppendCall([hitMark = HitEnemy] { hitMark->SetActive(false); })
        .RealTime();
}

// ---- Crossbows ----

void HandCrosshair::OnCreated() {
    CrosshairBase::OnCreated();
    for (const Ref<Transform>& mark : star) {
        const Vector3 position =
            mark->object->ChildCount() ? mark->object->Child(0)->transform->Position() : Vector3(0);
        recordDir.push_back({position.x > 0 ? 1 : -1, position.y > 0 ? 1 : -1, 0});
    }
}

void HandCrosshair::OnFirePointUp() {
    if (HasBuff(BuffID::LastArrow) || HasBuff(BuffID::HandCrossbowsHoldDraw)) return;
    diffuseValue = std::min(diffuseValue + increaseSpeed, dis);
}

void HandCrosshair::OnUpdate() {
    CrosshairBase::OnUpdate();
    if (diffuseValue <= 0) return;
    diffuseValue = std::max(diffuseValue - Time::dt * decreaseSpeed, 0.f);
    PlaceMarks();
}

void HandCrosshair::Restart() {
    diffuseValue = 0;
    PlaceMarks();
}

void HandCrosshair::PlaceMarks() {
    for (size_t i = 0; i < recordDir.size(); ++i) star[i]->SetLocalPosition(diffuseValue * recordDir[i]);
}

// ---- Hidden weapons ----

void HiddenCrosshair::OnAddBuff(Ref<Buff> buff) {
    if (buff->buffID == BuffID::DrawShot || buff->buffID == BuffID::Shot || buff->buffID == BuffID::DrawBreak)
        tweener.Kill();
}

void HiddenCrosshair::OnDrawFull() {
    const float height = ContentRect->SizeDelta().y;
    tweener.Kill();
    ContentRect->SetSizeDelta({aimMinSize * (1 - scaleRange), height});
    tweener =
        TweenSize(ContentRect, {aimMinSize * (1 + scaleRange), height}, scaleTime).Loops(-1, true).RealTime();
}

} // namespace game
