// Events about the gun in the hunter's hands.
#pragma once

#include "game/core/GameEvent.h"

namespace game::ConstKey {

inline constexpr EventName<> Event_PVP_AfterPlayerChangeWeapon{"Event_PVP_AfterPlayerChangeWeapon"};

} // namespace game::ConstKey
