// The shop: items, free offers and packs, with a clock that the tests move.
#include "tests/progression/Shop.h"
#include "engine/frame/Time.h"
#include "engine/services/Preferences.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/shop/HunterShopSystem.h"

using namespace game;

namespace {

using enum E_PurchaseItemState;

struct ShopTest : ShopBase {};

// ---- Every row of the table ----

TEST_F(ShopTest, EachPurchaseDeliversWhatWasShown) {
    const int grounds = Table<HuntingGround>().GetTableLength();
    for (const auto& row : Table<PurchaseItemData>().tableList()) {
        for (int ground = 1; ground <= grounds; ++ground) {
            Hunter().CurLockChapter = ground;
            EXPECT_TRUE(Item(row->ID).CanBeSold()) << row->ID << " on ground " << ground;
        }
        Hunter().CurLockChapter = 1;
        PurchaseItem& item = Item(row->ID);
        item.ShelfState = Sheif;
        const bool isDoubled = item.IsDoubled();
        Hunter().HunterDiamond = 10'000;
        const Belongings oldBelongings = PlayerBelongings();
        Rewards receivedRewards;
        switch (static_cast<HunterShopGetWayType>(row->Stype)) {
        case HunterShopGetWayType::cash: receivedRewards = item.Grant(); break;
        case HunterShopGetWayType::diamond:
            EXPECT_GT(item.DiamondPrice(), 0) << row->ID;
            item.BuyItemUseDiamond("", [&](const Rewards& rewards) { receivedRewards = rewards; });
            break;
        default: receivedRewards = Shop().TakeOffer(item, SlotOf(*row));
        }
        ASSERT_FALSE(receivedRewards.empty()) << row->ID;

        Belongings expected = oldBelongings;
        if (row->Stype == static_cast<int>(HunterShopGetWayType::diamond))
            expected["diamond"] -= item.DiamondPrice();
        for (const HunterChestInfo& reward : receivedRewards) AddReward(expected, reward);
        EXPECT_EQ(PlayerBelongings(), expected) << row->ID;
        // A pack may also contain chests. Their contents come on top of what the pack's card shows.
        Belongings receivedAmounts, shownAmounts;
        for (const HunterChestInfo& reward : receivedRewards) AddReward(receivedAmounts, reward);
        for (HunterChestInfo reward : item.Contents()) {
            if (reward.AwardType == ChestAwardType::WeaponDebris)
                reward.WeaponDebrisCount = Rifles().GetWeaponUpdateCoust(reward.WeaponDebrisID, 1);
            if (isDoubled) reward.CurrencyCount *= 2;
            AddReward(shownAmounts, reward);
        }
        for (const auto& [name, count] : shownAmounts)
            if (row->chest.empty())
                EXPECT_EQ(receivedAmounts[name], count) << row->ID << ", " << name;
            else
                EXPECT_GE(receivedAmounts[name], count) << row->ID << ", " << name;
    }
}

TEST_F(ShopTest, OnlyTheFirstPurchaseIsDoubledAndOnlyInItsFirstCurrency) {
    PurchaseItemData row;
    row.ID = 77;
    row.type = static_cast<int>(PurchaseItemType::Diamond);
    row.diamond = 100;
    row.gold = 10;
    row.isDouble = 1;
    auto buyAndCount = [&](float multiplier) {
        const Belongings oldBelongings = PlayerBelongings();
        PurchaseItem(std::make_shared<PurchaseItemData>(row)).Grant(multiplier);
        Belongings newBelongings = PlayerBelongings();
        return std::pair(newBelongings["diamond"] - oldBelongings.at("diamond"),
                         newBelongings["gold"] - oldBelongings.at("gold"));
    };
    EXPECT_EQ(buyAndCount(2), std::pair(400, 20));
    EXPECT_EQ(buyAndCount(1), std::pair(100, 10));
    EXPECT_EQ(buyAndCount(1.3f), std::pair(130, 13));
    // Another phone with the same progress.
    Preferences().DeleteAll();
    RestartShop();
    EXPECT_EQ(buyAndCount(1), std::pair(100, 10));
}

TEST_F(ShopTest, AGroundStaysOpenOnAnotherPhone) {
    UnlockGround(2);
    Hunter().UpdateHunterScore(-1, false);
    Preferences().DeleteAll();
    RestartShop();
    EXPECT_TRUE(Hunter().IsGroundOpen(*Row<HuntingGround>(2)));
}

TEST_F(ShopTest, TakesNoDiamondsIfNothingIsDelivered) {
    PurchaseItemData emptyRow, unknownChestRow, unknownGearRow, freeRow;
    for (PurchaseItemData* row : {&emptyRow, &unknownChestRow, &unknownGearRow}) row->diamond_price = 5;
    unknownChestRow.type = static_cast<int>(PurchaseItemType::Chest);
    unknownChestRow.chest = "9_9_1";
    unknownGearRow.weapon = "123";
    unknownGearRow.bullet = "456_7";
    freeRow.gold = 10;
    Hunter().HunterDiamond = 100;
    for (const PurchaseItemData* row : {&emptyRow, &unknownChestRow, &unknownGearRow, &freeRow}) {
        int failureCount = 0;
        PurchaseItem(std::make_shared<PurchaseItemData>(*row))
            .BuyItemUseDiamond("", [](const Rewards&) { ADD_FAILURE(); }, [&] { ++failureCount; });
        EXPECT_EQ(failureCount, 1);
    }
    EXPECT_EQ(Hunter().HunterDiamond, 100);
    Hunter().HunterDiamond = Item(kGold).DiamondPrice() - 1;
    int failureCount = 0;
    Item(kGold).BuyItemUseDiamond("", [](const Rewards&) { ADD_FAILURE(); }, [&] { ++failureCount; });
    EXPECT_EQ(failureCount, 1) << "too few";
}

// ---- Free offers ----

TEST_F(ShopTest, FreeOffersReturnAfterTheirCountdown) {
    Hunter().HunterDiamond = 0;
    const int availableCount = Shop().GetFreeGotGift()["diamondRefresh"];
    const int slot = SlotOf(*Item(kFreeDiamonds).m_data);
    constexpr int64_t kMidnight = -1;
    const std::pair<const char*, int64_t> cases[] = {
        {"1_0.5", 1800}, {"1_4", 14400}, {"2_0", kMidnight}, {"0", 0}};
    for (auto [refreshType, seconds] : cases) {
        if (seconds == kMidnight) seconds = SecondsToMidnight();
        PurchaseItem& item = Item(kFreeDiamonds);
        item.m_data->RefreshType = refreshType;
        EventCounter updateEvents(ConstKey::Event_RefreshGiftBagUIRedDot);
        EXPECT_FALSE(Shop().TakeOffer(item, slot).empty()) << refreshType;
        EXPECT_EQ(updateEvents, 1);
        if (seconds == 0) break;
        EXPECT_EQ(Shop().OfferReturnTime(PurchaseItemType::Diamond, slot),
                  static_cast<int64_t>(now) + seconds)
            << refreshType;
        now += static_cast<double>(seconds) - 1;
        RestartShop();
        EXPECT_TRUE(Shop().TakeOffer(Item(kFreeDiamonds), slot).empty()) << refreshType << ", too early";
        EXPECT_EQ(Shop().GetFreeGotGift()["diamondRefresh"], availableCount - 1);
        now += 1;
        EXPECT_EQ(Shop().GetFreeGotGift()["diamondRefresh"], availableCount);
    }
    EXPECT_TRUE(Shop().TakeOffer(Item(kDiamonds), slot).empty()) << "it isn't free";
}

TEST_F(ShopTest, AClockThatWasAheadDoesntLockAFreeOffer) {
    Item(kFreeChest).m_data->RefreshType = "1_4";
    const double rightTime = now;
    now += 365 * 86400.0;
    EXPECT_FALSE(Shop().TakeOffer(Item(kFreeChest), 0).empty());
    EXPECT_NE(Shop().OfferReturnTime(PurchaseItemType::Chest, 0), 0);
    now = rightTime;
    EXPECT_EQ(Shop().OfferReturnTime(PurchaseItemType::Chest, 0), 0);
    EXPECT_FALSE(Shop().TakeOffer(Item(kFreeChest), 0).empty());
    now -= 60; // the server's time comes, and the clock was a little ahead
    EXPECT_NE(Shop().OfferReturnTime(PurchaseItemType::Chest, 0), 0) << "it was still taken";
}

TEST_F(ShopTest, AFreeOfferIsDeliveredCompletelyOrNotAtAll) {
    auto takeOffer = [this] {
        StartShop();
        Shop().TakeOffer(Item(kFreeChest), 0);
    };
    auto savedState = [this] {
        RestartShop();
        return std::pair(PlayerBelongings(), Shop().OfferReturnTime(PurchaseItemType::Chest, 0) != 0);
    };
    const auto oldState = savedState();
    int change = 1;
    for (; IsKilledBefore(change, takeOffer); ++change)
        EXPECT_EQ(savedState(), oldState) << "before change " << change;
    EXPECT_GT(change, 3);
    EXPECT_TRUE(savedState().second);
}

// ---- Items that are only on sale for a time ----

TEST_F(ShopTest, PacksAreOnSaleFromTheUnlockingOfTheirGroundUntilTheyExpire) {
    EXPECT_EQ(PacksOnSale(), "6001");
    const int64_t endTime = Item(6001).UnShelfTime;
    EXPECT_EQ(endTime, static_cast<int64_t>(now) + 72 * 3600);
    now += 3600;
    RestartShop();
    EXPECT_EQ(Item(6001).UnShelfTime, endTime);
    UnlockGround(2);
    EXPECT_EQ(PacksOnSale(), "6001 6002");

    EventCounter endedSales(ConstKey::Event_UnShelfPackage);
    now = static_cast<double>(endTime);
    Run();
    EXPECT_EQ(PacksOnSale(), "6002");
    EXPECT_EQ(endedSales, 1);
    now += 72 * 3600; // while the game is closed
    RestartShop();
    EXPECT_EQ(PacksOnSale(), "");
    UnlockGround(2);
    EXPECT_EQ(PacksOnSale(), "") << "it opens only once";
}

TEST_F(ShopTest, ExpiredPacksCanBeRemovedAtOnce) {
    now = static_cast<double>(Item(6001).UnShelfTime);
    EXPECT_EQ(PacksOnSale(), "6001") << "no frame has passed";
    HunterShopSystem::HunterGiftUnShelf();
    EXPECT_EQ(PacksOnSale(), "");
}

TEST_F(ShopTest, LimitedItemsAreGoneWhenTheyAreSoldOut) {
    for (int id : {6001, kDiamonds}) {
        Row<PurchaseItemData>(id)->BuyNum = 2;
        Item(id).Grant();
        EXPECT_EQ(Item(id).ShelfState, Sheif) << id;
        RestartShop([=] { Row<PurchaseItemData>(id)->BuyNum = 2; });
        EXPECT_EQ(Item(id).ShelfState, Sheif) << id << ", after a restart";
        Item(id).Grant();
        EXPECT_EQ(Item(id).ShelfState, UnSheif) << id;
        RestartShop([=] { Row<PurchaseItemData>(id)->BuyNum = 2; });
        EXPECT_EQ(Item(id).ShelfState, UnSheif) << id << ", after a restart";
    }
}

TEST_F(ShopTest, GroupsPutTheirPacksOnSaleAgain) {
    const auto groups = Table<HuntGiftGroup>().tableList();
    now = static_cast<double>(groups[0]->ShelfTime) - 10;
    RestartShop();
    UnlockGround(2);
    EXPECT_EQ(PacksOnSale(), "6002") << "the first ground's time is over";
    now += 10; // while the game runs
    Run();
    EXPECT_EQ(PacksOnSale(), "6002 6101 6102");
    EXPECT_EQ(Item(6101).UnShelfTime, groups[0]->ShelfTime + 168 * 3600);
    now += 168 * 3600;
    Run();
    EXPECT_EQ(PacksOnSale(), "");
    RestartShop();
    EXPECT_EQ(PacksOnSale(), "") << "once for each group";
    now = static_cast<double>(groups[1]->ShelfTime) + 3600;
    RestartShop();
    EXPECT_EQ(PacksOnSale(), "6101 6102");
    EXPECT_EQ(
        Table<HunterShopGiftShelf>().WhereList([](const auto& row) { return row.giftID == 6101; }).size(),
        1u);
}

} // namespace
