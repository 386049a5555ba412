// Signing in with a platform's account from a window: everything that the player sees between the button and
// the end.
#pragma once

#include <functional>

#include "game/core/GamePlay.h"

namespace game {

// Signs in; a player who has an account of some platform already gets this one bound as well. `signedIn` is
// called after a login that reached the game server, not after binding; `ended` in any case, unless there is
// no network.
void SignIn(LoginType type, std::function<void()> signedIn, std::function<void()> ended = {});

} // namespace game
