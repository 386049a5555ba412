// The player's purchases and free offers, and records of what may happen only once.
#pragma once

#include "game/data/SqlData.h"

namespace game {

// One of six slots for free offers. Each slot has an offer of a chest, one of gold and one of diamonds. The
// times say when an offer is available again, in Unix seconds of the server's clock; 0 = now.
struct HunterShopRefresh : SqlData {
    int32_t purchaseID = 0;
    int32_t type = 0;
    int32_t Index = 0;
    int64_t chestRefresh = 0;
    int64_t goldRefresh = 0;
    int64_t diamondRefresh = 0;

    static std::vector<HunterShopRefresh> DefineDefault();
    REFLECT(HunterShopRefresh, SqlData, purchaseID, type, Index, chestRefresh, goldRefresh, diamondRefresh)
};

// A pack that is or was on sale. The first row is a placeholder: all its values are 0.
struct HunterShopGiftShelf : SqlData {
    static constexpr int32_t KEY_UnShelf = 0;
    static constexpr int32_t KEY_Shelf = 1;

    int32_t giftID = 0;
    int32_t isShelf = 0;
    int32_t SoldCount = 0; // since the pack last went on sale
    int32_t TotalSoldCount = 0;
    int32_t giftGroupID = 0; // the HuntGiftGroup that put it on sale; 0 = none
    int64_t UnShelfTime = 0; // end of the sale in Unix seconds; 0 = never
    float PushWeight = 0;

    static std::vector<HunterShopGiftShelf> DefineDefault();
    REFLECT(HunterShopGiftShelf, SqlData, giftID, isShelf, SoldCount, TotalSoldCount, giftGroupID,
            UnShelfTime, PushWeight)
};

struct FirstPurchaseStatus : SqlData {
    int32_t goodsID = 0;
    SqlText playerUid;
    int32_t PurchaseStatus = 0; // 1 once bought

    static std::vector<FirstPurchaseStatus> DefineDefault();
    REFLECT(FirstPurchaseStatus, SqlData, goodsID, playerUid, PurchaseStatus)
};

// Records that the player has unlocked a hunting ground. It stays open even if their score falls.
struct UnLockHunterGroundRecord : SqlData {
    int32_t hunterGroundID = 0;
    SqlText playerUid;
    int32_t hunterGroundStatus = 0; // 1 = unlocked

    static std::vector<UnLockHunterGroundRecord> DefineDefault();
    REFLECT(UnLockHunterGroundRecord, SqlData, hunterGroundID, playerUid, hunterGroundStatus)
};

// A redeem code that has been used.
struct PlayerUsedCDKeyData : SqlData {
    SqlText Key;

    REFLECT(PlayerUsedCDKeyData, SqlData, Key)
};

// A purchase in the phone's store that was delivered to the player. If the store reports it again, it is
// ignored.
struct DeliveredOrder : SqlData {
    SqlText OrderID;
    SqlText Product;    // empty if an older version delivered it
    SqlText Account;    // account whose cloud save also contains it; empty if none does
    bool isDue = false; // paid for in an earlier profile that was replaced; not delivered to this profile yet

    REFLECT(DeliveredOrder, SqlData, OrderID, Product, Account, isDue)
};

struct PlayerGiftNumData : SqlData {
    int32_t giftID = 0;
    int32_t buyNum = 0;
    DateTime countDownTime;

    REFLECT(PlayerGiftNumData, SqlData, giftID, buyNum, countDownTime)
};

} // namespace game
