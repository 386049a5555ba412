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

std::shared_ptr<FieldGun> Gun() {
    const Ref<Role> role = Player::player->role;
    return role ? std::dynamic_pointer_cast<FieldGun>(role->gun) : nullptr;
}

// Returns how much of the buff's time is over, from 0 to 1; 1 if the hunter doesn't have the buff.
float Done(const Role& role, BuffID state) {
    const auto buff = role.GetBuff(state);
    const Timer* time = buff ? buff->duationTime.get() : nullptr;
    return time && time->defaultTime > 0 ? 1 - time->remainTime / time->defaultTime : 1;
}

} // namespace

void FireControls::ShowFor(const std::shared_ptr<GunBase>& held) {
    const bool isFieldGun = std::dynamic_pointer_cast<FieldGun>(held) != nullptr;
    const Ref<UIHud_Hunt> hud = UIController::Instance().GetView<UIHud_Hunt>(WinName::HudUI);
    if (!hud) return;
    Ref<FireControls> controls = hud->InputContent->FirstBelow<FireControls>(true);
    if (!controls && isFieldGun)
        if (auto tree = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/FireControls"))
            controls = Instantiate(tree->Original(), hud->InputContent)->Get<FireControls>();
    if (!controls) return;
    controls->object->SetActive(isFieldGun);
    if (isFieldGun) controls->aimRuler->Init();
}

void FireControls::OnCreated() {
    scroll->OnDragAction.Add(this, &FireControls::OnScrollDrag);
    scroll->OnPointUp.Add(this, &FireControls::OnScrollDragUp);
    zoomWheel->OnDragAction.Add(this, &FireControls::OnZoomWheel);
    for (const Ref<UIBtnBase>& trigger : {fireBtn, Hud_fireBtn}) {
        trigger->AddPointDown([this] { OnPointDown(); });
        trigger->AddPointUp([this] { OnPointUp(); });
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
    const auto gun = Gun();
    if (!gun) return;
    const int left = gun->currentBulletCount, all = gun->maxCount;
    currentBulletText->text = ToText(left);
    maxBulletText->text = ToText(all);
    reloadFillImage->fill = Done(*role, BuffID::GunReload);
    shotIntervalImage->fill = Done(*role, BuffID::GunInterval);
    const bool canUse = isCanUseSlider && !role->isDead();
    fireBtn->interactable = Hud_fireBtn->interactable = canUse && !role->ContainBuff(BuffID::GunInterval);
    reloadBtn->interactable = fovSlider->interactable = canUse;
    reloadBtn->object->SetActive(left != all && !role->isDead());
    fovSlider->object->SetActive(!role->isDead());
}

// ---- A drag ----

void FireControls::OnScrollDrag(PointerEvent& finger) {
    if (auto* drags = BattleController::Instance().GetCtrl<DragCtrl>())
        drags->ScrollDrag(Vector3(finger.delta, 0));
}
void FireControls::OnScrollDragUp(PointerEvent& finger) {
    if (auto* drags = BattleController::Instance().GetCtrl<DragCtrl>()) drags->ScrollDragUp(finger.delta);
}

// ---- The scope ----

void FireControls::OnZoomWheel(PointerEvent& finger) {
    constexpr float kEach = 0.2f; // percent for each pixel
    if (isCanUseSlider) fovSlider->SetValue(fovSlider->Value() + finger.delta.y * kEach);
}

void FireControls::OnFovSliderChange(float percent) {
    const auto gun = Gun();
    if (!gun) return;
    const float share = percent / 100;
    const int times = static_cast<int>(gun->WeaponInfo.GetUiZoom() * share),
              shown = share > 0 ? std::max(times, 2) : 0;
    sliderFovValue->text = "X" + ToText(shown);
    share > 0 ? gun->OpenScope(gun->GetFov(1 - share)) : gun->CloseScope();
    tick_.SliderChangeGenerateVibration(share);
    EventCenter::Dispatch(ConstKey::Event_MagnificationChange, shown);
}

// ---- The trigger ----

Vector2 FireControls::GetAimOffset() const {
    const Vector3 aim = aimRuler->transform->TransformPoint(Vector3(aimRuler->GetOffset(), 0));
    return UICommpont::Instance()->m_UICanvas->CanvasToScreen(Vector2(aim));
}

// With a sniper rifle, pressing holds the breath, and releasing fires.
void FireControls::OnPointDown() {
    constexpr float kBreath = 3;
    const auto gun = Gun();
    if (!gun || !fireBtn->interactable) return;
    if (gun->GunType != E_GunType::Sniper) return gun->Fire(GetAimOffset());
    isPressed = true;
    Player::player->role->AddBuff(BuffID::GunHold, kBreath);
}

void FireControls::OnPointUp() {
    const auto gun = Gun();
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
    if (const auto gun = Gun()) gun->Reload(false);
}

void FireControls::ShowHold(const Ref<Buff>& buff, bool isOn) {
    if (buff->buffID == BuffID::GunHoldFire)
        TweenScale(aimRuler->transform, isOn ? 1.2f : 1, 0.2f);
    else if (buff->buffID == BuffID::SniperGunHold)
        TweenAlpha(Ref<Graphic>(holdImage), isOn ? 1 : 0, 0.3f).Eased(Ease::Linear);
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
    After(0.5f, engine::Clock::Scaled, [sign = hurtAIObj] {
        if (sign) sign->SetActive(false);
    });
}

} // namespace game
