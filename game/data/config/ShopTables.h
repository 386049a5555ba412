// What the shop sells and at what price, and what chests contain.
#pragma once

#include "game/data/SqlData.h"

namespace game {

REFLECT_ENUM(PurchaseItemType, Chest = 1, Gold = 2, Diamond = 3, Bullet = 4, Vip = 5, GiftPackage = 6,
             SuperSpecialGift = 6, pvpGold = 7, HolidayTimeLimit = 8, notShow = 9, CheckPass = 10,
             Equipment = 11, SealChest = 12, VIPPlus = 13, ThanksSpecialItem = 14, ThanksGold = 15,
             ThanksDiamond = 16, ThanksPvPGold = 17, ThanksSeal = 18, RolePoint = 19, ShopActivityItem = 20,
             Halloween_2022 = 23, HunterTypeLine = 30, HunterCoin = 31, HunterGiftPackage = 33)
REFLECT_ENUM(HunterShopType, Chest = 1, Gold = 2, Diamonds = 3, Bullet = 4, TongXingZheng = 5, Gift = 6)
// How an item is obtained: for money, gold or diamonds, for free, or for watching a video.
REFLECT_ENUM(HunterShopGetWayType, cash = 1, gold = 2, diamond = 3, free = 4, video = 5)
REFLECT_ENUM(PurchaseType, Gold = 1, Diamond = 2, PVPGold = 7, HeadFrame = 14, ThankIntegral = 15,
             CurrencyIntegral = 16, HunterGold = 30)

// The items of the shop, with their contents: gold, diamonds, chests, bullets and packs.
struct PurchaseItemData : SqlData {
    // ---- Read by the shop ----
    SqlText iapID; // product in IapData; empty if it costs no money
    SqlText nameIndex, icon, pic;
    int32_t diamond = 0, gold = 0;
    SqlText weapon;        // 619901_629901
    SqlText bullet;        // 220201_10|220301_5: bullet and count
    SqlText chest;         // 2_3_1|1_5_2: type, grade and count; from the player's newest ground
    SqlText RefreshType;   // 1_4: available again after 4 hours; 2_0: at 0 o'clock
    int32_t ShelfTime = 0; // hours on sale; 0 = unlimited
    int32_t GoodsTour = 0; // ground whose opening puts the pack on sale; 0 = none
    SqlText PushWeight;    // 1_0.5|2_1: occasion (see `PushGift`) and weight
    SqlText OnSale;        // displayed bonus, as a share; 0 hides it
    int32_t isDouble = 0;  // 1 = the first purchase brings twice the amount
    int32_t diamond_price = 0;
    int32_t type = 0;     // PurchaseItemType
    int32_t Stype = 0;    // HunterShopGetWayType
    int32_t isShow = 0;   // 0 = the item isn't shown; only read for gold and diamonds
    int32_t BuyNum = 0;   // how many each player can buy while it is on sale; 0 = unlimited
    int32_t portrait = 0; // ID of a portrait in the pack; 0 = none

    // ---- For other play modes, and for kinds of offers that the shop doesn't have ----
    int32_t order = 0, pvpGold = 0;
    SqlText iconPath;
    int32_t quota = 0, isPush = 0;
    int32_t isFree = 0; // 1 = for watching a video (`FreeTimerPurchaseItem`); not shown in the shop
    bool GP = false, isOffer = false;
    SqlText holidayName;
    bool unAdvertising = false;
    int32_t VIPIpa = 0, score = 0;
    float discount = 0;
    SqlText Talent;
    int32_t hunterGold = 0; // granted in addition to `gold`

    // ---- Not read ----
    SqlText descriptionIndex;
    int32_t gold_price = 0;
    SqlText equipment, Seal;
    int32_t vip = 0, area2 = 0, area3 = 0, countDown = 0;
    bool IOS = false, permit = false;
    int32_t VIPType = 0;
    SqlText PVPSeal, description;

    REFLECT(PurchaseItemData, SqlData, iapID, nameIndex, icon, pic, order, descriptionIndex, diamond, gold,
            pvpGold, weapon, bullet, chest, RefreshType, ShelfTime, GoodsTour, PushWeight, OnSale, isDouble,
            diamond_price, gold_price, equipment, Seal, vip, iconPath, type, Stype, area2, area3, isShow,
            BuyNum, quota, countDown, isPush, isFree, IOS, GP, isOffer, holidayName, unAdvertising, permit,
            VIPIpa, VIPType, portrait, score, PVPSeal, discount, description, Talent, hunterGold)
};

// The items of the older shop: chests, gold and diamonds. Players can't reach that shop. The present one
// sells `PurchaseItemData`.
struct HunterShop : SqlData {
    SqlText nameIndex, iconPath;
    int32_t Type = 0; // HunterShopType
    int32_t PackType = 0, isShow = 0, TabCis = 0, isFree = 0;
    SqlText RefreshType;
    int32_t Stype = 0; // HunterShopGetWayType
    float Order = 0;   // the price
    SqlText OnSale;    // 1_0.2: a fifth cheaper; 2_0.2: a fifth more content
    int32_t isDouble = 0;
    int32_t BuyNum = 0; // -1 = on sale until SaleNum are sold
    int32_t SaleNum = 0, ShelfTime = 0, GoodsTour = 0;
    SqlText PushWeight;
    int32_t weapon = 0, bullet1 = 0, bullet1Count = 0, bullet2 = 0, bullet2Count = 0, chestID = 0,
            chestCount = 0, hunterGold = 0, diamond = 0;
    // `Type` and `Stype`, filled in by the shop.
    HunterShopType hunterShopType{};
    HunterShopGetWayType hunterShopGetWayType{};

    REFLECT(HunterShop, SqlData, nameIndex, iconPath, Type, PackType, isShow, TabCis, isFree, RefreshType,
            Stype, Order, OnSale, isDouble, BuyNum, SaleNum, ShelfTime, GoodsTour, PushWeight, weapon,
            bullet1, bullet1Count, bullet2, bullet2Count, chestID, chestCount, hunterGold, diamond,
            hunterShopType, hunterShopGetWayType)
};

// Packs that go on sale together, for players whose newest ground is within a range.
struct HuntGiftGroup : SqlData {
    int32_t GiftTourMin = 0; // first ground of the range
    int32_t GiftTourMax = 0; // last ground of the range
    int64_t ShelfTime = 0;   // Unix seconds at which the sale begins
    SqlText InPack;          // 6101_6102: packs in PurchaseItemData

    REFLECT(HuntGiftGroup, SqlData, GiftTourMin, GiftTourMax, ShelfTime, InPack)
};

// Prices of stamina.
struct GoodsData : SqlData {
    SqlText goodsID;
    SqlText cost_type; // PurchaseType values, one for each price
    SqlText cost, discount;

    REFLECT(GoodsData, SqlData, goodsID, cost_type, cost, discount)
};

// Products of the phone's store.
struct IapData : SqlData {
    SqlText iapID;
    float rmb_price = 0;
    SqlText prodName;
    float usd_price = 0;
    SqlText discount; // several values, of which a random one is shown
    SqlText sku;
    int32_t goodType = 0;
    SqlText googlePlay; // its product ID in the store
    SqlText appStore, HUAWEI;

    REFLECT(IapData, SqlData, iapID, rmb_price, prodName, usd_price, discount, sku, goodType, googlePlay,
            appStore, HUAWEI)
};

// A chest. Looked up by `ID`, or by type, grade and tour.
struct HuntingChest : SqlData {
    SqlText name, dis, icon;
    int32_t type = 0;    // 1 = from hunts and seasons, 2 = from the shop
    int32_t grade = 0;   // 1 to 5
    int32_t tour = 0;    // hunting ground it belongs to
    int32_t tourMin = 0; // first ground whose rifles it may contain
    int32_t tourMax = 0; // last ground whose rifles it may contain
    int32_t cost = 0;    // diamonds
    int32_t coldDown = 0;
    int32_t openTime = 0; // seconds
    int32_t gold = 0, diamond = 0;
    float awardFloat = 0;    // gold and diamonds vary randomly by this share
    int32_t pondCards1 = 0;  // rifle pieces of random qualities
    int32_t pondCards2 = 0;  // additional blue pieces
    int32_t pondCards3 = 0;  // additional pieces of better qualities
    int32_t pondBullets = 0; // bullet draws
    float cardProp1 = 0;     // chances of a green piece, a blue one and a better one
    float cardProp2 = 0, cardProp3 = 0;
    float bulletProp1 = 0; // chances that a bullet is of class 2, 3 or 4
    float bulletProp2 = 0, bulletProp3 = 0;

    REFLECT(HuntingChest, SqlData, name, dis, icon, type, grade, tour, tourMin, tourMax, cost, coldDown,
            openTime, gold, diamond, awardFloat, pondCards1, pondCards2, pondCards3, pondBullets, cardProp1,
            cardProp2, cardProp3, bulletProp1, bulletProp2, bulletProp3)
};

// Chests for an older window that players can't reach.
struct ChestData : SqlData {
    SqlText name;
    int32_t type = 0, cost = 0;
    SqlText icon, describe;
    int32_t num = 0;
    float white = 0; // the chest has the first of these colours that is 1
    float green = 0, blue = 0, purple = 0, orange = 0, red = 0;
    int32_t floors = 0;
    SqlText poolType;
    int32_t prefab = 0;
    bool isOffer = false;
    int32_t chestLevel = 0;
    SqlText text;

    REFLECT(ChestData, SqlData, name, type, cost, icon, describe, num, white, green, blue, purple, orange,
            red, floors, poolType, prefab, isOffer, chestLevel, text)
};

} // namespace game
