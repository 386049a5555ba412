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
        float bulletBonus;
        int randomPercent;
        bool robotWins;
    } matches[] = {{1500, 0, 50, false},    {1500, 0, 51, true},   {0, 0, 1, true},
                   {-1500, 0, 1, true},     {2000, 0, 100, false}, {1500, -1, 1, true},
                   {1500, 0.2f, 60, false}, {1500, 0.2f, 61, true}};
    for (const auto& [damage, bulletBonus, randomPercent, robotWins] : matches) {
        MatchOutcome outcome = MatchOutcome::Decide(ground, &record, {bulletBonus, damage}, randomPercent);
        EXPECT_EQ(outcome.robotWins, robotWins) << damage << " " << bulletBonus << " " << randomPercent;
        EXPECT_EQ(outcome.score, 84); // 84.5 is rounded to the even number
    }
    for (int randomPercent : {80, 81}) // without earlier matches, only chance decides
        EXPECT_EQ(MatchOutcome::Decide(ground, nullptr, {0, 0}, randomPercent).robotWins,
                  randomPercent == 81);
}

TEST(RobotChat, DependsOnWhoShotAndHowFriendlyTheRivalIs) {
    auto moodName = [](int friendliness, bool isPlayer, float ring) {
        auto mood =
            RobotChat::Mood(static_cast<E_AIFriendly>(friendliness), {E_AIChatState::Ring, isPlayer, ring});
        return mood ? ToText(*mood) : "";
    };
    const char* expectedMoods[5][4] = {{"Good", "", "Good", ""},
                                       {"", "", "Good", ""},
                                       {"", "", "Encourage", "Encourage"},
                                       {"Provoke", "Anger", "", ""},
                                       {"Provoke", "Anger", "Anger", "Provoke"}};
    for (int friendliness = 0; friendliness < 5; ++friendliness) {
        for (int i = 0; i < 4; ++i)
            EXPECT_EQ(moodName(friendliness, i < 2, i % 2 ? 5.9f : 9.1f), expectedMoods[friendliness][i])
                << friendliness << " " << i;
        // Average shots get no comment.
        EXPECT_EQ(moodName(friendliness, true, 9) + moodName(friendliness, false, 6), "");
    }
}

TEST(RobotChat, WishesNoLuckAfterTheLastShot) {
    for (const bool shootsAgain : {true, false}) {
        std::set<std::string> phrases;
        for (int i = 0; i < 600; ++i)
            phrases.insert(RobotChat::Says(static_cast<E_AIChatType>(i % 6), shootsAgain).phrase);
        EXPECT_EQ(phrases.contains("hunt_268"), shootsAgain);
    }
}

TEST(MatchTotals, AnimalsAreMatchedWhateverTheOrderOfTheHits) {
    auto animalHits = [](const char* path, int score, E_ShootEvaluate verdict, bool hasShots = true) {
        return AiHitShootInfo{123, path, score, 0, std::vector<HuntShootScore>(hasShots), nullptr, verdict};
    };
    HuntRoundInfo round;
    round.Player_AiHitShootInfos = {animalHits("a", 30, E_ShootEvaluate::Kill),
                                    animalHits("b", 5, E_ShootEvaluate::Hurt),
                                    {0, "", 0, 0, {{}}, nullptr, E_ShootEvaluate::Miss}};
    round.AI_AiHitShootInfos = {animalHits("b", 35, E_ShootEvaluate::OnRedKill),
                                animalHits("c", 9, E_ShootEvaluate::Miss)};
    std::string lineTexts;
    for (const RoundLine& line : RoundScores(round).lines)
        lineTexts += FormatText("{0}:{1} {2}, ", line.player, line.robot, line.robotVerdict);
    EXPECT_EQ(lineTexts, "30:0 Miss, 5:35 OnRedKill, ");
    EXPECT_EQ(MatchTotals({round}).Result(), MatchResult::Draw); // the points of a miss don't count
}

struct SettlementTest : PlayerTest {
    HuntingGround ground;
    SettlementTest() {
        ground.ID = 1, ground.EntranceCost = 300, ground.Award = 600;
        ground.MaxScore = 100, ground.GetScore = 10, ground.LoseScore = -20;
    }
    void SetBelongings(int groundScore, int totalScore) {
        Hunter().UpdateHunterChapterScore(1, groundScore - ScoreOn(ground), true);
        Hunter().UpdateHunterScore(totalScore - Hunter().HunterScore, true);
        Hunter().UpdateHunterCurrency(1000 - static_cast<int>(Hunter().HunterGold.ownCount));
    }
    std::string DescribeBelongings() {
        return FormatText("gold {0}, total {1}, ground {2}", Hunter().HunterGold.ownCount,
                          Hunter().HunterScore, ScoreOn(ground));
    }
};

TEST_F(SettlementTest, ReturnsTheStakeAndRecordsTheResult) {
    using enum MatchResult;
    const struct {
        int groundScore;
        MatchResult result;
        const char *duringMatch, *afterMatch, *scoreChange, *moneyChange;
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
            FormatText("{0} on the ground, result {1}", match.groundScore, static_cast<int>(match.result)));
        SetBelongings(match.groundScore, 500);
        ChargeMatch(ground);
        EXPECT_EQ(DescribeBelongings(), match.duringMatch);
        EXPECT_EQ(Hunter().HunterScore_InBattleShow, 500);
        Settlement settlement = Settlement::Settle(ground, match.result, 8);
        EXPECT_EQ(DescribeBelongings(), match.afterMatch);
        EXPECT_EQ(settlement.playerScore, match.scoreChange);
        EXPECT_EQ(settlement.playerMoney, match.moneyChange);
        EXPECT_EQ(settlement.robotAfter, match.result == Won ? 0 : match.result == Lost ? 18 : 8);
    }
}

TEST_F(SettlementTest, AMatchThatCantBeginCostsNothing) {
    Hunt().InitHuntingGround(std::make_shared<HuntingGround>(ground));
    SetBelongings(12, 500);
    constexpr int kBoughtBullet = 220201; // unlike the base kind, these are used up
    Bullets().ChangeBulletNum(kBoughtBullet, 5);
    Bullets().EquipBullet(kBoughtBullet);
    const std::string oldBelongings = DescribeBelongings();
    const int oldHuntCount = Hunter().BattleCount, oldGoldGained = Hunter().AccumulativeGold;
    ChargeMatch(ground);
    RefundMatch();
    RefundMatch(); // the second call gives nothing back
    EXPECT_EQ(DescribeBelongings(), oldBelongings);
    EXPECT_EQ(Hunter().BattleCount, oldHuntCount);
    EXPECT_EQ(Hunter().AccumulativeGold, oldGoldGained);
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
    auto describeState = [this] {
        const auto chests =
            Table<HunterPlayerChestData>().WhereList([](const auto& slot) { return slot.ChestID != 0; });
        // If a match is abandoned, the next start tells the player what it has cost.
        const auto stake = Table<HuntStake>().Where();
        return FormatText("{0}, wins {1}, chests {2}, to be told {3}", DescribeBelongings(),
                          Hunter().BattleWinCount, chests.size(),
                          stake ? FormatText("{0}_{1}", stake->Gold, stake->Score) : "");
    };
    const std::pair<const char*, std::function<void()>> transactions[] = {
        {"charge", [this] { ChargeMatch(ground); }},
        {"settlement",
         [this] {
             Hunt().InitHuntingGround(std::make_shared<HuntingGround>(ground));
             HuntRoundInfo round;
             round.Player_AiHitShootInfos = {{123, "a", 30, 0, {{}}, nullptr, E_ShootEvaluate::Kill}};
             SettleMatch({round});
         }},
    };
    SetBelongings(50, 500);
    for (const auto& [name, transaction] : transactions) {
        const std::string oldState = describeState();
        int changeNumber = 1;
        for (; IsKilledBefore(changeNumber, transaction); ++changeNumber) {
            Start();
            EXPECT_EQ(describeState(), oldState) << name << ", killed before change " << changeNumber;
        }
        EXPECT_GT(changeNumber, 3) << name;
        Start();
        EXPECT_NE(describeState(), oldState) << name;
        EXPECT_EQ(Table<HuntStake>().GetTableLength(), name == std::string("charge")) << name;
    }
}

} // namespace
