// Finds visible objects by name, and the points where a touch hits them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// Returns all active objects with this name. A path needn't start at the root: "HunterMainUI/Start" also
// finds "Canvas/HunterMainUI/Start".
std::vector<Ref<SceneObject>> VisibleObjects(std::string_view nameOrPath);

// Sets `point` to the place where a touch hits the node, in canvas units. Returns an empty string, or the
// reason why no touch can reach the node.
std::string Reach(std::string_view nameOrPath, Vector2& point);
std::string Reach(const SceneObject& node, Vector2& point);

} // namespace engine
