// Whether a good may be shown. One that names a rifle, bullet or chest that isn't there, brings nothing, or
// is unknown to the phone's store stays away, and the log tells why.
#pragma once

#include "game/progression/shop/PurchaseItem.h"

namespace game {

bool CanBeSold(const PurchaseItem& good);

} // namespace game
