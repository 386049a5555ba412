// The hunting grounds and their prey.
#pragma once

#include <memory>
#include <vector>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"
#include "game/data/config/WorldTables.h"

namespace game {

class HunterMissionController : public Singleton<HunterMissionController> {
  public:
    void Init(AsyncLoadProcess process);
    const std::vector<std::shared_ptr<HuntingGround>>& huntingGrounds() const { return HunterMission; }
    const std::vector<std::shared_ptr<HuntingPrey>>& preys() const { return HunterPreyData; }
    int GetNewGround() const; // the place of the last ground that the player has opened

  private:
    std::vector<std::shared_ptr<HuntingGround>> HunterMission;
    std::vector<std::shared_ptr<HuntingPrey>> HunterPreyData;
};

} // namespace game
