// The chests: what hunts drop, how the slots open, and what the chests contain.
#include "engine/frame/Time.h"
#include "engine/services/Preferences.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/progression/chests/ChestRolls.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "tests/data/KnownRows.h"
#include "tests/player/PlayerTest.h"

using namespace game;
using Rewards = HuntingChestSystem::Rewards;

namespace {

TEST(ChestRollsTest, FollowTheOddsInTheTables) {
    const std::pair<int, int> drops[] = {{1, 7}, {49, 7}, {50, 8}, {79, 8}, {80, 9}, {99, 9}, {100, 7}};
    for (auto [roll, chest] : drops) EXPECT_EQ(ChestRolls::Drop("7_0.5|8_0.3|9_0.2", roll), chest) << roll;
    EXPECT_EQ(ChestRolls::Drop("7_0.1|8_0.2", 60), 7)
        << "the first chest gets the odds that are missing to 1";

    HuntingChest chest;
    chest.cardProp1 = 0.6f, chest.cardProp2 = 0.3f;
    using enum ChestRolls::Pool;
    const std::pair<int, ChestRolls::Pool> pools[] = {{60, Green}, {61, Blue}, {90, Blue}, {91, Other}};
    for (auto [roll, pool] : pools) EXPECT_EQ(ChestRolls::PoolOf(chest, roll), pool) << roll;

    chest.pondCards1 = 3, chest.pondCards2 = 1;
    ChestRolls::Cards cards = ChestRolls::CardsOf(chest, 0.5f);
    EXPECT_EQ(cards.drawn, 4); // 4.5, rounded half to even
    EXPECT_EQ(cards.blue, 2);  // 1.5, rounded half to even

    EXPECT_EQ(ChestRolls::BulletClass(chest, 0.5f), 2) << "without odds";
    chest.bulletProp1 = 0.5f, chest.bulletProp2 = 0.25f, chest.bulletProp3 = 0.125f;
    const std::pair<float, int> bullets[] = {{0.5f, 2}, {0.51f, 3}, {0.75f, 3}, {0.8f, 4}, {0.9f, 2}};
    for (auto [roll, quality] : bullets) EXPECT_EQ(ChestRolls::BulletClass(chest, roll), quality) << roll;

    chest.gold = 100, chest.diamond = 3;
    EXPECT_EQ(ChestRolls::Gold(chest, 1.025f), 102);
    EXPECT_EQ(ChestRolls::Gold(chest, 1.035f), 104);
    EXPECT_EQ(ChestRolls::Diamonds(chest, 1.01f), 4);
}

struct ChestTest : PlayerTest {
    static constexpr int kGround = 1, kFirstChest = 120101, kBigChest = 120105;

    ~ChestTest() override { Time::SetUnixClock({}); }

    static HunterPlayerChestData& Slot(int index) {
        return *Table<HunterPlayerChestData>().tableList()[index];
    }
    static void PutChest(int chestId, int slot) {
        Slot(slot).ChestID = chestId;
        Slot(slot).CurState = 1;
        Table<HunterPlayerChestData>().Update(Table<HunterPlayerChestData>().tableList()[slot]);
    }
    // Returns what the player owns of all that chests can give, according to the file.
    std::string Belongings() {
        Start();
        auto row = Table<HunterPlayerData>().Where();
        std::string belongings =
            ToText(row->HunterCurrency) + " gold, " + ToText(row->HunterDiamond) + " diamonds";
        for (const auto& debris : Table<HunterPlayerWeaponDebrisData>().tableList())
            belongings += ", " + ToText(debris->Count) + " of " + ToText(debris->DebrisID);
        for (const auto& bullet : Table<HunterPlayerBulletData>().tableList())
            belongings += ", " + ToText(bullet->ReleaseNum) + " of " + ToText(bullet->BulletID);
        for (const auto& slot : Table<HunterPlayerChestData>().tableList())
            belongings += ", slot with " + ToText(slot->ChestID);
        return belongings;
    }
    static int CountCards(const Rewards& rewards) {
        int cards = 0;
        for (const HunterChestInfo& reward : rewards) cards += reward.WeaponDebrisCount;
        return cards;
    }
};

TEST_F(ChestTest, HuntsFillFourSlotsAndTheTutorialAlwaysGivesTheFirstKind) {
    Row<HuntingGround>(kGround)->chestDrop = "120103_1";
    EXPECT_EQ(Chests().BattleGetChest(kGround), kFirstChest);
    EXPECT_EQ(CultivateSystem::Instance().hunterGuideSystam->CurChestGuide, ChestGuide::OneEnterMainUI);
    CultivateSystem::Instance().hunterGuideSystam->ChestGuideEnd();
    for (int slot = 1; slot < 4; ++slot) {
        EXPECT_EQ(Chests().BattleGetChest(kGround), 120103);
        EXPECT_EQ(Preferences().Int("NewChestIndex"), slot);
    }
    EXPECT_EQ(Chests().BattleGetChest(kGround), -1);
    Start();
    EXPECT_EQ(Slot(3).ChestID, 120103);
    EXPECT_EQ(Slot(3).CurState, 1);
    PutChest(777, 3); // a chest from a newer version
    Chests().CheckReady();
    EXPECT_EQ(Slot(3).ChestID, kFirstChest);
}

TEST_F(ChestTest, OpensByTheDevicesClockVideosAndDiamonds) {
    double now = 1.9e9;
    Time::SetUnixClock([&now] { return now; });
    PutChest(kBigChest, 0);
    Chests().StartOpenChest(kBigChest, 0);
    Start(); // the chest goes on opening while the game is closed
    now += 28800 - 3600 - 1;
    Chests().StartOpenChest(kBigChest, 0);         // doesn't restart the wait
    Chests().ShortenOpening(kFirstChest, 0, 7200); // this chest isn't in the slot any more
    Chests().CheckReady();
    EXPECT_EQ(Slot(0).CurState, 2);
    Chests().ShortenOpening(kBigChest, 0, 3600);
    now += 1;
    Chests().CheckReady();
    EXPECT_EQ(Slot(0).CurState, 3);

    PutChest(kBigChest, 0);
    Chests().StartOpenChest(kBigChest, 0);
    now -= 86400; // the clock was wrong, and is put right
    Chests().CheckReady();
    now += 28800;
    Chests().CheckReady();
    EXPECT_EQ(Slot(0).CurState, 3);

    const std::pair<int, int> prices[] = {{7200, 21}, {3600, 10}, {334, 1}, {333, 0}, {-5, 0}};
    for (auto [seconds, diamonds] : prices) EXPECT_EQ(Chests().DiamondsToOpen(seconds), diamonds) << seconds;
    PutChest(kBigChest, 1);
    EXPECT_TRUE(Chests().OpenSlot(kBigChest, 1, 86).empty()) << "too few diamonds";
    Hunter().UpdateHunterDiamond(86);
    Rewards rewards = Chests().OpenSlot(kBigChest, 1, 86);
    ASSERT_FALSE(rewards.empty());
    EXPECT_EQ(rewards.back().CurrencyID, "diamond");
    EXPECT_EQ(Hunter().HunterDiamond, rewards.back().CurrencyCount);
    EXPECT_TRUE(Chests().OpenSlot(kBigChest, 1).empty()) << "a second tap";
}

TEST_F(ChestTest, AnEmptySlotIsNeverOpening) {
    Table<HunterPlayerChestData>().Update([](const auto& row) { return row.Index == 2; }, "CurState",
                                          int{HuntingChestSystem::Opening});
    Chests().CheckReady();
    for (const auto& slot : Table<HunterPlayerChestData>().tableList())
        EXPECT_EQ(slot->CurState, HuntingChestSystem::Empty) << slot->Index;
}

TEST_F(ChestTest, GivesTheStatedNumberOfCardsForRiflesOfItsGrounds) {
    Start(KeepKnownRows);
    Hunter().PlayerRank = 0; // without a tier, chests contain no bonus
    Rewards rewards = Chests().OpenChest(kBigChest);
    EXPECT_EQ(CountCards(rewards), 80 + 24 + 14);
    for (const HunterChestInfo& reward : rewards)
        if (reward.AwardType == ChestAwardType::WeaponDebris)
            EXPECT_EQ(Row<HunterWeaponData>(reward.WeaponDebrisID)->unlock_chapter, 1);
    Hunter().PlayerRank = 123;
    EXPECT_EQ(CountCards(Chests().OpenChest(kBigChest)), 120 + 36 + 21);

    Row<HunterWeaponData>(649901)->chestWeight = 0; // leaves one green and one blue rifle
    rewards = Chests().OpenChest(kBigChest);
    EXPECT_EQ(CountCards(rewards), 120 + 36) << "a pool that isn't drawn gives no additional cards";
    EXPECT_EQ(rewards[0].WeaponDebrisID, 629901);
}

TEST_F(ChestTest, IsOpenedCompletelyOrNotAtAll) {
    PutChest(kBigChest, 2);
    Hunter().UpdateHunterDiamond(50);
    const std::string oldBelongings = Belongings();
    int change = 1;
    for (; IsKilledBefore(change, [] { Chests().OpenSlot(kBigChest, 2, 40); }); ++change)
        EXPECT_EQ(Belongings(), oldBelongings) << "killed before change " << change;
    EXPECT_GT(change, 5);
    EXPECT_NE(Belongings(), oldBelongings);
}

TEST_F(ChestTest, ListsRewardsOnceAndInOrder) {
    auto gold = [](int count) {
        return HunterChestInfo{
            .AwardType = ChestAwardType::Currency, .CurrencyID = "gold", .CurrencyCount = count};
    };
    auto cards = [](int id, int count) {
        return HunterChestInfo{
            .AwardType = ChestAwardType::WeaponDebris, .WeaponDebrisID = id, .WeaponDebrisCount = count};
    };
    auto bullets = [](int id, int count) {
        return HunterChestInfo{.AwardType = ChestAwardType::Bullet, .BulletID = id, .BulletCount = count};
    };
    HunterChestInfo diamonds{
        .AwardType = ChestAwardType::Currency, .CurrencyID = "diamond", .CurrencyCount = 1};
    Rewards rewards = Chests().ChestRewardSort(
        Chests().MergeChestData({bullets(5, 1), cards(1, 2), gold(10)},
                                {cards(2, 1), gold(5), diamonds, bullets(5, 3), cards(1, 1)}));
    ASSERT_EQ(rewards.size(), 5u);
    EXPECT_EQ(rewards[0].CurrencyCount, 15);
    EXPECT_EQ(rewards[1].CurrencyID, "diamond");
    EXPECT_EQ(rewards[2].WeaponDebrisID, 2);
    EXPECT_EQ(rewards[3].WeaponDebrisCount, 3);
    EXPECT_EQ(rewards[4].BulletCount, 4);

    Hunter().CurLockChapter = 2;
    using Chest = std::pair<int, int>;
    EXPECT_EQ(Chests().SplitPurchaseItemDataChest("2_3_1|1_5_2|2_3_9|7_7_7"),
              (std::vector<Chest>{{121203, 1}, {120205, 2}}));
    EXPECT_TRUE(Chests().SplitPurchaseItemDataChest("").empty());
}

} // namespace
