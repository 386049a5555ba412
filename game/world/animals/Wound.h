// Shows where an animal or a person was hit.
#pragma once

#include <memory>

#include "engine/render/Material.h"
#include "game/core/Common.h"

namespace game {

// Creates an object at the wound, a child of `parent`, and locks the view on it. Unless the player has
// switched blood off, also plays blood there and sticks `decal` to the skin below `body`.
void ShowWound(const SceneObject& body, Ref<SceneObject> parent, const std::shared_ptr<Material>& decal,
               Vector3 point, Vector3 shotDirection);

} // namespace game
