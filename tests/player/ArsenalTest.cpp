#include "engine/base/Log.h"
#include "game/player/PlayerEvents.h"
#include "game/player/PlayerOtherModes.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/player/weapons/WeaponPartInfo.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/ui/windows/UIGameData.h"
#include "game/world/role/Buff.h"
#include "tests/player/PlayerTest.h"

using namespace game;

namespace {

constexpr int kFirstRifle = HunterWeaponSystem::kBaseRifle, kSecondRifle = 629901;
constexpr int kBaseBullet = HunterBulletSystem::kBaseBullet, kLimitedBullet = 220201;

struct ArsenalTest : PlayerTest {
    static void SetDebris(int rifleId, int count) {
        Rifles().UpdateHunterWeaponDebris(rifleId, count - Rifles().WeaponDebirsDic[rifleId]);
    }
    static int BulletCount(int bulletId) {
        auto stock = Bullets().GetBullet(bulletId)->hunterPlayerBulletData;
        return stock ? stock->ReleaseNum : -1;
    }
};

// ---- Rifles ----

TEST_F(ArsenalTest, InvalidRowsAreDroppedAndTheGameStarts) {
    Table<HunterPlayerWeaponData>().Insert(HunterPlayerWeaponData{{}, kSecondRifle, -1});
    Hunter().UpdateHunterCurrency(41);
    const int64_t gold = Table<HunterPlayerData>().Where()->HunterCurrency;
    ASSERT_TRUE(DataMgr::Json2PlayerSql(DataMgr::PlayerSql2Json(), true));
    Start();
    EXPECT_EQ(Rifles().GetOwnWeaponList(), std::vector{kFirstRifle});
    EXPECT_EQ(Table<HunterPlayerData>().Where()->HunterCurrency, gold);

    // With a second row, the player has got beyond the first mission of the campaign. For such players, the
    // game fills only the empty tables that it can't start without, such as `HunterPlayerData`.
    Table<PlayerProgressData>().Insert(PlayerProgressData());
    Table<HunterPlayerData>().DeleteAll();
    Start();
    EXPECT_EQ(Table<HunterPlayerData>().GetTableLength(), 1);
}

TEST_F(ArsenalTest, RifleUnlocksWithTheLastFragment) {
    int neededFragments = Rifles().GetWeaponUpdateCoust(kSecondRifle, 1);
    EventCounter refreshCount(ConstKey::Event_HunterWeaponUnlockRefreshUI);
    SetDebris(kSecondRifle, neededFragments - 1);
    Rifles().HunterUnlockWeapon(kSecondRifle);
    EXPECT_FALSE(Rifles().IsHaveWeapon(kSecondRifle));
    EXPECT_FALSE(Rifles().WeaponIsLevelUp(kSecondRifle));
    Rifles().UpdateHunterWeaponDebris(kSecondRifle, 1);
    EXPECT_TRUE(Rifles().WeaponIsLevelUp(kSecondRifle));
    Rifles().HunterUnlockWeapon(kSecondRifle);
    Rifles().HunterUnlockWeapon(kSecondRifle);
    EXPECT_EQ(refreshCount, 3) << "windows refresh in any case";
    Start();
    HunterWeaponInfo& rifle = *Rifles().GetWeapon(kSecondRifle);
    EXPECT_TRUE(rifle.IsOwner);
    EXPECT_EQ(rifle.Level, 1);
    EXPECT_EQ(rifle.DebrisCount, 0);
    EXPECT_EQ(Rifles().GetOwnWeaponList(), (std::vector<int>{kFirstRifle, kSecondRifle}));
}

TEST_F(ArsenalTest, LevelUpTakesFragmentsAndGoldAndStrengthensTheRifle) {
    SetDebris(kSecondRifle, 1000);
    Rifles().HunterUnlockWeapon(kSecondRifle);
    HunterWeaponInfo& rifle = *Rifles().GetWeapon(kSecondRifle);
    int oldPower = rifle.Power, oldFragments = Rifles().WeaponDebirsDic[kSecondRifle];
    EventCounter levelUpCount(ConstKey::Event_HunterWeaponLevelUp);
    Rifles().HunterWeaponLevelUp(kSecondRifle, 30, 200);
    EXPECT_EQ(levelUpCount, 1);
    EXPECT_GT(rifle.Power, oldPower);
    EXPECT_EQ(rifle.HunterWeaponUpgrade->level, 2);
    Start();
    EXPECT_EQ(Rifles().GetWeapon(kSecondRifle)->Level, 2);
    EXPECT_EQ(Rifles().WeaponDebirsDic[kSecondRifle], oldFragments - 30);
    EXPECT_EQ(Hunter().HunterGold.ownCount, 300);
}

// The windows show the values of each level, but the hunt uses those of the rifle. They must be equal.
TEST_F(ArsenalTest, AimTimeAndSlowMotionAreAsShown) {
    for (const auto& level : Table<HunterWeaponUpgrade>().tableList()) {
        const auto rifle = Row<HunterWeaponData>(level->weaponId);
        EXPECT_EQ(level->openTime, rifle->openTime) << rifle->ID << ", level " << level->level;
        EXPECT_EQ(level->bulletTime, rifle->bulletTime) << rifle->ID << ", level " << level->level;
    }
}

TEST_F(ArsenalTest, BoughtRifleCostsItsPrice) {
    Hunter().UpdateHunterCurrency(1'000'000);
    Rifles().SelectWeapon(kSecondRifle);
    int64_t goldLeft = Rifles().IsEnoughHunterGold();
    EXPECT_LT(goldLeft, Hunter().HunterGold.ownCount);
    Rifles().currShowWeapon->BuyWeapon();
    Rifles().currShowWeapon->BuyWeapon(); // tapped twice
    Start();
    EXPECT_EQ(Hunter().HunterGold.ownCount, goldLeft);
    EXPECT_EQ(Rifles().GetWeapon(kSecondRifle)->Level, 1);
}

TEST_F(ArsenalTest, ListenersFindTheNewRifleEquipped) {
    HunterWeaponInfo* equippedRifle = nullptr;
    EventCenter::GetEvent(ConstKey::Event_HunterWeaponEquip)->Register([&](Ref<HunterWeaponInfo> rifle) {
        equippedRifle = Rifles().currentWeapon;
        EXPECT_EQ(rifle.Get(), equippedRifle);
    });
    Rifles().EquipWeapon(kSecondRifle);
    EXPECT_EQ(equippedRifle, Rifles().GetWeapon(kSecondRifle));
    EXPECT_FALSE(Rifles().GetWeapon(kFirstRifle)->IsEquip);
    Rifles().EquipWeapon(12345);
    EXPECT_EQ(Rifles().currentWeapon, equippedRifle) << "an unknown rifle can't be equipped";
    Start();
    EXPECT_EQ(Rifles().currentWeapon->WeaponId, kSecondRifle);
    EXPECT_TRUE(Rifles().currentWeapon->IsEquip);
}

TEST_F(ArsenalTest, GearThatTheTablesNoLongerHaveIsReplacedAndTheRestIsKept) {
    Hunter().UpdateHunterScore(77, false);
    auto setUnknownGear = [] {
        Table<HunterPlayerData>().UpdateAll(nullptr, {"EquipWeapon", "EquipBullet"}, {111, 222});
        Table<PlayerData>().Update(nullptr, "HeadImage", "touxiang_gone");
        Table<HunterPlayerWeaponData>().Update(nullptr, "Level", 99);
    };
    Start(setUnknownGear);
    EXPECT_EQ(Rifles().currentWeapon, Rifles().GetWeapon(kFirstRifle));
    EXPECT_TRUE(Rifles().currentWeapon->IsEquip);
    ASSERT_TRUE(Rifles().currentWeapon->HunterWeaponUpgrade) << "of the highest level there is";
    EXPECT_GT(Rifles().currentWeapon->Power, 0);
    EXPECT_EQ(Bullets().currentBullet, Bullets().GetBullet(kBaseBullet));
    EXPECT_EQ(Player::player->HeadImage, "touxiang_001");
    EXPECT_EQ(Hunter().HunterScore, 77);
    EXPECT_EQ(Hunter().HunterGold.ownCount, 500);
    EXPECT_EQ(Table<HunterPlayerData>().Where()->EquipWeapon, 111)
        << "it may come back with the next version";
}

static void MakeOlderProfile(int version) { // older versions have only three grounds
    Table<PlayerData>().Update(nullptr, "UserVersion", version);
    Table<HunterPlayerChapterData>().Delete([](const auto& row) { return row.ChapterID == 4; });
}

TEST_F(ArsenalTest, AnOlderProfileKeepsItsStrength) {
    constexpr int kOlderVersion = 100; // version 1.0.0, in which rifles had other levels
    const std::tuple<int, int, int> rifles[] = {
        {kSecondRifle, 8, 1630}, {639901, 5, 1640}, {649901, 6, 2120}};
    for (auto [rifle, level, power] : rifles)
        Table<HunterPlayerWeaponData>().Insert(HunterPlayerWeaponData{{}, rifle, level});
    Table<HunterPlayerChapterData>().Update([](const auto& row) { return row.ChapterID == 1; }, "Score", 150);
    MakeOlderProfile(kOlderVersion);
    for (int start = 0; start < 2; ++start) {
        Start();
        for (auto [rifle, level, power] : rifles) EXPECT_EQ(Rifles().GetWeapon(rifle)->Power, power) << rifle;
        EXPECT_EQ(Hunter().HunterPlayerChapterDatas[0]->Score, Row<HuntingGround>(1)->MaxScore);
        // The maximum may be lowered in any version.
        Table<HunterPlayerChapterData>().Update(nullptr, "Score", 5000);
    }
}

TEST_F(ArsenalTest, RiflesStayAsStrongWhenTheirLevelsGetSmaller) {
    constexpr int kOlderVersion = 110, kPowerStep = 40;
    const std::tuple<int, int, int> rifles[] = {{659901, 3, 1970}, {659901, 6, 2385}, {659902, 13, 3350}};
    for (auto [rifle, level, power] : rifles) {
        Table<HunterPlayerWeaponData>().Insert(HunterPlayerWeaponData{{}, rifle, level});
        MakeOlderProfile(kOlderVersion);
        Start();
        const int newPower = Rifles().GetWeapon(rifle)->Power;
        EXPECT_GE(newPower, power) << rifle;
        if (Rifles().GetWeapon(rifle)->Level > 1) EXPECT_LT(newPower, power + kPowerStep) << rifle;
        Table<PlayerData>().Update(nullptr, "UserVersion", kOlderVersion);
        Start();
        EXPECT_EQ(Rifles().GetWeapon(rifle)->Power, newPower) << "an older version ran in between";
        Table<HunterPlayerWeaponData>().Delete([&](const auto& row) { return row.WeaponID == rifle; });
    }
}

TEST_F(ArsenalTest, RifleWithoutItsRowsIsLeftOut) {
    LogCapture log;
    Start([] {
        std::erase_if(Table<WeaponData>().tableList(), [](auto& row) { return row->ID == kSecondRifle; });
    });
    EXPECT_FALSE(Rifles().GetWeapon(kSecondRifle));
    EXPECT_TRUE(Rifles().GetWeapon(kFirstRifle));
    EXPECT_NE(log.Text().find(std::to_string(kSecondRifle)), std::string::npos) << log.Text();
}

// ---- Bullets ----

TEST_F(ArsenalTest, TheBaseBulletsAreEquippedAfterTheLastOneOfAKind) {
    EventCounter usedUpCount(ConstKey::Event_HunterBulletNotEnough);
    EXPECT_FALSE(Bullets().ChangeBulletNum(kLimitedBullet, -1));
    EXPECT_TRUE(Bullets().ChangeBulletNum(kLimitedBullet, 2));
    Bullets().EquipBullet(kLimitedBullet);
    EXPECT_FALSE(Bullets().ChangeBulletNum(kLimitedBullet, -3));
    EXPECT_TRUE(Bullets().ChangeBulletNum(kLimitedBullet, -1));
    Bullets().ChangeBaseBullet(*Bullets().currentBullet);
    EXPECT_EQ(Bullets().currentBullet->BulletId, kLimitedBullet);
    EXPECT_EQ(usedUpCount, 0);

    EXPECT_TRUE(Bullets().ChangeBulletNum(kLimitedBullet, -1));
    EXPECT_EQ(usedUpCount, 1);
    Bullets().ChangeBaseBullet(*Bullets().currentBullet);
    EXPECT_EQ(Bullets().currentBullet->BulletId, kBaseBullet);
    EXPECT_FALSE(Bullets().IsHaveBullet(kLimitedBullet));
    LogCapture log; // there are no windows here, but the log names each one that should open
    Bullets().ChangeBaseBullet(*Bullets().currentBullet);
    EXPECT_TRUE(log.Has("HunterBulletInfoView")) << "the player hasn't been told yet";
    log.Clear();
    EXPECT_TRUE(Bullets().ChangeBulletNum(kLimitedBullet, 4));
    Bullets().ChangeBaseBullet(*Bullets().currentBullet);
    EXPECT_FALSE(log.Has("HunterBulletInfoView")) << "the player has new ones";
    Start();
    EXPECT_EQ(Bullets().currentBullet->BulletId, kBaseBullet);
    EXPECT_EQ(BulletCount(kLimitedBullet), 4);
}

TEST_F(ArsenalTest, BulletNumbersHaveTheirLimits) {
    int oldCount = BulletCount(kBaseBullet);
    EXPECT_TRUE(Bullets().ChangeBulletNum(kBaseBullet, -1));
    EXPECT_EQ(BulletCount(kBaseBullet), oldCount) << "never used up";
    EXPECT_FALSE(Bullets().ChangeBulletNum(kBaseBullet, 0));
    EXPECT_FALSE(Bullets().ChangeBulletNum(12345, 1));
    Bullets().ChangeBulletNum(kLimitedBullet, INT32_MAX - 5);
    Bullets().ChangeBulletNum(kLimitedBullet, 4);
    EXPECT_EQ(BulletCount(kLimitedBullet), INT32_MAX - 1);
    Bullets().ChangeBulletNum(kLimitedBullet, INT32_MAX);
    EXPECT_EQ(BulletCount(kLimitedBullet), INT32_MAX - 1);
}

TEST_F(ArsenalTest, BulletListsOfGoodsAreRead) {
    using Bag = std::map<int, int>;
    EXPECT_EQ(HunterBulletSystem::SplitPurchaseItemDataBullet(""), Bag());
    EXPECT_EQ(HunterBulletSystem::SplitPurchaseItemDataBullet("220101_3|220201_x|220101_7|5_5"),
              (Bag{{kBaseBullet, 3}, {kLimitedBullet, 0}}));
}

// ---- General weapons (`WeaponInfo`) ----

constexpr int kBow = 130101; // has parts

struct WeaponPartsTest : ArsenalTest {
    static WeaponSystem& Weapons() { return *CultivateSystem::Instance().weaponSystem; }
    static std::shared_ptr<WeaponPartInfo> BodyPart() {
        return Weapons().GetWeapon(kBow)->partInfo.at(WeaponPartName::Body);
    }
    static PlayerWeaponPartData& BodyRow() {
        return *Table<PlayerWeaponPartData>().Where([](const PlayerWeaponPartData& row) {
            return row.weaponID == kBow && row.partType == static_cast<int>(WeaponPartName::Body);
        });
    }
};

TEST_F(WeaponPartsTest, LevelsBeyondTheTableAreComputed) {
    Start([] {
        auto constants = Row<Constant>(13);
        constants->value1 = "1_0.5_0";
        constants->value2 = "0_1_0_2.5";
        constants->value3 = "1_0_0_10";
        constants->value4 = "0.5";
    });
    WeaponInfo& bow = *Weapons().GetWeapon(kBow);
    bow.weaponData->breakChapter = 3;
    bow.weaponData->breakCost = 1.5f;
    EXPECT_EQ(Weapons().GetBreakLevelValue(1, 1), 3) << "halves go up";
    EXPECT_EQ(Weapons().GetBreakLevelValue(10, 2), 15);
    EXPECT_EQ(Weapons().GetBreakLevelCostTimeValue(0), 3);
    EXPECT_EQ(Weapons().GetBreakLevelCostValue(2, bow), 54);
}

TEST_F(WeaponPartsTest, PropertiesAddUpOverThePartsAndHaveTheirOwnMaximum) {
    Start([] {
        for (auto& part : Table<WeaponPartData>().tableList()) part->maxArrow = 1, part->reloadTime = -0.1f;
        auto row = Row<WeaponData>(kBow);
        row->maxArrow = 2, row->max_maxArrow = 10;
        row->reloadTime = 1.5f, row->max_reloadTime = 1;
        row->zoom = 4, row->max_zoom = 8;
    });
    WeaponInfo& bow = *Weapons().GetWeapon(kBow);
    auto partCount = static_cast<int>(bow.partInfo.size());
    EXPECT_GT(partCount, 0);
    EXPECT_EQ(bow.GetMaxArrow(), 2 + partCount);
    EXPECT_NEAR(bow.GetReloadTime(), 1.5 - 0.1 * partCount, 1e-5);
    using Extension = WeaponPropertyExtension;
    EXPECT_EQ(Extension::GetWeaponPropertyBaseValue(bow, WeaponPropertyType::MaxArrow), 2);
    EXPECT_EQ(Extension::GetWeaponPropertyMaxValue(bow, WeaponPropertyType::MaxArrow), 10);
    EXPECT_EQ(Extension::GetWeaponPropertyMaxValue(bow, WeaponPropertyType::ReloadTime), 1);
    EXPECT_EQ(Extension::GetWeaponPropertyMaxValue(bow, WeaponPropertyType::Zoom), 8);
}

TEST_F(WeaponPartsTest, APartTakesTimeUnlessThePlayerPaysDiamonds) {
    auto nextLevel = BodyPart()->nextLevel();
    double waitSeconds = nextLevel->CheckTime() * 60;
    PlayerOtherModes::Instance().gold.SetData(300);
    Weapons().GetWeapon(kBow)->UpdatePart(WeaponPartName::Body, PurchaseType::Gold);
    EXPECT_EQ(PlayerOtherModes::Instance().gold.OwnCount(), 300 - nextLevel->UpdateCost(PurchaseType::Gold));
    EXPECT_EQ(Hunter().HunterGold.ownCount, 500) << "the hunt's gold doesn't change";
    EXPECT_NEAR(BodyPart()->remainLevelUpTime, waitSeconds, 1) << "the fitted part has the remaining time";

    Start();
    device.runtime->Step();
    nextLevel = BodyPart()->nextLevel();
    EXPECT_NEAR(nextLevel->remainLevelUpTime, waitSeconds, 10);
    EXPECT_EQ(nextLevel->GetUpdatePrice(), 1);
    Hunter().UpdateHunterDiamond(5 - Hunter().HunterDiamond);
    nextLevel->BuyUpdateRemoveTimer();
    EXPECT_EQ(Hunter().HunterDiamond, 4);
    EXPECT_EQ(BodyPart(), nextLevel);
    EXPECT_EQ(BodyRow().level, nextLevel->level);
    EXPECT_EQ(BodyRow().levelUpTime, DateTime());
}

TEST_F(WeaponPartsTest, PartThatBecameReadyWhileTheGameWasClosedIsFitted) {
    int oldLevel = BodyRow().level;
    Start([] { BodyRow().levelUpTime = DateTime::FromUnix(1'000'000'000); });
    device.runtime->Step();
    EXPECT_EQ(BodyPart()->level, oldLevel + 1);
    EXPECT_EQ(BodyRow().level, oldLevel + 1);
    EXPECT_EQ(BodyRow().levelUpTime, DateTime());
}

TEST_F(WeaponPartsTest, AMembersWaitIsReadFromTheirRows) {
    Start([] { BodyRow().levelUpTime = DateTime::FromUnix(4'000'000'000); });
    Weapons().GetWeapon(kBow)->owenState = OwnState::Owend;
    EventCenter::Dispatch(ConstKey::Event_VIPChange);
    EXPECT_EQ(BodyPart()->levelTime, DateTime()) << "the player isn't a member";
    Player::player->isVipLocal = true;
    EventCenter::Dispatch(ConstKey::Event_VIPChange);
    EXPECT_EQ(BodyPart()->levelTime, DateTime::FromUnix(4'000'000'000));
}

TEST_F(WeaponPartsTest, AnEventsPointsPayTheScoreOfTheWeaponThatIsBought) {
    WeaponInfo& bow = *Weapons().GetWeapon(kBow);
    bow.owenState = OwnState::NoOwend;
    bow.weaponData->score = 30;
    auto& points = PlayerOtherModes::Instance().ThanksgivingDayIntegral;
    points.Add(50 - points.count());
    EXPECT_TRUE(bow.BuyGood(PurchaseType::ThankIntegral, 1));
    EXPECT_EQ(bow.owenState, OwnState::Owend);
    EXPECT_EQ(points.count(), 20);
    bow.owenState = OwnState::NoOwend;
    EXPECT_FALSE(bow.BuyGood(PurchaseType::ThankIntegral, 1));
    EXPECT_EQ(points.count(), 20);

    IGameIap& product = bow; // as the phone's store sees it
    product.BuyCallBack(false);
    EXPECT_EQ(bow.owenState, OwnState::NoOwend);
    product.BuyCallBack(true);
    EXPECT_EQ(bow.owenState, OwnState::Owend);
}

TEST_F(WeaponPartsTest, AWeaponWithoutARowHasOnlyItsOwnValues) {
    WeaponInfo testWeapon(Weapons(), kBow, "trial", WeaponType::Rifle, {.damage = 40, .maxArrow = 8});
    EXPECT_EQ(testWeapon.GetDamage(), 40);
    EXPECT_EQ(testWeapon.GetMaxArrow(), 8);
    EXPECT_TRUE(testWeapon.SelfPartData.empty());
    testWeapon.SetBulletTimeBuff(BuffID::FalconEye, 0.5f);
    testWeapon.SetBulletTimeBuff(BuffID::HoldBreath, 0.2f);
    EXPECT_FLOAT_EQ(testWeapon.GetBullteTime(), 0.4f);
    testWeapon.RemoveBulletTimeBuff(BuffID::FalconEye);
    EXPECT_FLOAT_EQ(testWeapon.GetBullteTime(), 0.8f);
}

} // namespace
