// Tests how well the rival is meant to play (`MatchOutcome`), and a match's stake and prize. If the game
// is killed while it books them, either all changes are saved or none.
#include <set>

#include "game/battle/BattleHuntController.h"
#include "game/battle/Settlement.h"
#include "game/hud/RobotChat.h"
#include "game/hud/panels/MatchOutcome.h"
#include "game/hud/results/RoundScores.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/progression/tasks/TaskRules.h"
#include "tests/player/PlayerTest.h"

using namespace game;

namespace {

TEST(MatchOutcome, DependsOnPastResultsRifleAndChance) {
    HuntingGround ground;
    ground.winRateM = 0.5f, ground.winRateN = 10, ground.power = 1000;
    HunterPlayerLevelScoreData record;
    record.WinRate = 0.6f, record.WinningStreak = 5, record.ScoreRate = 84.5f;
    const struct {
        int damage;
        float bullet;
        int draw;
        bool robotWins;
    } matches[] = {{1500, 0, 50, false},    {1500, 0, 51, true},   {0, 0, 1, true},
                   {-1500, 0, 1, true},     {2000, 0, 100, false}, {1500, -1, 1, true},
                   {1500, 0.2f, 60, false}, {1500, 0.2f, 61, true}};
    for (const auto& [damage, bullet, draw, robotWins] : matches) {
        MatchOutcome outcome = MatchOutcome::Decide(ground, &record, {bullet, damage}, draw);
        EXPECT_EQ(outcome.robotWins, robotWins) << damage << " " << bullet << " " << draw;
        EXPECT_EQ(outcome.score, 84); // 84.5 is rounded to the even number
    }
    for (int draw : {80, 81}) // without earlier matches, only chance decides
        EXPECT_EQ(MatchOutcome::Decide(ground, nullptr, {0, 0}, draw).robotWins, draw == 81);
}

TEST(RobotChat, DependsOnWhoShotAndHowFriendlyTheRivalIs) {
    auto mood = [](int friendly, bool isPlayer, float ring) {
        auto found =
            RobotChat::Mood(static_cast<E_AIFriendly>(friendly), {E_AIChatState::Ring, isPlayer, ring});
        return found ? ToText(*found) : "";
    };
    const char* expected[5][4] = {{"Good", "", "Good", ""},
                                  {"", "", "Good", ""},
                                  {"", "", "Encourage", "Encourage"},
                                  {"Provoke", "Anger", "", ""},
                                  {"Provoke", "Anger", "Anger", "Provoke"}};
    for (int friendly = 0; friendly < 5; ++friendly) {
        for (int i = 0; i < 4; ++i)
            EXPECT_EQ(mood(friendly, i < 2, i % 2 ? 5.9f : 9.1f), expected[friendly][i])
                << friendly << " " << i;
        EXPECT_EQ(mood(friendly, true, 9) + mood(friendly, false, 6), ""); // average shots get no comment
    }
}

TEST(RobotChat, WishesNoLuckAfterTheLastShot) {
    for (const bool shootsAgain : {true, false}) {
        std::set<std::string> said;
        for (int i = 0; i < 600; ++i)
            said.insert(RobotChat::Says(static_cast<E_AIChatType>(i % 6), shootsAgain).phrase);
        EXPECT_EQ(said.contains("hunt_268"), shootsAgain);
    }
}

TEST(MatchTotals, AnimalsAreMatchedWhateverTheOrderOfTheHits) {
    auto hit = [](const char* path, int score, E_ShootEvaluate evaluate, bool hasShots = true) {
        return AiHitShootInfo{123, path, score, 0, std::vector<HuntShootScore>(hasShots), nullptr, evaluate};
    };
    HuntRoundInfo round;
    round.Player_AiHitShootInfos = {hit("a", 30, E_ShootEvaluate::Kill),
                                    hit("b", 5, E_ShootEvaluate::Hurt),
                                    {0, "", 0, 0, {{}}, nullptr, E_ShootEvaluate::Miss}};
    round.AI_AiHitShootInfos = {hit("b", 35, E_ShootEvaluate::OnRedKill), hit("c", 9, E_ShootEvaluate::Miss)};
    std::string lines;
    for (const RoundLine& line : RoundScores(round).lines)
        lines += FormatText("{0}:{1} {2}, ", line.player, line.robot, line.robotVerdict);
    EXPECT_EQ(lines, "30:0 Miss, 5:35 OnRedKill, ");
    EXPECT_EQ(MatchTotals({round}).Result(), MatchResult::Draw); // the points of a miss don't count
}

struct SettlementTest : PlayerTest {
    HuntingGround ground;
    SettlementTest() {
        ground.ID = 1, ground.EntranceCost = 300, ground.Award = 600;
        ground.MaxScore = 100, ground.GetScore = 10, ground.LoseScore = -20;
    }
    void Have(int onGround, int total) {
        Hunter().UpdateHunterChapterScore(1, onGround - ScoreOn(ground), true);
        Hunter().UpdateHunterScore(total - Hunter().HunterScore, true);
        Hunter().UpdateHunterCurrency(1000 - static_cast<int>(Hunter().HunterGold.ownCount));
    }
    std::string Belongings() {
        return FormatText("gold {0}, total {1}, ground {2}", Hunter().HunterGold.ownCount,
                          Hunter().HunterScore, ScoreOn(ground));
    }
};

TEST_F(SettlementTest, ReturnsTheStakeAndRecordsTheResult) {
    using enum MatchResult;
    const struct {
        int onGround;
        MatchResult result;
        const char *during, *after, *score, *money;
    } matches[] = {
        {50, Won, "gold 700, total 480, ground 30", "gold 1300, total 510, ground 60", "+10", "+600"},
        {95, Won, "gold 700, total 480, ground 75", "gold 1300, total 505, ground 100", "+5", "+600"},
        {130, Won, "gold 700, total 480, ground 110", "gold 1300, total 500, ground 130", "+0", "+600"},
        {50, Lost, "gold 700, total 480, ground 30", "gold 700, total 480, ground 30", "-20", ""},
        {20, Lost, "gold 700, total 480, ground 0", "gold 700, total 480, ground 0", "-20", ""},
        {12, Lost, "gold 700, total 488, ground 0", "gold 700, total 488, ground 0", "-12", ""},
        {0, Lost, "gold 700, total 500, ground 0", "gold 700, total 500, ground 0", "-0", ""},
        {50, Draw, "gold 700, total 480, ground 30", "gold 1000, total 500, ground 50", "", "+300"},
    };
    for (const auto& match : matches) {
        SCOPED_TRACE(
            FormatText("{0} on the ground, result {1}", match.onGround, static_cast<int>(match.result)));
        Have(match.onGround, 500);
        ChargeMatch(ground);
        EXPECT_EQ(Belongings(), match.during);
        EXPECT_EQ(Hunter().HunterScore_InBattleShow, 500);
        Settlement settled = Settlement::Settle(ground, match.result, 8);
        EXPECT_EQ(Belongings(), match.after);
        EXPECT_EQ(settled.playerScore, match.score);
        EXPECT_EQ(settled.playerMoney, match.money);
        EXPECT_EQ(settled.robotAfter, match.result == Won ? 0 : match.result == Lost ? 18 : 8);
    }
}

TEST_F(SettlementTest, AMatchThatCantBeginCostsNothing) {
    Hunt().InitHuntingGround(std::make_shared<HuntingGround>(ground));
    Have(12, 500);
    constexpr int kBought = 220201; // unlike the base kind, these are used up
    Bullets().ChangeBulletNum(kBought, 5);
    Bullets().EquipBullet(kBought);
    const std::string before = Belongings();
    const int hunts = Hunter().BattleCount, gained = Hunter().AccumulativeGold;
    ChargeMatch(ground);
    RefundMatch();
    RefundMatch(); // the second call gives nothing back
    EXPECT_EQ(Belongings(), before);
    EXPECT_EQ(Hunter().BattleCount, hunts);
    EXPECT_EQ(Hunter().AccumulativeGold, gained);
    const auto task = Table<HunterPlayerTaskData>().Where([](const auto& row) {
        return row.Type == static_cast<int>(HunterTaskType::GetScore) && row.GetScoreType == 1;
    });
    ASSERT_TRUE(task);
    EXPECT_EQ(task->GetScore, 12);
    EXPECT_EQ(Bullets().currentBullet->Count(), 5);
}

TEST_F(SettlementTest, ADrawBringsAChestLikeAWin) {
    Hunt().InitHuntingGround(std::make_shared<HuntingGround>(ground));
    SettleMatch({}); // nobody has hit anything
    EXPECT_GT(Hunt().GameFinaShowChestId, 0);
}

TEST_F(SettlementTest, IsSavedCompletelyOrNotAtAll) {
    auto all = [this] {
        const auto chests =
            Table<HunterPlayerChestData>().WhereList([](const auto& slot) { return slot.ChestID != 0; });
        // If a match is abandoned, the next start tells the player what it has cost.
        const auto stake = Table<HuntStake>().Where();
        return FormatText("{0}, wins {1}, chests {2}, to be told {3}", Belongings(), Hunter().BattleWinCount,
                          chests.size(), stake ? FormatText("{0}_{1}", stake->Gold, stake->Score) : "");
    };
    const std::pair<const char*, std::function<void()>> deals[] = {
        {"charge", [this] { ChargeMatch(ground); }},
        {"settlement",
         [this] {
             Hunt().InitHuntingGround(std::make_shared<HuntingGround>(ground));
             HuntRoundInfo round;
             round.Player_AiHitShootInfos = {{123, "a", 30, 0, {{}}, nullptr, E_ShootEvaluate::Kill}};
             SettleMatch({round});
         }},
    };
    Have(50, 500);
    for (const auto& [name, strike] : deals) {
        const std::string before = all();
        int change = 1;
        for (; IsKilledBefore(change, strike); ++change) {
            Start();
            EXPECT_EQ(all(), before) << name << ", killed before change " << change;
        }
        EXPECT_GT(change, 3) << name;
        Start();
        EXPECT_NE(all(), before) << name;
        EXPECT_EQ(Table<HuntStake>().GetTableLength(), name == std::string("charge")) << name;
    }
}

} // namespace
