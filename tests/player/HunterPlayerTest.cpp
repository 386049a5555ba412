#include "game/player/PlayerEvents.h"
#include "tests/player/PlayerTest.h"

using namespace game;

namespace {

struct HunterPlayerTest : PlayerTest {
    static void SetGrounds(const std::vector<int>& unlockScores) {
        auto& grounds = Table<HuntingGround>().tableList();
        grounds.clear();
        for (int score : unlockScores) {
            auto& ground = grounds.emplace_back(std::make_shared<HuntingGround>());
            ground->ID = static_cast<int>(grounds.size());
            ground->UnlockScore = score;
            ground->MaxScore = 1000;
        }
    }
    static int GroundScore(int groundId) {
        return Table<HunterPlayerChapterData>()
            .Where([groundId](const HunterPlayerChapterData& row) { return row.ChapterID == groundId; })
            ->Score;
    }
};

TEST_F(HunterPlayerTest, ScoreOpensAndClosesGroundsAndStopsAtZero) {
    Start([] { SetGrounds({10, 100, 300}); });
    EXPECT_EQ(Hunter().CurLockChapter, 1) << "below the first threshold the stored number stays";
    EventCounter scoreChanges(ConstKey::Event_Hunt_Score);
    Hunter().UpdateHunterScore(120, false);
    Hunter().CheckLockChapter();
    EXPECT_EQ(Hunter().CurLockChapter, 2);

    Start([] { SetGrounds({10, 100, 300}); });
    EXPECT_EQ(Hunter().HunterScore, 120);
    Hunter().UpdateHunterScore(-70, true);
    Hunter().CheckLockChapter();
    EXPECT_EQ(Hunter().CurLockChapter, 1);
    Hunter().UpdateHunterScore(-70, false);
    EXPECT_EQ(Table<HunterPlayerData>().Where()->HunterScore, 0);
    EXPECT_EQ(scoreChanges, 1) << "only the first run has this listener";
}

TEST_F(HunterPlayerTest, GroundOfALaterVersionStartsAtZeroAndTheOthersKeepTheirScore) {
    device.Start();
    Table<HunterPlayerChapterData>().DeleteAll();
    Start([] { SetGrounds({0, 100}); });
    Hunter().UpdateHunterChapterScore(2, 40, false);
    Start([] { SetGrounds({0, 100, 200}); });
    Hunter().UpdateHunterChapterScore(3, 15, false);
    Hunter().UpdateHunterChapterScore(1, -5, false);
    Hunter().UpdateHunterChapterScore(99, 5, false);
    Start();
    EXPECT_EQ(GroundScore(1), 0);
    EXPECT_EQ(GroundScore(2), 40);
    EXPECT_EQ(GroundScore(3), 15);
}

TEST_F(HunterPlayerTest, MissionRemembersItsLastElevenHunts) {
    constexpr int kMission = 10001;
    auto missionRecord = [] {
        return *Table<HunterPlayerLevelScoreData>().Where(
            [](const HunterPlayerLevelScoreData& row) { return row.MissionID == kMission; });
    };
    Hunter().UpdateHunterPlayerLevelScoreDatas(kMission, 500, true);
    EXPECT_EQ(missionRecord().ScoreRate, 500);
    EXPECT_EQ(missionRecord().WinRate, 1);
    EXPECT_EQ(missionRecord().WinningStreak, 1);

    for (int hunt = 1; hunt <= 11; ++hunt)
        Hunter().UpdateHunterPlayerLevelScoreDatas(kMission, hunt * 10, hunt != 8);
    Hunter().UpdateHunterPlayerLevelScoreDatas(10002, 1, true);
    Start();
    EXPECT_EQ(missionRecord().Scores, "10_20_30_40_50_60_70_80_90_100_110");
    EXPECT_FLOAT_EQ(missionRecord().ScoreRate, 60);
    EXPECT_EQ(missionRecord().Results, "1_1_1_1_1_1_1_0_1_1_1");
    EXPECT_FLOAT_EQ(missionRecord().WinRate, 10 / 11.0f);
    EXPECT_EQ(missionRecord().WinningStreak, 3);
    EXPECT_EQ(Hunter().HunterWinningStreak, 4) << "over all missions";
    EXPECT_EQ(Hunter().MaxBattleWS, 8);
}

TEST_F(HunterPlayerTest, RatesFollowTheirCounts) {
    Hunter().UpdatePlayerShowData(E_PlayerShowData::BattleCount, 4);
    EXPECT_EQ(Hunter().BattleWinRate, 0);
    Hunter().UpdatePlayerShowData(E_PlayerShowData::BattleWinCount, 3);
    Hunter().UpdatePlayerShowData(E_PlayerShowData::BattleCount, 1);
    Hunter().UpdatePlayerShowData(E_PlayerShowData::PerfectKillCount, 1); // reported before the kill itself
    EXPECT_EQ(Hunter().PerfectKillRate, 0);
    Hunter().UpdatePlayerShowData(E_PlayerShowData::KillPreyCount, 2);
    Start();
    EXPECT_FLOAT_EQ(Hunter().BattleWinRate, 0.6f);
    EXPECT_FLOAT_EQ(Hunter().PerfectKillRate, 0.5f);
}

TEST_F(HunterPlayerTest, NewSeasonForgetsTheOldScore) {
    Hunter().UpdateRankScore(250);
    // In this tier, there are no simulated hunters who would change the player's place in the list.
    Hunter().UpdatePlayerRankData({110, 7, 0});
    Hunter().UpdateRankScore(30);
    Hunter().UpdatePlayerRanking(12);
    Start();
    EXPECT_EQ(Hunter().PlayerRank, 110);
    EXPECT_EQ(Hunter().PlayerRankSeason, 7);
    EXPECT_EQ(Hunter().PlayerRankScore, 30);
    EXPECT_EQ(Hunter().LastPlayerRanking, 12);
}

TEST_F(HunterPlayerTest, GoldIsSpentToTheLastCoinAndNoFurther) {
    Hunter().HunterGold.GetObjDirect(100);
    EXPECT_FALSE(Hunter().HunterGold.Spend(601));
    EXPECT_TRUE(Hunter().HunterGold.Spend(600));
    Start();
    EXPECT_EQ(Hunter().HunterGold.ownCount, 0);
    EXPECT_EQ(Hunter().AccumulativeGold, 600) << "spending doesn't reduce it";
}

TEST_F(HunterPlayerTest, NewDiamondsGoToTheHuntAndTheOlderBalanceIsSpent) {
    Start([] { Table<PlayerData>().Update(nullptr, "diamond", 5); });
    Diamond& diamond = Player::player->diamond;
    diamond.GetObjDirect(10);
    EXPECT_FALSE(diamond.Spend(6));
    EXPECT_TRUE(diamond.Spend(5));
    Start();
    EXPECT_EQ(Hunter().HunterDiamond, 10);
    EXPECT_EQ(Player::player->diamond.ownCount, 0);
}

TEST_F(HunterPlayerTest, OnlyTheLatestFailedSpendIsTriedAgain) {
    int firstRetries = 0, secondRetries = 0;
    EXPECT_FALSE(Hunter().HunterGold.Spend(501, [&] { ++firstRetries; }));
    EXPECT_FALSE(Hunter().HunterGold.Spend(502, [&] { ++secondRetries; }));
    EventCenter::Dispatch(ConstKey::Event_PopRewardEnd);
    EXPECT_EQ(firstRetries, 0);
    EXPECT_EQ(secondRetries, 1);
}

} // namespace
