// Shows where an animal or a person was hit.
#pragma once

#include <memory>

#include "engine/render/Material.h"
#include "game/core/Common.h"

namespace game {

// Creates an object at the wound, a child of `carrier`, and locks the view on it. Unless the player has
// switched blood off, also plays blood there and sticks the decal `mark` to the skin below `body`.
void ShowWound(const SceneObject& body, Ref<SceneObject> carrier, const std::shared_ptr<Material>& mark,
               Vector3 point, Vector3 direction);

} // namespace game
