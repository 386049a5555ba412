// More functions for scene objects. Those in `Util` work relative to the parent, those in `GameUtil` in the
// world.
#pragma once

#include <string>

#include "engine/ui/Image.h"
#include "game/core/Util.h"

namespace game {

namespace Util {

// Attaches the object to the parent, at the parent's position and rotation. Its size in the world stays the
// same.
void SetParentZero(Ref<SceneObject> object, Ref<SceneObject> parent);
template <class T>
Ref<T> FindParent(Ref<SceneObject> object) { // searches only above the object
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
void SetLayerForChildren(Ref<SceneObject> object, int layer); // including `object`; skips inactive objects
inline float GetDistance(Vector3 a, Vector3 b) {
    return glm::length(a - b);
}

// Shows the sprite at `path` below "Assets/HotRes/" as soon as it is loaded.
void LoadSprite(Ref<Image> image, const std::string& path);

// ---- Layer masks for ray casts ----
uint32_t BuildLayer();         // ground and buildings, for blood and falling bodies
uint32_t SceneColliderLayer(); // for the distance that `AimRuler` measures
uint32_t EyeJudgeLayer();      // for the target that `AimRuler` looks for

} // namespace Util

namespace Tools {

bool RandomValue(float chance); // 0 = never, 1 = always

} // namespace Tools

namespace GameUtil {

inline void Active(Ref<SceneObject> object, bool active) {
    object->SetActive(active);
}
// Attaches the object to the parent, but at the world's origin, without rotation, and with a local scale of
// 1.
inline void SetParentZero(Ref<SceneObject> object, Ref<SceneObject> parent) {
    object->SetParent(parent);
    object->transform->SetPosition(Vector3(0));
    object->transform->SetRotation(kIdentity);
    object->transform->SetLocalScale(Vector3(1));
}

} // namespace GameUtil

} // namespace game
