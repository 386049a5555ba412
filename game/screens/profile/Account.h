// Signing in with a platform's account from a window, including the spinner and all dialogs.
#pragma once

#include <functional>

#include "game/core/GamePlay.h"

namespace game {

// Signs in. If the player already has another platform's account, binds this one as well. Calls
// `onSignedIn` after a login that reached the game server, but not after binding. Calls `onEnded` in any
// case, unless there is no network.
void SignIn(LoginType type, std::function<void()> onSignedIn, std::function<void()> onEnded = {});

} // namespace game
