// Signs the player in, without a word to them. Whatever comes of it, the step completes: without a server the
// game goes on offline. The setting "signin" tells by which account.
#pragma once

#include "engine/frame/Routine.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class Signin : public Singleton<Signin> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);
    // For a session that ends in the middle of a game. The phone may have another account by then, whose game
    // is another one: that waits for the next start, and until then nobody is signed in.
    engine::Routine Renew(bool* isAnother = nullptr);
};

} // namespace game
