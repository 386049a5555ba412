#include "game/campaign/aim/FireControls.h"

#include <algorithm>

#include "engine/assets/Template.h"
#include "engine/frame/TweenComponent.h"
#include "engine/ui/UiTweens.h"
#include "game/battle/BattleController.h"
#include "game/battle/HuntEvents.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/aim/DragCtrl.h"
#include "game/campaign/arms/FieldGun.h"
#include "game/core/EventCenter.h"
#include "game/core/WinName.h"
#include "game/gun/Role.h"
#include "game/hud/UIHud_Hunt.h"
#include "game/player/Player.h"
#include "game/resources/ResMgr.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"
#include "game/world/WorldEvents.h"
#include "game/world/animals/AIBase.h"

namespace game {

REGISTER_COMPONENT(FireControls)

namespace {

std::shared_ptr<FieldGun> HeldFieldGun() {
    const Ref<Role> role = Player::player->role;
    return role ? std::dynamic_pointer_cast<FieldGun>(role->gun) : nullptr;
}

// Returns how much of the buff's time is over, from 0 to 1; 1 if the hunter doesn't have the buff.
float BuffProgress(const Role& role, BuffID buffId) {
    const auto buff = role.GetBuff(buffId);
    const Timer* timer = buff ? buff->duationTime.get() : nullptr;
    return timer && timer->defaultTime > 0 ? 1 - timer->remainTime / timer->defaultTime : 1;
}

} // namespace

void FireControls::ShowFor(const std::shared_ptr<GunBase>& gun) {
    const bool isFieldGun = std::dynamic_pointer_cast<FieldGun>(gun) != nullptr;
    const Ref<UIHud_Hunt> hud = UIController::Instance().GetView<UIHud_Hunt>(WinName::HudUI);
    if (!hud) return;
    Ref<FireControls> controls = hud->InputContent->FirstBelow<FireControls>(true);
    if (!controls && isFieldGun)
        if (auto controlsTemplate = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/FireControls"))
            controls = Instantiate(controlsTemplate->Original(), hud->InputContent)->Get<FireControls>();
    if (!controls) return;
    controls->object->SetActive(isFieldGun);
    if (isFieldGun) controls->aimRuler->Init();
}

void FireControls::OnCreated() {
    scroll->OnDragAction.Add(this, &FireControls::OnScrollDrag);
    scroll->OnPointUp.Add(this, &FireControls::OnScrollDragUp);
    zoomWheel->OnDragAction.Add(this, &FireControls::OnZoomWheel);
    for (const Ref<UIBtnBase>& fireButton : {fireBtn, Hud_fireBtn}) {
        fireButton->AddPointDown([this] { OnPointDown(); });
        fireButton->AddPointUp([this] { OnPointUp(); });
    }
    reloadBtn->AddListener([this] { OnClickReload(); });
    fovSlider->onChanged.Add(this, &FireControls::OnFovSliderChange);
    using namespace ConstKey;
    EventCenter::GetEvent(Event_AddBuff)->Register(this, &FireControls::OnAddBuff);
    EventCenter::GetEvent(Event_RemoveBuff)->Register(this, &FireControls::OnRemoveBuff);
    EventCenter::GetEvent(Event_Hunt_CanUseSlider)->Register(this, &FireControls::CanBeController);
    EventCenter::GetEvent(Event_UAVFly)->Register(this, &FireControls::OnUAVFly);
    EventCenter::GetEvent(Event_UAVFlyEnd)->Register(this, &FireControls::OnUAVFlyEnd);
    EventCenter::GetEvent(ConstKey::Event_RestSniperGunSlider)
        ->Register(this, &FireControls::Event_RestSniperGunSlider);
    EventCenter::GetEvent(Event_BattleResult)->Register(this, &FireControls::OnBattleResult);
    EventCenter::GetEvent(Event_AiBeHurt)->Register(this, &FireControls::OnAiBeHurt);
}

void FireControls::OnUpdate() {
    const Ref<Role> role = Player::player->role;
    const auto gun = HeldFieldGun();
    if (!gun) return;
    const int bulletCount = gun->currentBulletCount, maxBulletCount = gun->maxCount;
    currentBulletText->text = ToText(bulletCount);
    maxBulletText->text = ToText(maxBulletCount);
    reloadFillImage->fill = BuffProgress(*role, BuffID::GunReload);
    shotIntervalImage->fill = BuffProgress(*role, BuffID::GunInterval);
    const bool canUseGun = isCanUseSlider && !role->isDead();
    fireBtn->interactable = Hud_fireBtn->interactable = canUseGun && !role->ContainBuff(BuffID::GunInterval);
    reloadBtn->interactable = fovSlider->interactable = canUseGun;
    reloadBtn->object->SetActive(bulletCount != maxBulletCount && !role->isDead());
    fovSlider->object->SetActive(!role->isDead());
}

// ---- A drag ----

void FireControls::OnScrollDrag(PointerEvent& event) {
    if (auto* dragCtrl = BattleController::Instance().GetCtrl<DragCtrl>())
        dragCtrl->ScrollDrag(Vector3(event.delta, 0));
}
void FireControls::OnScrollDragUp(PointerEvent& event) {
    if (auto* dragCtrl = BattleController::Instance().GetCtrl<DragCtrl>())
        dragCtrl->ScrollDragUp(event.delta);
}

// ---- The scope ----

void FireControls::OnZoomWheel(PointerEvent& event) {
    constexpr float kPercentPerPixel = 0.2f;
    if (isCanUseSlider) fovSlider->SetValue(fovSlider->Value() + event.delta.y * kPercentPerPixel);
}

void FireControls::OnFovSliderChange(float zoomPercent) {
    const auto gun = HeldFieldGun();
    if (!gun) return;
    const float zoomFraction = zoomPercent / 100;
    const int magnification = static_cast<int>(gun->WeaponInfo.GetUiZoom() * zoomFraction),
              shownMagnification = zoomFraction > 0 ? std::max(magnification, 2) : 0;
    sliderFovValue->text = "X" + ToText(shownMagnification);
    zoomFraction > 0 ? gun->OpenScope(gun->GetFov(1 - zoomFraction)) : gun->CloseScope();
    zoomVibration_.SliderChangeGenerateVibration(zoomFraction);
    EventCenter::Dispatch(ConstKey::Event_MagnificationChange, shownMagnification);
}

// ---- The trigger ----

Vector2 FireControls::GetAimOffset() const {
    const Vector3 aimPoint = aimRuler->transform->TransformPoint(Vector3(aimRuler->GetOffset(), 0));
    return UICommpont::Instance()->m_UICanvas->CanvasToScreen(Vector2(aimPoint));
}

// With a sniper rifle, pressing holds the breath, and releasing fires.
void FireControls::OnPointDown() {
    constexpr float kBreathSeconds = 3;
    const auto gun = HeldFieldGun();
    if (!gun || !fireBtn->interactable) return;
    if (gun->GunType != E_GunType::Sniper) return gun->Fire(GetAimOffset());
    isPressed = true;
    Player::player->role->AddBuff(BuffID::GunHold, kBreathSeconds);
}

void FireControls::OnPointUp() {
    const auto gun = HeldFieldGun();
    if (!gun) return;
    if (gun->GunType != E_GunType::Sniper) return gun->StopFire();
    if (std::exchange(isPressed, false) && fireBtn->interactable) gun->Fire(GetAimOffset());
    Player::player->role->RemoveBuff(BuffID::GunHold);
}

void FireControls::OnBattleResult(bool, int) {
    isPressed = false;
    OnPointUp();
}

void FireControls::OnClickReload() {
    if (const auto gun = HeldFieldGun()) gun->Reload(false);
}

void FireControls::ShowBreathHold(const Ref<Buff>& buff, bool isHolding) {
    if (buff->buffID == BuffID::GunHoldFire)
        TweenScale(aimRuler->transform, isHolding ? 1.2f : 1, 0.2f);
    else if (buff->buffID == BuffID::SniperGunHold)
        TweenAlpha(Ref<Graphic>(holdImage), isHolding ? 1 : 0, 0.3f).Eased(Ease::Linear);
}

// ---- A hit ----

void FireControls::OnAiBeHurt(Ref<IHitObject>, Ref<AIBase> ai, Ref<IAttackObject> attack) {
    const auto* bullet = dynamic_cast<const Bullet*>(attack.Get());
    const Ref<Role> role = Player::player->role;
    if (!bullet || !role || bullet->owner.Get() != role.Get()) return;
    hurtAIObj->SetActive(true);
    for (const Ref<Image>& line : hurtAIObj->AllBelow<Image>())
        line->color = ai->isDead() ? Color{1, 15 / 255.f, 37 / 255.f, 0} : Color{1, 1, 1, 0};
    for (const auto& tween : hurtAIObj->AllBelow<TweenComponent>()) tween->Restart();
    After(0.5f, engine::Clock::Scaled, [hitMark = hurtAIObj] {
        if (hitMark) hitMark->SetActive(false);
    });
}

} // namespace game
