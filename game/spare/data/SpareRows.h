// Rows of tables that neither the player's database nor the configuration database has.
#pragma once

#include "game/data/SqlData.h"
#include "game/data/config/ShopTables.h"

namespace game {

struct Token : SqlData {
    SqlText token;
    REFLECT(Token, SqlData, token)
};

struct SpeacialData : SqlData { // a gift with a discount
    int32_t Type = 0, GiftID = 0, index = 0;
    double discount = 0;
    bool isbuy = false;
    int32_t DiamondPrice = 0, itemCount = 0;
    REFLECT(SpeacialData, SqlData, Type, GiftID, index, discount, isbuy, DiamondPrice, itemCount)
};

struct HunterPurchaseItemData : PurchaseItemData {
    HunterShopType hunterShopType{};
    HunterShopGetWayType hunterShopGetWayType{};
    REFLECT(HunterPurchaseItemData, PurchaseItemData, hunterShopType, hunterShopGetWayType)
};

// ---- For testing a database ----

struct SQLData {
    int32_t ID = 0;
    REFLECT(SQLData, void, ID)
};
struct TestTable : SQLData {
    int32_t test = 0;
    REFLECT(TestTable, SQLData, test)
};

} // namespace game
