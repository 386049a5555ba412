// For runs that tap their way by themselves: the shop puts no package in front of the main screen.
#pragma once

#include "game/data/Rows.h"
#include "game/data/config/ShopTables.h"

inline void NoOffers() {
    for (const auto& good : game::Table<game::PurchaseItemData>().tableList()) good->PushWeight = "";
}
