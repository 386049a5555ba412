// Signs the player in, without a word to them. Whatever comes of it, the step completes: without a server the
// game goes on offline. Who has lost the session later calls it again. The setting "signin" tells by which
// account.
#pragma once

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class Signin : public Singleton<Signin> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);
};

} // namespace game
