// Creates an animal of a level on one of its routes:
//
//     if (auto animal = SendOnRoute(item, "1280001")) roster.AddAI(node.nodeID, item.UID, animal);
//
// The animal stands there at once and starts to move in the next frame. If the route, the prey or the model
// is missing, logs the level's file and entry and returns null. The hunt goes on without the animal.
#pragma once

#include <memory>
#include <string>

#include "game/world/animals/AIBase.h"
#include "game/world/animals/PlayPreyAnim.h"

namespace game {

std::shared_ptr<AIBase> SendOnRoute(const GameData::AIItem& item, const std::string& routeName);

// Returns the signal receiver of a route, after reading the route's values from the table HuntingPath.
// Returns null if the ground has no such route.
Ref<PlayPreyAnim> RouteNamed(const std::string& routeName);

} // namespace game
