// Scene objects seen from the world: where Util places them relative to their parent, these don't.
#pragma once

#include "engine/scene/World.h"
#include "game/core/Common.h"

namespace game {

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
