#include "game/campaign/aim/BreakableTipIcon.h"

#include <algorithm>

#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/spare/ui/UIUtility.h"

namespace game {

REGISTER_COMPONENT(BreakableTipIcon)
REGISTER_COMPONENT(EagleIcon)

namespace {

constexpr float kScopeRadius = 498, kArrowRadius = 430; // canvas units
constexpr Vector3 kOutOfSight{0, 9999, 0};

Ref<Camera> EyeCamera() {
    const Ref<Role> role = Player::player->role;
    return role ? role->camera->environCamera->camera : nullptr;
}

bool IsInView(const Camera& eye, Vector3 place) {
    const Vector3 onScreen = eye.WorldToScreen(place);
    const Vector2 size = eye.Size();
    return onScreen.z > 0 && onScreen.x >= 0 && onScreen.y >= 0 && onScreen.x <= size.x &&
           onScreen.y <= size.y;
}

} // namespace

// ---- One marker ----

void BreakableTipIcon::Show(Ref<Transform> item, Vector3 offset) {
    item_ = item;
    offset_ = offset;
    PlayAnim();
    SetPos();
}

void BreakableTipIcon::OnEnabled() {
    if (item_) PlayAnim();
}

void BreakableTipIcon::PlayAnim() {
    Tweens::Kill(redCube); // it may still be pulsing
    redCube->SetLocalScale({30, 30, 1});
    TweenScale(redCube, 0.5f, 0.7f).Eased(Ease::InQuad).OnComplete([beats = redCube] {
        TweenScale(beats, 0.3f, 1).Loops(-1, true);
    });
}

void BreakableTipIcon::SetPos() {
    const Ref<Camera> eye = EyeCamera();
    if (!item_ || !eye) return;
    const Vector3 place = item_->TransformPoint(offset_);
    const Vector2 onCanvas = UIUtility::Convert3DToUI(eye, place);
    const bool isInView = IsInView(*eye, place);
    transform->SetLocalPosition(isInView ? Vector3(onCanvas, 0) : kOutOfSight);
    // The projection of a point behind the camera is upside down.
    const Vector2 seen = eye->WorldToScreen(place).z < 0 ? -onCanvas : onCanvas;
    const bool isBeyond =
        Player::player->role->ContainBuff(BuffID::GunAim) && glm::length(seen) >= kScopeRadius;
    arrow->object->SetActive(isBeyond);
    if (!isBeyond) return;
    const Vector3 direction = Normalized(Vector3(seen, 0));
    arrow->transform->SetLocalPosition(direction * kArrowRadius - transform->LocalPosition());
    arrow->transform->SetLocalRotation(
        AngleAxis(glm::degrees(std::atan2(-direction.x, direction.y)), kForward));
}

// ---- All markers ----

BreakableTipIconController::BreakableTipIconController(Ref<SceneObject> marker, Ref<SceneObject> parent)
    : pool(marker, parent) {
    instance = this;
    for (Target& target : targets) AddIcon(target);
}

BreakableTipIconController::~BreakableTipIconController() {
    for (Target& target : targets) RemoveIcon(target);
    pool.Dispose();
    if (instance == this) instance = nullptr;
}

void BreakableTipIconController::AddIcon(Target& target) {
    if (!target.transform || target.icon) return;
    target.icon = pool.Spawn()->Get<BreakableTipIcon>();
    target.icon->Show(target.transform, target.offset);
}

void BreakableTipIconController::RemoveIcon(Target& target) {
    if (!target.icon) return;
    target.icon->Clear();
    pool.Remove(target.icon->object);
    target.icon = nullptr;
}

void BreakableTipIconController::RegistTipIcon(Ref<Transform> target, Vector3 offset) {
    UnRegistTipIcon(nullptr); // removes destroyed objects
    if (!target || std::ranges::find(targets, target, &Target::transform) != targets.end()) return;
    targets.push_back({target, offset, nullptr});
    if (instance) instance->AddIcon(targets.back());
}

void BreakableTipIconController::UnRegistTipIcon(const Ref<Transform>& target) {
    std::erase_if(targets, [&](Target& each) {
        if (each.transform && each.transform != target) return false;
        if (instance) instance->RemoveIcon(each);
        return true;
    });
}

void BreakableTipIconController::UnRegistAll() {
    for (Target& target : targets)
        if (instance) instance->RemoveIcon(target);
    targets.clear();
}

// ---- The marker of the bird ----

void EagleIcon::Show(Ref<Transform> target) {
    target_ = target;
    object->SetActive(true);
}

void EagleIcon::OnLateUpdate() {
    const Ref<Camera> eye = EyeCamera();
    if (!target_ || !eye) return;
    const Vector3 place = target_->Position() + 0.3f * kUp;
    const bool isBehind = eye->WorldToScreen(place).z < 0;
    transform->SetLocalPosition(isBehind ? -kOutOfSight : Vector3(UIUtility::Convert3DToUI(eye, place), 0));
}

} // namespace game
