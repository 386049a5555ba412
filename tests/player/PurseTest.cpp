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
        Database& file = *DataMgr::Instance().GetSqlConnection(Table<PlayerData>().DbName());
        return HasTable(file, TypeOf<Balance>());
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
    const int64_t hunters = Hunter().HunterGold.ownCount;
    PlayerOtherModes& modes = Modes();
    RoleGold role(7);
    auto lasts = [](auto& good) {
        good.GetObjDirect(5);
        EXPECT_FALSE(good.Spend(6));
        EXPECT_TRUE(good.Spend(5));
        EXPECT_FALSE(good.JudgeEnough(1));
        good.GetObjDirect(3);
    };
    lasts(modes.gold);
    lasts(modes.pvpGold);
    lasts(modes.skillPoint);
    lasts(modes.pumpkin);
    lasts(modes.ThanksgivingDayIntegral);
    lasts(role);
    Start();
    EXPECT_EQ(Modes().gold.OwnCount(), 3);
    EXPECT_EQ(Modes().pvpGold.OwnCount(), 3);
    EXPECT_EQ(Modes().skillPoint.OwnCount(), 3);
    EXPECT_EQ(Modes().pumpkin.count(), 3);
    EXPECT_EQ(Modes().pumpkin.costCount(), 5);
    EXPECT_EQ(Modes().ThanksgivingDayIntegral.count(), 3);
    EXPECT_EQ(RoleGold(7).OwnCount(), 3);
    EXPECT_EQ(Hunter().HunterGold.ownCount, hunters);
}

TEST_F(PurseTest, TheSellerHandlesAMembershipInAGood) {
    Vip vip;
    vip.GetObjDirect(1);
    int got = 0;
    vip.onGetVip.Add([&](int count) { got += count; });
    vip.GetObjDirect(3);
    EXPECT_EQ(got, 3);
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

    const Reward each{5, 1, {7, 8}, 3};
    EXPECT_EQ((2 * each).power, 6);
    EXPECT_TRUE((2 * each).weapon.empty());
    EXPECT_EQ((each + each).weapon, (std::vector{7, 8, 7, 8}));
}

TEST_F(PurseTest, MembershipsLastCalendarMonths) {
    DateTime& end = Player::player->VipTime;
    const std::tuple<DateTime, VipMode, DateTime> cases[] = {
        {DateTime(2101, 1, 31, 12), VipMode::Month, DateTime(2101, 2, 28, 12)},
        {DateTime(2104, 1, 31), VipMode::Month, DateTime(2104, 2, 29)},
        {DateTime(2101, 12, 5), VipMode::Month, DateTime(2102, 1, 5)},
        {DateTime(2104, 2, 29), VipMode::Year, DateTime(2105, 2, 28)},
        {DateTime(2101, 12, 30), VipMode::Week, DateTime(2102, 1, 6)},
    };
    for (const auto& [before, mode, after] : cases) {
        end = before;
        Modes().SetVIPTime(mode);
        EXPECT_EQ(end.ToString(), after.ToString());
    }
    Modes().SetVipInfo(false, VipMode::NoSelect, false);
    Modes().SetVipInfo(true, VipMode::NoSelect, true);
    EXPECT_GT(end, DateTime::Now().AddDays(2)) << "counted from now, not from the zero date";
    EXPECT_EQ(Modes().VipName, "Member27");
}

TEST_F(PurseTest, ExperienceRaisesOneLevelAtATime) {
    Level level(1, 0);
    level.AddExp(150);
    EXPECT_EQ(level.level, 2);
    EXPECT_EQ(level.exp, 50);
    level.AddExp(10000);
    EXPECT_EQ(level.level, 3);
    Level beyond(99, 0), unknown(0, 0);
    EXPECT_EQ(beyond.maxExp, Level(30, 0).maxExp);
    unknown.AddExp(1);
    EXPECT_EQ(unknown.level, 0) << "no row says what the next one takes";
}

TEST_F(PurseTest, ABattlePaysGoldAndExperienceOnceEach) {
    const int exp = Modes().level.exp;
    GameResult result;
    result.MissionReward = 100;
    result.exp = 7;
    result.EarnGoldReward();
    for (int call = 0; call < 2; ++call) {
        result.EarnTotalReward();
        EXPECT_EQ(Modes().gold.OwnCount(), 100);
        EXPECT_EQ(Modes().level.exp, exp + 7);
    }
}

TEST_F(PurseTest, TheEagleEyeHasACooldown) {
    const int clocks = Table<PlayerTimeData>().GetTableLength();
    PlayerSkill skills, again;
    EXPECT_EQ(Table<PlayerTimeData>().GetTableLength(), clocks + 1);
    EXPECT_FALSE(skills.UseSkill(SkillName::EagleEye)) << "the player hasn't learned it yet";

    SkillBase eye(*Row<skill>(1), {});
    eye.isActive = true;
    EXPECT_TRUE(eye.canUse());
    game::Clock::Get(SkillName::EagleEye)->WriteToNow();
    EXPECT_FALSE(eye.canUse());
}

TEST_F(PurseTest, ATalentHasTheValuesOfItsRow) {
    Genius row;
    row.ID = static_cast<int>(TalentName::FalconEye);
    row.type = static_cast<int>(SkillBranch::Partner);
    row.video = "falcon";
    row.cost = 3;
    row.unLock = 2;
    PlayerTimeData used;
    used.time = DateTime::Now();
    TalentSkillBase talent;
    talent.Init(row, nullptr);
    EXPECT_EQ(talent.recordTime, DateTime()) << "it was never used";
    talent.Init(row, &used);
    EXPECT_EQ(talent.recordTime, used.time);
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
