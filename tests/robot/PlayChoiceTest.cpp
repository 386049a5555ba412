// The match's outcome is decided in advance. Tests which recorded turns are chosen for it.
#include <set>

#include <gtest/gtest.h>

#include "game/battle/BattleHuntController.h"
#include "game/duel/robot/PlayChoice.h"
#include "game/spare/battle/BRIndex.h"
#include "tests/assets/Packed.h"

using namespace game;

namespace {

std::vector<ScoreFileInfo> MakePlays(const std::vector<int>& scores) {
    std::vector<ScoreFileInfo> plays;
    for (int score : scores) plays.push_back({.S = score});
    return plays;
}

TEST(PlayChoice, TakesScoresAboveTheTargetToWinAndBelowItToLose) {
    const std::vector<int> kSpacedScores{100, 110, 120, 130, 140, 150}, kRepeatedScores{100, 120, 120, 140},
        kManyScores{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15}, kEqualScores(15, 100);
    const struct {
        std::vector<int> scores;
        float targetScore;
        bool isRobotToWin;
        int first, last;
    } cases[] = {
        {kSpacedScores, 125, true, 3, 5},
        {kSpacedScores, 125, false, 0, 2},
        {kSpacedScores, 130, true, 3, 5},
        {kSpacedScores, 90, false, 0, 0},
        {kSpacedScores, 90, true, 0, 5},
        {kSpacedScores, 200, true, 5, 5},
        {kSpacedScores, 200, false, 0, 5},
        {kRepeatedScores, 120, false, 0, 2},
        {{100, 120, 120}, 200, true, 1, 2},
        {{100, 100, 120}, 90, false, 0, 1},
        {{100}, 5, true, 0, 0},
        {kManyScores, 13, false, 3, 12},
        {kManyScores, 3, true, 2, 10},
        {kEqualScores, 100, true, 0, 14},
    };
    for (const auto& [scores, targetScore, isRobotToWin, first, last] : cases) {
        ScoreWindow window = FindScoreWindow(MakePlays(scores), targetScore, isRobotToWin);
        EXPECT_EQ(window.first, first) << targetScore << (isRobotToWin ? " to win" : " to lose");
        EXPECT_EQ(window.last, last) << targetScore << (isRobotToWin ? " to win" : " to lose");
    }
    std::set<int> pickedScores;
    for (int i = 0; i < 50; ++i)
        pickedScores.insert(SelectScoreFileInfo(MakePlays(kSpacedScores), 125, true).S);
    EXPECT_EQ(pickedScores, (std::set{130, 140})) << "the last one is never taken";
}

TEST(PlayChoice, AnimalsAreToldApartByKindAndRoute) {
    EXPECT_EQ(GetMappingKey({{5, "b"}, {3, "z"}, {3, "a"}}), "3_a;3_z;5_b");
}

TEST(PlayChoice, AnOlderIndexIsReadByItsThreeNumbers) {
    const BRIndex index = BRIndex::Read(R"({
        "Levels": {"10001": {"0": {"7": [{"Score": 120, "Weapon": 619901, "Bullet": 220101, "Path": "a"},
                                         {"Score": 90}], "12": []}}},
        "MappingTable": {"a": 3}})");
    const auto& plays = index.Levels.at(10001).at(0).at(7);
    ASSERT_EQ(plays.size(), 2u);
    EXPECT_EQ(plays[0].Weapon, 619901);
    EXPECT_EQ(plays[1].Score, 90);
    EXPECT_EQ(index.MappingTable.at(plays[0].Path), 3);
    EXPECT_THROW(BRIndex::Read(R"({"Levels": {"first": {"0": {"7": [{}]}}}, "MappingTable": {}})"),
                 std::runtime_error);
    EXPECT_THROW(BRIndex::Read("[]"), std::runtime_error);
}

// Three nodes. The routes of the second were never recorded, and the third one's recording is damaged.
TEST(PlayChoice, AMissingLinkLeavesOutThatNodeOnly) {
    const std::string kMappingFolder = "Assets/HotRes/AIData/Mapping/7/",
                      kTurnFolder = "Assets/HotRes/AIData/Operate/7/";
    Packed packed(
        {
            {kMappingFolder + "score.json",
             R"({"7": {"12#0#4": [{"W": 1, "B": 2, "S": 50, "FM": [1, -1, 2, 3, 9]}]}})"},
            {kMappingFolder + "ai_path_mapping.json", R"({"3_a;5_b": 12, "3_c": 4})"},
            {kMappingFolder + "ai_score_list_mapping.json", R"({"1": [8], "2": [9], "3": [-1]})"},
            {kMappingFolder + "file_mapping_to_name.json", R"({"8": "first.json", "9": "last.json"})"},
            {kTurnFolder + "first.json",
             R"({"NodeID": 0, "WeaponID": 619901, "Newer": 1, "ShootInfos": [{"AIID": 3,
            "IsShoot": true, "HitPoint": [1, 2, 3], "Operate": [[1.5, 20, -30]]}],
            "CalcInfos": [{"HuntPartType": 3}]})"},
            {kTurnFolder + "last.json", R"({"NodeID": 2, "ShootInfos": 5})"},
        },
        "text");
    auto choosePlay = [&](const char* route) {
        RoutineHandle choiceRoutine = Routines::Current().StartFree(
            Hunt().InitAI(50, true, 7, {{{5, "b"}, {3, "a"}}, {{9, "x"}}, {{3, route}}}));
        EXPECT_TRUE(packed.Frames([&] { return !choiceRoutine.Running(); }));
    };
    choosePlay("c");
    ASSERT_EQ(Hunt().AiDatas.size(), 1u);
    const BattleRecoderInfo& turn = Hunt().AiDatas.at(0);
    EXPECT_EQ(turn.WeaponID, 619901);
    EXPECT_EQ(turn.ShootInfos.at(0).HitPoint, Vector3(1, 2, 3));
    EXPECT_EQ(turn.ShootInfos.at(0).Operate, (std::vector<std::vector<double>>{{1.5, 20, -30}}));
    EXPECT_EQ(turn.CalcInfos.at(0).HuntPartType, E_BodyPort::Heart);
    EXPECT_EQ(Hunt().AiPaths.at(2).at(0).Path, "c");
    EXPECT_EQ(LoadScoreMapping(7, Hunt().AiPaths).at(0).S, 50);
    EXPECT_TRUE(LoadScoreMapping(8, Hunt().AiPaths).empty());
    EXPECT_EQ(LoadBRInfo("7/first.json")->WeaponID, 619901);
    EXPECT_FALSE(LoadBRInfo("7/last.json")) << "damaged";
    choosePlay("d");
    EXPECT_TRUE(Hunt().AiDatas.empty()) << "there are no recordings of these routes";
}

} // namespace
