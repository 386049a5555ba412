// Events of the player's account. Nothing in the game listens to them.
#pragma once

#include "game/core/GameEvent.h"

namespace game {

namespace ConstKey {

// A session with the game server has been opened or resumed.
inline constexpr EventName<> Event_ServerSignInSuccess{"Event_ServerSignInSuccess"};
// The player's progress has been uploaded.
inline constexpr EventName<> Event_RefreshSettingCloudUI{"Event_RefreshSettingCloudUI"};
// The player has signed in with an account that they chose.
inline constexpr EventName<> Event_RefLoginAccount{"Event_RefLoginAccount"};

} // namespace ConstKey
} // namespace game
