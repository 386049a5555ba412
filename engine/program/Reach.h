// Finds things on the screen as a player names them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// All active objects of that name. A path may begin anywhere: "HunterMainUI/Start" also finds one deeper in
// the window.
std::vector<Ref<SceneObject>> Shown(std::string_view nameOrPath);

// Where a finger has to touch to reach such a node, in canvas units; otherwise says what is in the way.
std::string Reach(std::string_view nameOrPath, Vector2& point);
std::string Reach(const SceneObject& node, Vector2& point);

} // namespace engine
