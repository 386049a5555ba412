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
        const Belongings before = Owned();
        Rewards got;
        switch (static_cast<HunterShopGetWayType>(row->Stype)) {
        case HunterShopGetWayType::cash: got = item.Grant(); break;
        case HunterShopGetWayType::diamond:
            EXPECT_GT(item.DiamondPrice(), 0) << row->ID;
            item.BuyItemUseDiamond("", [&](const Rewards& rewards) { got = rewards; });
            break;
        default: got = Shop().TakeOffer(item, SlotOf(*row));
        }
        ASSERT_FALSE(got.empty()) << row->ID;

        Belongings expected = before;
        if (row->Stype == static_cast<int>(HunterShopGetWayType::diamond))
            expected["diamond"] -= item.DiamondPrice();
        for (const HunterChestInfo& each : got) Add(expected, each);
        EXPECT_EQ(Owned(), expected) << row->ID;
        // A pack may also contain chests. Their contents come on top of what the pack's card shows.
        Belongings arrived, shown;
        for (const HunterChestInfo& each : got) Add(arrived, each);
        for (HunterChestInfo each : item.Contents()) {
            if (each.AwardType == ChestAwardType::WeaponDebris)
                each.WeaponDebrisCount = Rifles().GetWeaponUpdateCoust(each.WeaponDebrisID, 1);
            if (isDoubled) each.CurrencyCount *= 2;
            Add(shown, each);
        }
        for (const auto& [what, count] : shown)
            if (row->chest.empty())
                EXPECT_EQ(arrived[what], count) << row->ID << ", " << what;
            else
                EXPECT_GE(arrived[what], count) << row->ID << ", " << what;
    }
}

TEST_F(ShopTest, OnlyTheFirstPurchaseIsDoubledAndOnlyInItsFirstCurrency) {
    PurchaseItemData row;
    row.ID = 77;
    row.type = static_cast<int>(PurchaseItemType::Diamond);
    row.diamond = 100;
    row.gold = 10;
    row.isDouble = 1;
    auto bought = [&](float times) {
        const Belongings before = Owned();
        PurchaseItem(std::make_shared<PurchaseItemData>(row)).Grant(times);
        Belongings after = Owned();
        return std::pair(after["diamond"] - before.at("diamond"), after["gold"] - before.at("gold"));
    };
    EXPECT_EQ(bought(2), std::pair(400, 20));
    EXPECT_EQ(bought(1), std::pair(100, 10));
    EXPECT_EQ(bought(1.3f), std::pair(130, 13));
    // Another phone with the same progress.
    Preferences().DeleteAll();
    Again();
    EXPECT_EQ(bought(1), std::pair(100, 10));
}

TEST_F(ShopTest, AGroundStaysOpenOnAnotherPhone) {
    Unlock(2);
    Hunter().UpdateHunterScore(-1, false);
    Preferences().DeleteAll();
    Again();
    EXPECT_TRUE(Hunter().IsGroundOpen(*Row<HuntingGround>(2)));
}

TEST_F(ShopTest, TakesNoDiamondsIfNothingIsDelivered) {
    PurchaseItemData empty, other, unknown, free;
    for (PurchaseItemData* row : {&empty, &other, &unknown}) row->diamond_price = 5;
    other.type = static_cast<int>(PurchaseItemType::Chest);
    other.chest = "9_9_1";
    unknown.weapon = "123";
    unknown.bullet = "456_7";
    free.gold = 10;
    Hunter().HunterDiamond = 100;
    for (const PurchaseItemData* row : {&empty, &other, &unknown, &free}) {
        int failed = 0;
        PurchaseItem(std::make_shared<PurchaseItemData>(*row))
            .BuyItemUseDiamond("", [](const Rewards&) { ADD_FAILURE(); }, [&] { ++failed; });
        EXPECT_EQ(failed, 1);
    }
    EXPECT_EQ(Hunter().HunterDiamond, 100);
    Hunter().HunterDiamond = Item(kGold).DiamondPrice() - 1;
    int failed = 0;
    Item(kGold).BuyItemUseDiamond("", [](const Rewards&) { ADD_FAILURE(); }, [&] { ++failed; });
    EXPECT_EQ(failed, 1) << "too few";
}

// ---- Free offers ----

TEST_F(ShopTest, FreeOffersReturnAfterTheirCountdown) {
    Hunter().HunterDiamond = 0;
    const int waiting = Shop().GetFreeGotGift()["diamondRefresh"];
    const int slot = SlotOf(*Item(kFreeDiamonds).m_data);
    constexpr int64_t kMidnight = -1;
    const std::pair<const char*, int64_t> cases[] = {
        {"1_0.5", 1800}, {"1_4", 14400}, {"2_0", kMidnight}, {"0", 0}};
    for (auto [refresh, seconds] : cases) {
        if (seconds == kMidnight) seconds = Midnight();
        PurchaseItem& item = Item(kFreeDiamonds);
        item.m_data->RefreshType = refresh;
        EventCounter told(ConstKey::Event_RefreshGiftBagUIRedDot);
        EXPECT_FALSE(Shop().TakeOffer(item, slot).empty()) << refresh;
        EXPECT_EQ(told, 1);
        if (seconds == 0) break;
        EXPECT_EQ(Shop().OfferReturnTime(PurchaseItemType::Diamond, slot),
                  static_cast<int64_t>(now) + seconds)
            << refresh;
        now += static_cast<double>(seconds) - 1;
        Again();
        EXPECT_TRUE(Shop().TakeOffer(Item(kFreeDiamonds), slot).empty()) << refresh << ", too early";
        EXPECT_EQ(Shop().GetFreeGotGift()["diamondRefresh"], waiting - 1);
        now += 1;
        EXPECT_EQ(Shop().GetFreeGotGift()["diamondRefresh"], waiting);
    }
    EXPECT_TRUE(Shop().TakeOffer(Item(kDiamonds), slot).empty()) << "it isn't free";
}

TEST_F(ShopTest, AClockThatWasAheadDoesntLockAFreeOffer) {
    Item(kFreeChest).m_data->RefreshType = "1_4";
    const double today = now;
    now += 365 * 86400.0;
    EXPECT_FALSE(Shop().TakeOffer(Item(kFreeChest), 0).empty());
    EXPECT_NE(Shop().OfferReturnTime(PurchaseItemType::Chest, 0), 0);
    now = today;
    EXPECT_EQ(Shop().OfferReturnTime(PurchaseItemType::Chest, 0), 0);
    EXPECT_FALSE(Shop().TakeOffer(Item(kFreeChest), 0).empty());
    now -= 60; // the server's time comes, and the clock was a little ahead
    EXPECT_NE(Shop().OfferReturnTime(PurchaseItemType::Chest, 0), 0) << "it was still taken";
}

TEST_F(ShopTest, AFreeOfferIsDeliveredCompletelyOrNotAtAll) {
    auto strike = [this] {
        StartShop();
        Shop().TakeOffer(Item(kFreeChest), 0);
    };
    auto state = [this] {
        Again();
        return std::pair(Owned(), Shop().OfferReturnTime(PurchaseItemType::Chest, 0) != 0);
    };
    const auto before = state();
    int change = 1;
    for (; IsKilledBefore(change, strike); ++change) EXPECT_EQ(state(), before) << "before change " << change;
    EXPECT_GT(change, 3);
    EXPECT_TRUE(state().second);
}

// ---- Items that are only on sale for a time ----

TEST_F(ShopTest, PacksAreOnSaleFromTheUnlockingOfTheirGroundUntilTheyExpire) {
    EXPECT_EQ(OnShelf(), "6001");
    const int64_t end = Item(6001).UnShelfTime;
    EXPECT_EQ(end, static_cast<int64_t>(now) + 72 * 3600);
    now += 3600;
    Again();
    EXPECT_EQ(Item(6001).UnShelfTime, end);
    Unlock(2);
    EXPECT_EQ(OnShelf(), "6001 6002");

    EventCounter gone(ConstKey::Event_UnShelfPackage);
    now = static_cast<double>(end);
    Run();
    EXPECT_EQ(OnShelf(), "6002");
    EXPECT_EQ(gone, 1);
    now += 72 * 3600; // while the game is closed
    Again();
    EXPECT_EQ(OnShelf(), "");
    Unlock(2);
    EXPECT_EQ(OnShelf(), "") << "it opens only once";
}

TEST_F(ShopTest, ExpiredPacksCanBeRemovedAtOnce) {
    now = static_cast<double>(Item(6001).UnShelfTime);
    EXPECT_EQ(OnShelf(), "6001") << "no frame has passed";
    HunterShopSystem::HunterGiftUnShelf();
    EXPECT_EQ(OnShelf(), "");
}

TEST_F(ShopTest, LimitedItemsAreGoneWhenTheyAreSoldOut) {
    for (int id : {6001, kDiamonds}) {
        Row<PurchaseItemData>(id)->BuyNum = 2;
        Item(id).Grant();
        EXPECT_EQ(Item(id).ShelfState, Sheif) << id;
        Again([=] { Row<PurchaseItemData>(id)->BuyNum = 2; });
        EXPECT_EQ(Item(id).ShelfState, Sheif) << id << ", after a restart";
        Item(id).Grant();
        EXPECT_EQ(Item(id).ShelfState, UnSheif) << id;
        Again([=] { Row<PurchaseItemData>(id)->BuyNum = 2; });
        EXPECT_EQ(Item(id).ShelfState, UnSheif) << id << ", after a restart";
    }
}

TEST_F(ShopTest, GroupsPutTheirPacksOnSaleAgain) {
    const auto groups = Table<HuntGiftGroup>().tableList();
    now = static_cast<double>(groups[0]->ShelfTime) - 10;
    Again();
    Unlock(2);
    EXPECT_EQ(OnShelf(), "6002") << "the first ground's time is over";
    now += 10; // while the game runs
    Run();
    EXPECT_EQ(OnShelf(), "6002 6101 6102");
    EXPECT_EQ(Item(6101).UnShelfTime, groups[0]->ShelfTime + 168 * 3600);
    now += 168 * 3600;
    Run();
    EXPECT_EQ(OnShelf(), "");
    Again();
    EXPECT_EQ(OnShelf(), "") << "once for each group";
    now = static_cast<double>(groups[1]->ShelfTime) + 3600;
    Again();
    EXPECT_EQ(OnShelf(), "6101 6102");
    EXPECT_EQ(
        Table<HunterShopGiftShelf>().WhereList([](const auto& row) { return row.giftID == 6101; }).size(),
        1u);
}

} // namespace
