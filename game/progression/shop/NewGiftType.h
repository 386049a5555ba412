// The tabs of the shop, for code that opens one of them.
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(NewGiftType, GigBag, Diamonds, Coins, HunterChest, Halloween, HolidayGift, Activity, Packages,
             SpecializationPoint, PVPGolds)

} // namespace game
