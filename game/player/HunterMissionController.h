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

    std::vector<std::shared_ptr<HuntingGround>> HunterMission; // grounds, in the order in which they open
    std::vector<std::shared_ptr<HuntingPrey>> HunterPreyData;
    std::shared_ptr<HuntingGround> currentHunterMission; // always null: nothing sets it
    int GetNewGround() const; // index of the last ground whose unlock score the player has exceeded
};

} // namespace game
