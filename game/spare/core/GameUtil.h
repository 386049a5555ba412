// More on scene objects than the hunt asks for. `Util` places them relative to their parent, `GameUtil` in
// the world.
#pragma once

#include <string>

#include "engine/ui/Image.h"
#include "game/core/Util.h"

namespace game {

namespace Util {

// Takes the parent's place and rotation; the scale stays as it looks.
void SetParentZero(Ref<SceneObject> object, Ref<SceneObject> parent);
template <class T>
Ref<T> FindParent(Ref<SceneObject> object) { // above it, not on it
    SceneObject* parent = object->Parent();
    return parent ? parent->NearestAbove<T>() : nullptr;
}
template <class T>
Ref<T> AddOrGetComponent(Ref<SceneObject> object) {
    return object->GetOrAdd<T>();
}
inline void OnActive(Ref<SceneObject> object, bool active) {
    object->SetActive(active);
}
inline std::string GetPathInScene(Ref<SceneObject> object) {
    return object->Path();
}
void SetLayerForChildren(Ref<SceneObject> object, int layer); // only active ones
inline float GetDistance(Vector3 a, Vector3 b) {
    return glm::length(a - b);
}

// Shows the sprite at `path` below "Assets/HotRes/" as soon as it is loaded.
void LoadSprite(Ref<Image> image, const std::string& path);

// ---- What rays hit ----
uint32_t BuildLayer();         // ground and walls: blood, falling bodies
uint32_t SceneColliderLayer(); // the aiming ruler
uint32_t EyeJudgeLayer();      // the aiming ruler's search for a target

} // namespace Util

namespace Tools {

bool RandomValue(float chance); // 1 always, 0 never

} // namespace Tools

namespace GameUtil {

inline void Active(Ref<SceneObject> object, bool active) {
    object->SetActive(active);
}
// Hangs it below the parent, but at the world's origin, unturned, and at its own size.
inline void SetParentZero(Ref<SceneObject> object, Ref<SceneObject> parent) {
    object->SetParent(parent);
    object->transform->SetPosition(Vector3(0));
    object->transform->SetRotation(engine::kIdentity);
    object->transform->SetLocalScale(Vector3(1));
}

} // namespace GameUtil

} // namespace game
