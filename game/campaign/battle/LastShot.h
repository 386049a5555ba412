// The last shot of a battle as everybody sees it: the scene follows it to its target.
#pragma once

#include <string>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/campaign/arms/BulletInfo.h"

namespace game {

// That level's scene for it; most have the same.
std::string GetKOTimelineName(int levelID);

// All stand still already (`FireLastBullt`). Ends when the scene is over; whoever was hit lies by then.
engine::Routine ShowLastShot(std::string scene, std::vector<BulletInfo> shots);

} // namespace game
