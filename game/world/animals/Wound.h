#pragma once

#include <memory>

#include "engine/render/Material.h"
#include "game/core/Common.h"

namespace game {

// A hit that is seen: blood on `carrier` and that mark on the skin below `body`, as the player wants it.
void ShowWound(const SceneObject& body, Ref<SceneObject> carrier, const std::shared_ptr<Material>& mark,
               Vector3 point, Vector3 way);

} // namespace game
