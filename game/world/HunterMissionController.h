// The hunting grounds and their prey.
#pragma once

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class HunterMissionController : public Singleton<HunterMissionController> {
  public:
    void Init(AsyncLoadProcess) {}
};

} // namespace game
