// What is heard of the player's account.
#pragma once

#include "game/core/GameEvent.h"

namespace game {

namespace ConstKey {

inline constexpr EventName<> Event_ServerSignInSuccess{"Event_ServerSignInSuccess"};
inline constexpr EventName<> Event_RefreshSettingCloudUI{"Event_RefreshSettingCloudUI"};
// Signed in with another account, or bound to one.
inline constexpr EventName<> Event_RefLoginAccount{"Event_RefLoginAccount"};

} // namespace ConstKey
} // namespace game
