// Balances of other play modes. They are saved from their first change on, and never become negative.
#include "game/campaign/battle/GameResult.h"
#include "game/data/CloudArchive.h"
#include "game/player/PlayerOtherModes.h"
#include "game/spare/player/PlayerSkill.h"
#include "game/time/Clock.h"
#include "tests/player/PlayerTest.h"

using namespace game;

namespace {

struct PurseTest : PlayerTest {
    static PlayerOtherModes& Modes() { return PlayerOtherModes::Instance(); }
    static bool HasBalances() {
        Database& database = *DataMgr::Instance().GetSqlConnection(Table<PlayerData>().DbName());
        return HasTable(database, TypeOf<Balance>());
    }
};

TEST_F(PurseTest, IsCreatedByTheFirstBalanceAndBelongsToTheCloudSave) {
    EXPECT_EQ(Modes().gold.OwnCount(), 0);
    EXPECT_FALSE(Modes().gold.Spend(1));
    Table<Balance>().DeleteAll();
    EXPECT_FALSE(HasBalances());
    EXPECT_EQ(DataMgr::PlayerSql2Json().find("Balance"), std::string::npos);

    // A failed transaction also removes the new table. The row stays in memory, for the next change to write.
    EXPECT_THROW(InTransaction([] {
                     Modes().gold.Earn(70);
                     throw std::runtime_error("broken");
                 }),
                 std::runtime_error);
    EXPECT_FALSE(HasBalances());
    Hunter().UpdateHunterCurrency(1);
    EXPECT_TRUE(HasBalances());
    EXPECT_TRUE(Modes().gold.Spend(20));
    StoredBalance(StoredBalance::kNoAds).SetCount(1);

    const std::string archive = DataMgr::PlayerSql2Json();
    Start();
    EXPECT_EQ(Modes().gold.OwnCount(), 50);
    Modes().gold.Earn(1000);
    ASSERT_TRUE(DataMgr::Json2PlayerSql(archive, true));
    Start();
    EXPECT_EQ(Modes().gold.OwnCount(), 50);
    EXPECT_TRUE(Player::player->UnAdVertising);
}

TEST_F(PurseTest, KeepsItsBalancesAndNeverGoesBelowZero) {
    const int64_t huntersGold = Hunter().HunterGold.ownCount;
    PlayerOtherModes& modes = Modes();
    RoleGold roleGold(7);
    auto earnAndSpend = [](auto& currency) {
        currency.GetObjDirect(5);
        EXPECT_FALSE(currency.Spend(6));
        EXPECT_TRUE(currency.Spend(5));
        EXPECT_FALSE(currency.JudgeEnough(1));
        currency.GetObjDirect(3);
    };
    earnAndSpend(modes.gold);
    earnAndSpend(modes.pvpGold);
    earnAndSpend(modes.skillPoint);
    earnAndSpend(modes.pumpkin);
    earnAndSpend(modes.ThanksgivingDayIntegral);
    earnAndSpend(roleGold);
    Start();
    EXPECT_EQ(Modes().gold.OwnCount(), 3);
    EXPECT_EQ(Modes().pvpGold.OwnCount(), 3);
    EXPECT_EQ(Modes().skillPoint.OwnCount(), 3);
    EXPECT_EQ(Modes().pumpkin.count(), 3);
    EXPECT_EQ(Modes().pumpkin.costCount(), 5);
    EXPECT_EQ(Modes().ThanksgivingDayIntegral.count(), 3);
    EXPECT_EQ(RoleGold(7).OwnCount(), 3);
    EXPECT_EQ(Hunter().HunterGold.ownCount, huntersGold);
}

TEST_F(PurseTest, TheSellerHandlesAMembershipInAGood) {
    Vip vip;
    vip.GetObjDirect(1);
    int receivedCount = 0;
    vip.onGetVip.Add([&](int count) { receivedCount += count; });
    vip.GetObjDirect(3);
    EXPECT_EQ(receivedCount, 3);
}

TEST_F(PurseTest, StaminaIsFilledForItsFullPriceOrNotAtAll) {
    EXPECT_EQ(Modes().energyValue.energyValue, 0);
    EXPECT_EQ(Modes().pvpEnergyValue.energyValue, 6);
    EXPECT_EQ(Modes().gveEnergyValue.energyValue, 10);
    Hunter().UpdateHunterDiamond(30 - Hunter().HunterDiamond);

    EnergyValue& energy = Modes().energyValue;
    EXPECT_TRUE(energy.BuyFullEnergy(PurchaseType::Diamond));
    EXPECT_EQ(energy.energyValue, energy.MaxEnergy());
    EXPECT_EQ(Hunter().HunterDiamond, 10);
    EXPECT_FALSE(energy.BuyFullEnergy(PurchaseType::Diamond)) << "nothing is missing";
    EXPECT_EQ(Hunter().HunterDiamond, 10);
    EXPECT_TRUE(energy.ChangeEnergy(-1));
    EXPECT_TRUE(energy.BuyFullEnergy(PurchaseType::Diamond)) << "one point costs half";
    EXPECT_EQ(Hunter().HunterDiamond, 0);

    EXPECT_EQ(energy.energyTime, TimerMgr::Instance().GetNow()) << "it fell below the maximum";
    EXPECT_FALSE(energy.ChangeEnergy(-6));
    EXPECT_TRUE(energy.ChangeEnergy(-5));
    EXPECT_TRUE(Modes().pvpEnergyValue.ChangeEnergy(-6));
    Start();
    EXPECT_EQ(Modes().energyValue.energyValue, 0);
    EXPECT_EQ(Modes().pvpEnergyValue.energyValue, 0) << "the first six are given once";
}

TEST_F(PurseTest, KeepsTheSeasonPassAndTheHighestPrice) {
    for (int points : {5, 3}) CheckPassScore().GetObjDirect(points);
    Start();
    EXPECT_EQ(CheckPassScore().count(), 8);
    for (const char* price : {"9.99", "10.5", "2"}) Modes().SetMaxPrice(price);
    EXPECT_EQ(Modes().buyMaxPrice, "10.5");

    const Reward reward{5, 1, {7, 8}, 3};
    EXPECT_EQ((2 * reward).power, 6);
    EXPECT_TRUE((2 * reward).weapon.empty());
    EXPECT_EQ((reward + reward).weapon, (std::vector{7, 8, 7, 8}));
}

TEST_F(PurseTest, MembershipsLastCalendarMonths) {
    DateTime& membershipEnd = Player::player->VipTime;
    const std::tuple<DateTime, VipMode, DateTime> cases[] = {
        {DateTime(2101, 1, 31, 12), VipMode::Month, DateTime(2101, 2, 28, 12)},
        {DateTime(2104, 1, 31), VipMode::Month, DateTime(2104, 2, 29)},
        {DateTime(2101, 12, 5), VipMode::Month, DateTime(2102, 1, 5)},
        {DateTime(2104, 2, 29), VipMode::Year, DateTime(2105, 2, 28)},
        {DateTime(2101, 12, 30), VipMode::Week, DateTime(2102, 1, 6)},
    };
    for (const auto& [oldEnd, mode, newEnd] : cases) {
        membershipEnd = oldEnd;
        Modes().SetVIPTime(mode);
        EXPECT_EQ(membershipEnd.ToString(), newEnd.ToString());
    }
    Modes().SetVipInfo(false, VipMode::NoSelect, false);
    Modes().SetVipInfo(true, VipMode::NoSelect, true);
    EXPECT_GT(membershipEnd, DateTime::Now().AddDays(2)) << "counted from now, not from the zero date";
    EXPECT_EQ(Modes().VipName, "Member27");
}

TEST_F(PurseTest, ExperienceRaisesOneLevelAtATime) {
    Level level(1, 0);
    level.AddExp(150);
    EXPECT_EQ(level.level, 2);
    EXPECT_EQ(level.exp, 50);
    level.AddExp(10000);
    EXPECT_EQ(level.level, 3);
    Level levelAboveLast(99, 0), unknownLevel(0, 0);
    EXPECT_EQ(levelAboveLast.maxExp, Level(30, 0).maxExp);
    unknownLevel.AddExp(1);
    EXPECT_EQ(unknownLevel.level, 0) << "no row says what the next one takes";
}

TEST_F(PurseTest, ABattlePaysGoldAndExperienceOnceEach) {
    const int oldExp = Modes().level.exp;
    GameResult result;
    result.MissionReward = 100;
    result.exp = 7;
    result.EarnGoldReward();
    for (int call = 0; call < 2; ++call) {
        result.EarnTotalReward();
        EXPECT_EQ(Modes().gold.OwnCount(), 100);
        EXPECT_EQ(Modes().level.exp, oldExp + 7);
    }
}

TEST_F(PurseTest, TheEagleEyeHasACooldown) {
    const int oldClockCount = Table<PlayerTimeData>().GetTableLength();
    PlayerSkill skills, skillsAgain;
    EXPECT_EQ(Table<PlayerTimeData>().GetTableLength(), oldClockCount + 1);
    EXPECT_FALSE(skills.UseSkill(SkillName::EagleEye)) << "the player hasn't learned it yet";

    SkillBase eagleEye(*Row<skill>(1), {});
    eagleEye.isActive = true;
    EXPECT_TRUE(eagleEye.canUse());
    game::Clock::Get(SkillName::EagleEye)->WriteToNow();
    EXPECT_FALSE(eagleEye.canUse());
}

TEST_F(PurseTest, ATalentHasTheValuesOfItsRow) {
    Genius row;
    row.ID = static_cast<int>(TalentName::FalconEye);
    row.type = static_cast<int>(SkillBranch::Partner);
    row.video = "falcon";
    row.cost = 3;
    row.unLock = 2;
    PlayerTimeData timeRow;
    timeRow.time = DateTime::Now();
    TalentSkillBase talent;
    talent.Init(row, nullptr);
    EXPECT_EQ(talent.recordTime, DateTime()) << "it was never used";
    talent.Init(row, &timeRow);
    EXPECT_EQ(talent.recordTime, timeRow.time);
    EXPECT_EQ(talent.id, TalentName::FalconEye);
    EXPECT_EQ(talent.type, SkillBranch::Partner);
    EXPECT_EQ(talent.video, "falcon.mp4");
    EXPECT_EQ(talent.skillPrice, 3);
    EXPECT_EQ(talent.unlockChapter, 2);
    EXPECT_FALSE(talent.canUse());
    talent.isActive = true;
    EXPECT_TRUE(talent.canUse() && talent.UseSkill());
}

TEST_F(PurseTest, CountsTheMatchesOfADay) {
    Modes().SetThisDayFinishNum("", "PVPCompleteInfo");
    Modes().SetThisDayFinishNum(Modes().PVPCompleteInfo, "PVPCompleteInfo");
    EXPECT_TRUE(Modes().PVPCompleteInfo.ends_with("|2"));
    Modes().SetThisDayFinishNum("123|9", "PVPCompleteInfo");
    EXPECT_TRUE(Modes().PVPCompleteInfo.ends_with("|1")) << "of another day";
    Modes().SetThisDayFinishNum("", "UID");
}

} // namespace
