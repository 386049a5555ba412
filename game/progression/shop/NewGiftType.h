// The shop's tabs, for those who send the player there.
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(NewGiftType, GigBag, Diamonds, Coins, HunterChest, Halloween, HolidayGift, Activity, Packages,
             SpecializationPoint, PVPGolds)

} // namespace game
