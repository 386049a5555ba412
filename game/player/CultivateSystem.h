// Holds every system in which the player makes progress.
#pragma once

#include <memory>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

// How far the player has been shown around.
class HunterGuideSystam {
  public:
    HunterGuideSystam();
    bool IsHunterGuideEnd = false; // the guided first hunt is done
};

class CultivateSystem : public Singleton<CultivateSystem> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process) {
        process.Reset();
        hunterGuideSystam = std::make_unique<HunterGuideSystam>();
        process.SetComplete();
        return process;
    }
    std::unique_ptr<HunterGuideSystam> hunterGuideSystam;
};

} // namespace game
