// Brings an animal of a level into the scene, onto one of its routes:
//
//     if (auto animal = SendOnRoute(item, "1280001")) roster.AddAI(node.nodeID, item.UID, animal);
//
// It stands there at once, and sets off with the next frame. Without such a route, prey or model there is no
// animal; the log names the level's file and the entry, and the hunt goes on.
#pragma once

#include <memory>
#include <string>

#include "game/world/animals/AIBase.h"
#include "game/world/animals/PlayPreyAnim.h"

namespace game {

std::shared_ptr<AIBase> SendOnRoute(const GameData::AIItem& item, const std::string& path);

// What hears the route's signals, and knows how it is hunted; none when the ground has no such route.
Ref<PlayPreyAnim> RouteNamed(const std::string& path);

} // namespace game
