// Shows the last shot of a battle, in a cut scene at the target.
#pragma once

#include <string>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/campaign/arms/BulletInfo.h"

namespace game {

// Returns the name of the cut scene for the last shot of this level. Most levels share one.
std::string GetKOTimelineName(int levelID);

// Call it once `FireLastBullt` has frozen everybody. Ends after the cut scene, when the victim has fallen.
Routine ShowLastShot(std::string sceneName, std::vector<BulletInfo> shots);

} // namespace game
