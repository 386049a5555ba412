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
constexpr Vector3 kHiddenPosition{0, 9999, 0};

Ref<Camera> HunterCamera() {
    const Ref<Role> role = Player::player->role;
    return role ? role->camera->environCamera->camera : nullptr;
}

bool IsInView(const Camera& camera, Vector3 worldPosition) {
    const Vector3 screenPoint = camera.WorldToScreen(worldPosition);
    const Vector2 screenSize = camera.Size();
    return screenPoint.z > 0 && screenPoint.x >= 0 && screenPoint.y >= 0 && screenPoint.x <= screenSize.x &&
           screenPoint.y <= screenSize.y;
}

} // namespace

// ---- One marker ----

void BreakableTipIcon::Show(Ref<Transform> target, Vector3 offset) {
    target_ = target;
    markerOffset_ = offset;
    PlayAnim();
    SetPos();
}

void BreakableTipIcon::OnEnabled() {
    if (target_) PlayAnim();
}

void BreakableTipIcon::PlayAnim() {
    Tweens::Kill(redCube); // it may still be pulsing
    redCube->SetLocalScale({30, 30, 1});
    TweenScale(redCube, 0.5f, 0.7f).Eased(Ease::InQuad).OnComplete([cube = redCube] {
        TweenScale(cube, 0.3f, 1).Loops(-1, true);
    });
}

void BreakableTipIcon::SetPos() {
    const Ref<Camera> camera = HunterCamera();
    if (!target_ || !camera) return;
    const Vector3 targetPosition = target_->TransformPoint(markerOffset_);
    const Vector2 canvasPoint = UIUtility::Convert3DToUI(camera, targetPosition);
    const bool isInView = IsInView(*camera, targetPosition);
    transform->SetLocalPosition(isInView ? Vector3(canvasPoint, 0) : kHiddenPosition);
    // The projection of a point behind the camera is upside down.
    const Vector2 correctedPoint = camera->WorldToScreen(targetPosition).z < 0 ? -canvasPoint : canvasPoint;
    const bool isOutsideScope =
        Player::player->role->ContainBuff(BuffID::GunAim) && glm::length(correctedPoint) >= kScopeRadius;
    arrow->object->SetActive(isOutsideScope);
    if (!isOutsideScope) return;
    const Vector3 arrowDirection = Normalized(Vector3(correctedPoint, 0));
    arrow->transform->SetLocalPosition(arrowDirection * kArrowRadius - transform->LocalPosition());
    arrow->transform->SetLocalRotation(
        AngleAxis(glm::degrees(std::atan2(-arrowDirection.x, arrowDirection.y)), kForward));
}

// ---- All markers ----

BreakableTipIconController::BreakableTipIconController(Ref<SceneObject> markerTemplate,
                                                       Ref<SceneObject> parent)
    : pool(markerTemplate, parent) {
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
    std::erase_if(targets, [&](Target& candidate) {
        if (candidate.transform && candidate.transform != target) return false;
        if (instance) instance->RemoveIcon(candidate);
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
    const Ref<Camera> camera = HunterCamera();
    if (!target_ || !camera) return;
    const Vector3 markerPosition = target_->Position() + 0.3f * kUp;
    const bool isBehind = camera->WorldToScreen(markerPosition).z < 0;
    transform->SetLocalPosition(isBehind ? -kHiddenPosition
                                         : Vector3(UIUtility::Convert3DToUI(camera, markerPosition), 0));
}

} // namespace game
