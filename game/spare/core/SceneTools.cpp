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

void SceneTools::SetLayer(Ref<SceneObject> object, std::string_view layer, bool includeChild) {
    if (const int number = Layers::Index(layer); number >= 0) Util::SetLayer(object, number, includeChild);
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

std::shared_ptr<Sprite> SceneTools::GetSprite(std::string_view file, int, int) {
    try {
        return Sprite::Of(Picture::Read(file));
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
    const Vector3 ahead = Normalized(direction);
    TweenRotation(transform, LookRotation(ahead), duation);
    TweenPosition(transform, toward - ahead * distance, duation);
}

bool SceneTools::StepTowards(Transform& self, Vector3 aim, float speed, bool timeScale) {
    constexpr float kArrivalDistance = 0.5f; // metres
    const Vector3 toAim = aim - self.Position();
    const float left = glm::length(toAim);
    if (left <= kArrivalDistance) return true;
    // Never moves past the target: a fast object would circle around it for ever.
    const float step = std::min(left, speed * (timeScale ? Time::dt : Time::realDt));
    self.SetPosition(left - step < kArrivalDistance ? aim : self.Position() + toAim / left * step);
    self.SetRotation(LookRotation(toAim));
    return false;
}

static Async::Task Travel(Ref<Transform> self, Ref<Transform> target, float speed, bool timeScale,
                          std::function<void(bool)> complete, Vector3 offset) {
    while (self && target && !SceneTools::StepTowards(*self, target->Position() + offset, speed, timeScale))
        co_await Async::WaitForEndOfFrame();
    if (complete) complete(self && target);
}

void SceneTools::DoTarget(Ref<Transform> self, Ref<Transform> target, float speed, bool timeScale,
                          std::function<void(bool)> complete, Vector3 offset) {
    Travel(self, target, speed, timeScale, std::move(complete), offset);
}

// ---- Tools ----

std::shared_ptr<Material> SceneTools::GenerateMaterial(const std::string& shader) {
    return Shaders::Exists(shader) ? std::make_shared<Material>(shader) : nullptr;
}

std::array<Vector3, 4> SceneTools::GetCorners(const Camera& camera, float distance) {
    const float height = std::tan(glm::radians(camera.fieldOfView / 2)) * distance;
    const Transform& eye = *camera.transform;
    const Vector3 middle = eye.Position() + eye.Forward() * distance, up = eye.Up() * height,
                  right = eye.Right() * height * camera.Aspect();
    return {middle - right + up, middle + right + up, middle - right - up, middle + right - up};
}

} // namespace game
