// Recorded turns: `PlayBook` writes them into files, from which the rival selects some.
#include <gtest/gtest.h>

#include "game/battle/BattleHuntController.h"
#include "tests/assets/Packed.h"
#include "tools/src/authoring/PlayBook.h"

using namespace game;

namespace {

// A round with one animal that can take two routes.
NodeInfo MakeRound(int nodeID) {
    NodeInfo node;
    node.nodeID = nodeID;
    node.aiInfo.aiItems.resize(1);
    node.aiInfo.aiItems[0].ID = 128;
    node.aiInfo.aiItems[0].PathName = {"left", "right"};
    return node;
}

// A miss, a hit and the kill. The precision is the average of the last two.
BattleRecoderInfo MakeTurn(int node, const std::string& path, int killScore) {
    BRShootInfo shot{.AIID = 128, .PathName = path, .IsShoot = true, .Operate = {{1, 0, 0}, {2, 3, 4}}};
    return {
        .LevelID = 7,
        .NodeID = node,
        .WeaponID = 619901,
        .Score = killScore + 12,
        .ScreenWidth = 1280,
        .ScreenHeight = 720,
        .ShootInfos = {shot, shot, shot},
        .CalcInfos = {{.AIID = -1},
                      {.AIID = 128, .ScoreP = 10, .HuntPartType = E_BodyPort::Body},
                      {.AIID = 128, .ScoreKill = killScore, .ScoreP = 15, .HuntPartType = E_BodyPort::Lung}},
        .AIPathInfos = {{128, path}}};
}

// Two rounds with recorded turns of 12 to 122 points each.
class RecordedTurns : public ::testing::Test {
  protected:
    static std::map<std::string, std::string> Files() {
        LevelInfo level;
        level.ID = 7;
        level.nodeInfos = {MakeRound(0), MakeRound(1)};
        std::vector<BattleRecoderInfo> turns;
        for (int node : {0, 1})
            for (const char* path : {"left", "right"})
                for (int step = 0; step < 12; ++step) turns.push_back(MakeTurn(node, path, 10 * step));
        PlayBook book = BindPlays(level, turns, 1);
        EXPECT_EQ(book.faults, std::vector<std::string>());

        std::map<std::string, std::string> files;
        for (const auto& [name, text] : book.files) files["Assets/HotRes/AIData/" + name] = text;
        return files;
    }
    // Returns the points of the recorded turns that the rival gets for this target score.
    int RivalScore(float targetScore, bool isRobotToWin) {
        RoutineHandle choiceRoutine = Routines::Current().StartFree(
            Hunt().InitAI(targetScore, isRobotToWin, 7, {{{128, "left"}}, {{128, "right"}}}));
        EXPECT_TRUE(packed.Frames([&] { return !choiceRoutine.Running(); }));
        int points = 0;
        for (const auto& [node, turn] : Hunt().AiDatas) points += turn.Score;
        return points;
    }

    Packed packed{Files(), "text"};
};

TEST_F(RecordedTurns, AreChosenForTheirRoutesAndTheOutcome) {
    for (const auto& [targetScore, isRobotToWin] :
         {std::pair(100.0f, true), {100.0f, false}, {0.0f, true}, {500.0f, false}}) {
        const int points = RivalScore(targetScore, isRobotToWin);
        ASSERT_EQ(Hunt().AiDatas.size(), 2u);
        const BattleRecoderInfo &firstTurn = Hunt().AiDatas[0], &secondTurn = Hunt().AiDatas[1];
        EXPECT_EQ(firstTurn.ShootInfos[0].PathName + secondTurn.ShootInfos[0].PathName, "leftright");
        EXPECT_EQ(points >= targetScore, isRobotToWin) << points;
    }
}

// A new player has no score yet, so the target is 0. The rival must still be of average strength.
TEST_F(RecordedTurns, GiveANewPlayerAnAverageRival) {
    constexpr int kBestScore = 244;
    for (int match = 0; match < 20; ++match) {
        const int loserScore = RivalScore(0, false), winnerScore = RivalScore(0, true);
        EXPECT_NEAR(loserScore, 0.5 * kBestScore, 20);
        EXPECT_GT(winnerScore, 0.5 * kBestScore);
        EXPECT_LT(winnerScore, 0.9 * kBestScore);
        EXPECT_LT(RivalScore(20, false), 30) << "weak players must be able to win, too";
    }
}

TEST(PlayBook, ReportsMissingAndWrongRecordings) {
    LevelInfo level;
    level.ID = 7;
    level.nodeInfos = {MakeRound(0)};
    std::vector<BattleRecoderInfo> turns{MakeTurn(0, "left", 50), MakeTurn(0, "left", 60)};
    turns[1].Score = 99;
    PlayBook book = BindPlays(level, turns, 1);
    ASSERT_EQ(book.faults.size(), 3u);
    EXPECT_EQ(book.faults[0], "turn 2 claims 99 points, but its shots make 72");
    EXPECT_EQ(book.faults[1], "routes 1 have only 1 plays");
    EXPECT_EQ(book.faults[2], "there is no turn for node 0 on 128_right");
}

} // namespace
