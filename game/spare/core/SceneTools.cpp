#include "game/spare/core/SceneTools.h"

#include <cmath>

#include "engine/frame/Time.h"
#include "engine/frame/Tween.h"
#include "engine/render/shaders/Shaders.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/layout/Layout.h"
#include "game/core/Async.h"

namespace game {

// ---- Children and components ----

Ref<Transform> SceneTools::AddEmptyChild(Ref<Transform> parent, const std::string& name) {
    Ref<SceneObject> child = Create(name);
    child->SetParent(parent->object);
    return child->transform;
}

Ref<Transform> SceneTools::FindOrNew(Ref<Transform> parent, const std::string& path) {
    Ref<SceneObject> child = parent->object->Child(path);
    return child ? Ref<Transform>(child->transform) : AddEmptyChild(parent, path);
}

void SceneTools::ClearChild(Ref<Transform> parent) {
    for (SceneObject* child : parent->object->Children()) Destroy(child);
}

void SceneTools::SetLayer(Ref<SceneObject> object, std::string_view layerName, bool includeChild) {
    if (const int layerIndex = Layers::Index(layerName); layerIndex >= 0)
        Util::SetLayer(object, layerIndex, includeChild);
}

Ref<Component> SceneTools::AddOrGetComponent(Ref<SceneObject> object, const ComponentType& type) {
    for (const auto& component : object->Components())
        if (&component->ClassInfo() == &type) return component.get();
    return object->Add(type);
}

void SceneTools::SetForceRebuildLayoutImmediate(Ref<SizeFitter> fitter) {
    for (Ref<SizeFitter> each : fitter->object->AllBelow<SizeFitter>()) RebuildNow(RectOf(each->object));
}

// ---- Pictures ----

std::shared_ptr<Sprite> SceneTools::GetSprite(std::string_view fileBytes, int, int) {
    try {
        return Sprite::Of(Picture::Read(fileBytes));
    } catch (const AssetError&) {
        return nullptr;
    }
}

std::string SceneTools::GetByte(const Sprite& sprite) {
    return sprite.picture ? sprite.picture->Png() : "";
}

// ---- Motion towards a target ----

void SceneTools::DOLookAt(Ref<Transform> transform, Vector3 toward, Vector3 direction, float distance,
                          float duation) {
    const Vector3 forward = Normalized(direction);
    TweenRotation(transform, LookRotation(forward), duation);
    TweenPosition(transform, toward - forward * distance, duation);
}

bool SceneTools::StepTowards(Transform& mover, Vector3 target, float speed, bool isTimeScaled) {
    constexpr float kArrivalDistance = 0.5f; // metres
    const Vector3 toTarget = target - mover.Position();
    const float distance = glm::length(toTarget);
    if (distance <= kArrivalDistance) return true;
    // Never moves past the target: a fast object would circle around it for ever.
    const float stepLength = std::min(distance, speed * (isTimeScaled ? Time::dt : Time::realDt));
    mover.SetPosition(distance - stepLength < kArrivalDistance
                          ? target
                          : mover.Position() + toTarget / distance * stepLength);
    mover.SetRotation(LookRotation(toTarget));
    return false;
}

static Async::Task MoveToTarget(Ref<Transform> mover, Ref<Transform> target, float speed, bool isTimeScaled,
                                std::function<void(bool)> onComplete, Vector3 targetOffset) {
    while (mover && target &&
           !SceneTools::StepTowards(*mover, target->Position() + targetOffset, speed, isTimeScaled))
        co_await Async::WaitForEndOfFrame();
    if (onComplete) onComplete(mover && target);
}

void SceneTools::DoTarget(Ref<Transform> self, Ref<Transform> target, float speed, bool timeScale,
                          std::function<void(bool)> onComplete, Vector3 targetOffset) {
    MoveToTarget(self, target, speed, timeScale, std::move(onComplete), targetOffset);
}

// ---- Tools ----

std::shared_ptr<Material> SceneTools::GenerateMaterial(const std::string& shader) {
    return Shaders::Exists(shader) ? std::make_shared<Material>(shader) : nullptr;
}

std::array<Vector3, 4> SceneTools::GetCorners(const Camera& camera, float distance) {
    const float halfHeight = std::tan(glm::radians(camera.fieldOfView / 2)) * distance;
    const Transform& cameraTransform = *camera.transform;
    const Vector3 center = cameraTransform.Position() + cameraTransform.Forward() * distance,
                  toTop = cameraTransform.Up() * halfHeight,
                  toRight = cameraTransform.Right() * halfHeight * camera.Aspect();
    return {center - toRight + toTop, center + toRight + toTop, center - toRight - toTop,
            center + toRight - toTop};
}

} // namespace game
