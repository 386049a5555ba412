// Preferences about assets and updates that outlive a run.
#pragma once

#include "engine/services/Kept.h"
#include "game/core/Common.h"
#include "game/resources/HConstant.h"

namespace game {

inline const Kept<std::string> kIgnoresDownloadedLevels{"IsSimulationLoadAssets"}; // "True" or "False"
inline const Kept<int> kSkipsServer{"skipServer"};
inline const Kept<std::string> kGameVersion{HConstant::Game_Version};
inline const Kept<bool> kSkipsHashChecks{"IngoreJudgeAsset"};

} // namespace game
