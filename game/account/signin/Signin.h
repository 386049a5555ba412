// Signs the player in without asking them. Completes `process` even if that fails: the game then runs
// offline. The setting "signin" chooses the kind of account.
#pragma once

#include "engine/frame/Routine.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class Signin : public Singleton<Signin> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);
    // Signs in again after the session has ended during the game. If the phone meanwhile has another player's
    // account, sets `isOtherPlayer` to true and stays signed out until the next start, which can load that
    // player's progress.
    Routine Renew(bool* isOtherPlayer = nullptr);
};

} // namespace game
