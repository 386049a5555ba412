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

constexpr float kFar = 1000, kUsualFov = 45;
constexpr Color kGood{0, 1, 0, 1}, kBad{1, 0, 0, 1};

Ref<EnvironCamera> Eye() {
    const Ref<PlayerCameraCtrl> eyes = PlayerCameraCtrl::Instance();
    return eyes ? eyes->environCamera : nullptr;
}

// Returns the living person or animal that the object is a part of, or null.
Ref<AIBase> AliveOwner(const SceneObject& hit) {
    Ref<AIBase> owner;
    if (auto part = hit.Get<HumanParticalBase>()) owner = part->aiBase;
    if (auto part = hit.Get<HuntAnimalPart>()) owner = part->aiBase();
    return owner && !owner->isDead() ? owner : nullptr;
}

} // namespace

// ---- One scale ----

float AimRulerItem::Length() const {
    const Vector2 size = RectOf(object)->Size();
    return rulerDir == RulerDir::V_Down ? size.y : size.x / 2;
}

Vector2 AimRulerItem::Along(float distance) const {
    return rulerDir == RulerDir::V_Down    ? Vector2(0, -distance)
           : rulerDir == RulerDir::H_Right ? Vector2(distance, 0)
                                           : Vector2(-distance, 0);
}

Vector2 AimRulerItem::DistanceToPoint(float value) const {
    return currentRulerDistace > 0 ? Along(Length() * value / currentRulerDistace) : Vector2(0);
}

void AimRulerItem::OnSliderChanged(float wideness) {
    currentRulerDistace = Range1 * wideness;
    rulerScale.clear();
    const auto step =
        std::ranges::find_if(mutlValues, [this](Vector2 each) { return currentRulerDistace >= each.x; });
    for (size_t i = 0; i < mark.size(); ++i) {
        const float value = step == mutlValues.end() ? 0 : static_cast<float>(i + 1) * step->y;
        const float distance = currentRulerDistace > 0 ? Length() * value / currentRulerDistace : 0;
        mark[i]->SetActive(distance > 0 && distance >= showPositionRange.x &&
                           distance <= std::min(showPositionRange.y, Length()));
        if (distance <= 0) continue;
        RectOf(mark[i].Get())->SetAnchoredPosition(Along(distance));
        rulerScale.push_back(static_cast<int>(value));
        if (auto words = mark[i]->FirstBelow<Text>(true)) words->text = ToText(rulerScale.back());
    }
}

bool AimRulerItem::IsMarked(float value, int more) const {
    const int whole = static_cast<int>(value);
    return std::ranges::any_of(rulerScale, [&](int mark) { return whole == mark || whole == mark + more; });
}

// ---- Both scales ----

void AimRuler::Init() {
    activeDistance = activeWind = isGreen = isGuideGravity = isGuideWind = false;
    magnification = 0;
    windValue = 0;
    curDistance = -1;
    const Ref<Role> role = Player::player->role;
    if (role && role->gun) distanceRuler->Range1 = role->gun->WeaponInfo.GetTrueZoom() * 0.5f * 500;
    if (auto eye = Eye()) eye->cameraFov.Watch(this, &AimRuler::OnCameraFovChanged);
    OnPhysicsStep();
}

void AimRuler::OnCameraFovChanged(float degrees) {
    fov_ = degrees;
    distanceRuler->OnSliderChanged(degrees / kUsualFov);
    windRuler->OnSliderChanged(degrees / kUsualFov);
}

Vector2 AimRuler::GetOffset() const {
    Vector2 offset(0);
    if (activeDistance && curDistance > 0) offset += distanceRuler->DistanceToPoint(curDistance);
    if (activeWind) offset += windRuler->DistanceToPoint(static_cast<float>(std::abs(windValue)));
    return offset;
}

void AimRuler::OnPhysicsStep() {
    const bool blows = activeWind && windValue != 0;
    distanceRuler->object->SetActive(activeDistance);
    windRuler->object->SetActive(blows);
    currentDistanceText->object->SetActive(activeDistance);
    currentWindText->object->SetActive(blows);
    right->SetActive(blows && windValue > 0);
    left->SetActive(blows && windValue < 0);
    GravityAndWindAimPoint->object->SetActive(activeDistance || blows);
    const Ref<EnvironCamera> eye = Eye();
    for (const Ref<SceneObject>& sign : {disJinatou, windTipsObj})
        if (sign) sign->SetActive(false);
    if (!eye || (!activeDistance && !activeWind)) return;
    if (activeDistance) {
        const Transform& from = *eye->transform;
        const auto hit = Physics::Ray(from.Position(), from.Forward(), kFar, Util::SceneColliderLayer());
        curDistance = hit ? std::max(100.f, std::trunc(hit->distance * magnification / 50) * 50 + 50) : -1;
        currentDistanceText->text = hit ? ToText(curDistance) : "∞";
    }
    if (blows) {
        windRuler->rulerDir = windValue < 0 ? RulerDir::H_Left : RulerDir::H_Right;
        windRuler->Range1 = maxWind;
        windRuler->OnSliderChanged(fov_ / kUsualFov);
        currentWindText->text = ToText(std::abs(windValue));
    }
    Judge();
}

void AimRuler::Judge() {
    GravityAndWindAimPoint->Rectangle()->SetAnchoredPosition(GetOffset());
    const Vector2 onCanvas(transform->TransformPoint(Vector3(GetOffset(), 0)));
    const Ray sight = Eye()->camera->ScreenRay(UICommpont::Instance()->m_UICanvas->CanvasToScreen(onCanvas));
    const auto hit = Physics::Ray(sight.origin, sight.direction, kFar, Util::EyeJudgeLayer());
    const Ref<AIBase> found = hit ? AliveOwner(*hit->collider->object) : nullptr;
    isGreen = bool(found);
    GravityAndWindAimPoint->color = isGreen ? kGood : kBad;
    currentDistanceText->color = !isGreen ? kBad : isGuideGravity ? kGood : Color{1, 1, 1, 1};
    currentWindText->color = !isGreen ? kBad : isGuideWind ? kGood : Color{1, 1, 1, 1};
    Teach();
    if (found && found->view()) EventCenter::Dispatch(ConstKey::Event_FindRole, found->view()->object);
}

void AimRuler::Teach() {
    const auto wind = static_cast<float>(std::abs(windValue));
    const bool asksForDistance =
        isGuideGravity && activeDistance && curDistance > 0 && !distanceRuler->isInRulerGravity(curDistance);
    const bool asksForWind = isGuideWind && activeWind && wind > 0 && !windRuler->isInRulerWind(wind);
    if (asksForDistance || asksForWind) GravityAndWindAimPoint->object->SetActive(false);
    if (disJinatou) disJinatou->SetActive(asksForDistance);
    if (!windTipsObj) return;
    windTipsObj->SetActive(asksForWind && !isGreen);
    const float side = windValue < 0 ? -1 : 1; // the wind's scale is on the left (-1) or right
    windTipsObj->transform->SetLocalScale({side, 1, 1});
    RectOf(windTipsObj.Get())->SetAnchoredPosition({side * 84, 24});
}

} // namespace game
