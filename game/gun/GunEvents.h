// Events about the gun in the hunter's hands.
#pragma once

#include "game/core/GameEvent.h"

namespace game::ConstKey {

// Raised by `Role::ChangeToWeapon` once the hunter holds the new gun. Not raised when the match gives the
// hunter back a rifle that it has kept since an earlier turn.
inline constexpr EventName<> Event_PVP_AfterPlayerChangeWeapon{"Event_PVP_AfterPlayerChangeWeapon"};

} // namespace game::ConstKey
