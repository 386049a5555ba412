// Moves and effects of cameras.
#pragma once

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class CameraController : public Singleton<CameraController> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process) {
        process.SetComplete();
        return process;
    }
};

} // namespace game
