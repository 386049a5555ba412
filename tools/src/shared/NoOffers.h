// Keeps the shop from opening offers in front of the main screen, where they would get in the way of scripts.
#pragma once

#include "game/data/Rows.h"
#include "game/data/config/ShopTables.h"

inline void NoOffers() {
    for (const auto& item : game::Table<game::PurchaseItemData>().tableList()) item->PushWeight = "";
}
