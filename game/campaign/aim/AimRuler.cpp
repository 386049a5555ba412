#include "game/campaign/aim/AimRuler.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Physics.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/people/HumanParticalBase.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/Util.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/spare/core/GameUtil.h"
#include "game/ui/windows/UICommpont.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntAnimalPart.h"

namespace game {

REGISTER_COMPONENT(AimRulerItem)
REGISTER_COMPONENT(AimRuler)

namespace {

constexpr float kMaxAimDistance = 1000, kReferenceFov = 45;
constexpr Color kOnTargetColor{0, 1, 0, 1}, kOffTargetColor{1, 0, 0, 1};

Ref<EnvironCamera> HunterEnvironCamera() {
    const Ref<PlayerCameraCtrl> cameras = PlayerCameraCtrl::Instance();
    return cameras ? cameras->environCamera : nullptr;
}

// Returns the living person or animal that the object is a part of, or null.
Ref<AIBase> LivingCreatureOf(const SceneObject& hitObject) {
    Ref<AIBase> creature;
    if (auto part = hitObject.Get<HumanParticalBase>()) creature = part->aiBase;
    if (auto part = hitObject.Get<HuntAnimalPart>()) creature = part->aiBase();
    return creature && !creature->isDead() ? creature : nullptr;
}

} // namespace

// ---- One scale ----

float AimRulerItem::RulerLength() const {
    const Vector2 rulerSize = RectOf(object)->Size();
    return rulerDir == RulerDir::V_Down ? rulerSize.y : rulerSize.x / 2;
}

Vector2 AimRulerItem::PositionAlongRuler(float offset) const {
    return rulerDir == RulerDir::V_Down    ? Vector2(0, -offset)
           : rulerDir == RulerDir::H_Right ? Vector2(offset, 0)
                                           : Vector2(-offset, 0);
}

Vector2 AimRulerItem::DistanceToPoint(float scaleValue) const {
    return currentRulerDistace > 0 ? PositionAlongRuler(RulerLength() * scaleValue / currentRulerDistace)
                                   : Vector2(0);
}

void AimRulerItem::OnSliderChanged(float relativeFov) {
    currentRulerDistace = Range1 * relativeFov;
    rulerScale.clear();
    const auto limitAndInterval =
        std::ranges::find_if(mutlValues, [this](Vector2 each) { return currentRulerDistace >= each.x; });
    for (size_t i = 0; i < mark.size(); ++i) {
        const float markValue =
            limitAndInterval == mutlValues.end() ? 0 : static_cast<float>(i + 1) * limitAndInterval->y;
        const float markOffset =
            currentRulerDistace > 0 ? RulerLength() * markValue / currentRulerDistace : 0;
        mark[i]->SetActive(markOffset > 0 && markOffset >= showPositionRange.x &&
                           markOffset <= std::min(showPositionRange.y, RulerLength()));
        if (markOffset <= 0) continue;
        RectOf(mark[i].Get())->SetAnchoredPosition(PositionAlongRuler(markOffset));
        rulerScale.push_back(static_cast<int>(markValue));
        if (auto label = mark[i]->FirstBelow<Text>(true)) label->text = ToText(rulerScale.back());
    }
}

bool AimRulerItem::HasMarkAt(float scaleValue, int allowedExcess) const {
    const int wholeValue = static_cast<int>(scaleValue);
    return std::ranges::any_of(rulerScale, [&](int markValue) {
        return wholeValue == markValue || wholeValue == markValue + allowedExcess;
    });
}

// ---- Both scales ----

void AimRuler::Init() {
    activeDistance = activeWind = isGreen = isGuideGravity = isGuideWind = false;
    magnification = 0;
    windValue = 0;
    curDistance = -1;
    const Ref<Role> role = Player::player->role;
    if (role && role->gun) distanceRuler->Range1 = role->gun->WeaponInfo.GetTrueZoom() * 0.5f * 500;
    if (auto camera = HunterEnvironCamera()) camera->cameraFov.Watch(this, &AimRuler::OnCameraFovChanged);
    OnPhysicsStep();
}

void AimRuler::OnCameraFovChanged(float degrees) {
    cameraFov_ = degrees;
    distanceRuler->OnSliderChanged(degrees / kReferenceFov);
    windRuler->OnSliderChanged(degrees / kReferenceFov);
}

Vector2 AimRuler::GetOffset() const {
    Vector2 offset(0);
    if (activeDistance && curDistance > 0) offset += distanceRuler->DistanceToPoint(curDistance);
    if (activeWind) offset += windRuler->DistanceToPoint(static_cast<float>(std::abs(windValue)));
    return offset;
}

void AimRuler::OnPhysicsStep() {
    const bool hasWind = activeWind && windValue != 0;
    distanceRuler->object->SetActive(activeDistance);
    windRuler->object->SetActive(hasWind);
    currentDistanceText->object->SetActive(activeDistance);
    currentWindText->object->SetActive(hasWind);
    right->SetActive(hasWind && windValue > 0);
    left->SetActive(hasWind && windValue < 0);
    GravityAndWindAimPoint->object->SetActive(activeDistance || hasWind);
    const Ref<EnvironCamera> camera = HunterEnvironCamera();
    for (const Ref<SceneObject>& hint : {disJinatou, windTipsObj})
        if (hint) hint->SetActive(false);
    if (!camera || (!activeDistance && !activeWind)) return;
    if (activeDistance) {
        const Transform& cameraTransform = *camera->transform;
        const auto hit = Physics::Ray(cameraTransform.Position(), cameraTransform.Forward(), kMaxAimDistance,
                                      Util::SceneColliderLayer());
        curDistance = hit ? std::max(100.f, std::trunc(hit->distance * magnification / 50) * 50 + 50) : -1;
        currentDistanceText->text = hit ? ToText(curDistance) : "∞";
    }
    if (hasWind) {
        windRuler->rulerDir = windValue < 0 ? RulerDir::H_Left : RulerDir::H_Right;
        windRuler->Range1 = maxWind;
        windRuler->OnSliderChanged(cameraFov_ / kReferenceFov);
        currentWindText->text = ToText(std::abs(windValue));
    }
    UpdateAimPoint();
}

void AimRuler::UpdateAimPoint() {
    GravityAndWindAimPoint->Rectangle()->SetAnchoredPosition(GetOffset());
    const Vector2 canvasPoint(transform->TransformPoint(Vector3(GetOffset(), 0)));
    const Ray aimRay = HunterEnvironCamera()->camera->ScreenRay(
        UICommpont::Instance()->m_UICanvas->CanvasToScreen(canvasPoint));
    const auto hit = Physics::Ray(aimRay.origin, aimRay.direction, kMaxAimDistance, Util::EyeJudgeLayer());
    const Ref<AIBase> target = hit ? LivingCreatureOf(*hit->collider->object) : nullptr;
    isGreen = bool(target);
    GravityAndWindAimPoint->color = isGreen ? kOnTargetColor : kOffTargetColor;
    currentDistanceText->color = !isGreen         ? kOffTargetColor
                                 : isGuideGravity ? kOnTargetColor
                                                  : Color{1, 1, 1, 1};
    currentWindText->color = !isGreen ? kOffTargetColor : isGuideWind ? kOnTargetColor : Color{1, 1, 1, 1};
    UpdateHints();
    if (target && target->view()) EventCenter::Dispatch(ConstKey::Event_FindRole, target->view()->object);
}

void AimRuler::UpdateHints() {
    const auto windStrength = static_cast<float>(std::abs(windValue));
    const bool needsDistanceHint =
        isGuideGravity && activeDistance && curDistance > 0 && !distanceRuler->isInRulerGravity(curDistance);
    const bool needsWindHint =
        isGuideWind && activeWind && windStrength > 0 && !windRuler->isInRulerWind(windStrength);
    if (needsDistanceHint || needsWindHint) GravityAndWindAimPoint->object->SetActive(false);
    if (disJinatou) disJinatou->SetActive(needsDistanceHint);
    if (!windTipsObj) return;
    windTipsObj->SetActive(needsWindHint && !isGreen);
    const float sideSign = windValue < 0 ? -1 : 1; // the wind's scale is on the left (-1) or right
    windTipsObj->transform->SetLocalScale({sideSign, 1, 1});
    RectOf(windTipsObj.Get())->SetAnchoredPosition({sideSign * 84, 24});
}

} // namespace game
