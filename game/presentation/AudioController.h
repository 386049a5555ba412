// Sounds by kind, for the older callers.
#pragma once

#include "game/core/Singleton.h"

namespace game {

class AudioController : public Singleton<AudioController> {
  public:
    void Init() {}
};

} // namespace game
