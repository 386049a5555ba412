// Events of the player's account.
#pragma once

#include "game/core/GameEvent.h"

namespace game {

namespace ConstKey {

inline constexpr EventName<> Event_ServerSignInSuccess{"Event_ServerSignInSuccess"};
inline constexpr EventName<> Event_RefreshSettingCloudUI{"Event_RefreshSettingCloudUI"};
// The player has signed in with another account, or has bound one.
inline constexpr EventName<> Event_RefLoginAccount{"Event_RefLoginAccount"};

} // namespace ConstKey
} // namespace game
