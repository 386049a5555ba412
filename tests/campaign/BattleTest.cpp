// The controllers of a campaign battle, each by itself: the clock, tasks and bonuses. Also older levels.
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/reflect/Json.h"
#include "engine/scene/World.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/campaign/battle/BattleProcedure.h"
#include "game/campaign/battle/GameResult.h"
#include "game/campaign/battle/InitGlobalNpc.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/levels/AnimChoices.h"
#include "game/campaign/levels/BattleData.h"
#include "game/campaign/levels/KillWay.h"
#include "game/campaign/levels/NTimeVictory.h"
#include "game/campaign/levels/PointGroup.h"
#include "game/campaign/levels/SceneElements.h"
#include "game/campaign/people/HumanInfo.h"
#include "game/core/EventCenter.h"
#include "game/data/generated/Tables.h"
#include "game/spare/battle/OtherLevels.h"
#include "game/spare/world/GameLevelInfo.h"
#include "game/spare/world/MapEditorData.h"

using namespace game;

namespace {

TEST(Clock, APauseEndsAtTheSpeedThatWasRequestedDuringIt) {
    Runtime runtime;
    BattleTimerCtrl clock;
    clock.FreezeEnvironment(0.2f);
    clock.OnPause();
    EXPECT_EQ(Time::scale, 0);
    clock.OnContinue();
    EXPECT_EQ(Time::scale, 0.2f);
    clock.OnPause();
    clock.UnFreezeEnvironment(); // the hit has been shown
    EXPECT_EQ(Time::scale, 0);
    clock.OnContinue();
    EXPECT_EQ(Time::scale, 1);
}

TEST(Clock, ASpeedCurveRunsInRealTimeAndThenResetsTheSpeed) {
    Runtime runtime;
    BattleTimerCtrl clock;
    bool isOver = false;
    const auto step = [&runtime](int frames) {
        for (int i = 0; i < frames; ++i) runtime.Step();
    };
    clock.FreezeEnvironment(0, 5, Curve{{0, 0}, {1, 1}}, 2, [&isOver] { isOver = true; });
    step(60);
    EXPECT_NEAR(Time::scale, 0.5f, 0.05f);
    clock.FreezeEnvironment(0.7f, 3); // of lower priority
    clock.UnFreezeEnvironment(3);
    EXPECT_NEAR(Time::scale, 0.5f, 0.05f);
    EXPECT_FALSE(isOver);
    step(62);
    EXPECT_TRUE(isOver);
    EXPECT_EQ(Time::scale, 1);
    clock.FreezeEnvironment(0.7f, 3); // accepted, because the curve has ended
    EXPECT_EQ(Time::scale, 0.7f);
    // With a duration of 0, the speed changes at once and doesn't change back.
    clock.FreezeEnvironment(0.5f, 3, Curve{{0, 0}, {1, 1}}, 0, nullptr);
    step(2);
    EXPECT_EQ(Time::scale, 0.5f);
}

TEST(Groups, GiveEachFreePointOnce) {
    Runtime runtime;
    struct Fighter : Object, IRole {
        Ref<Transform> view() const override { return nullptr; }
        Ref<Transform> GetHeadPoint() const override { return nullptr; }
        Ref<Transform> GetChestPoint() const override { return nullptr; }
        bool isDead() const override { return false; }
    } first, second, third;
    PointGroup group;
    group.spawnPoints.resize(3);
    for (int i = 0; i < 3; ++i) group.spawnPoints[static_cast<size_t>(i)].id = i;
    PVPPointItem* firstPoint = group.AddRole(&first, 1);
    ASSERT_TRUE(firstPoint && group.AddRole(&second, 1));
    EXPECT_FALSE(group.AddRole(&third, 1)); // only point 1 is free, which the caller excludes
    EXPECT_EQ(group.AliveCount(), 2);
    group.RemoveRole(*firstPoint);
    EXPECT_EQ(group.AliveCount(), 1);
    EXPECT_EQ(group.AddRole(&third, 1), firstPoint);
}

TEST(Groups, AreReadFromTheirOwnKindOfLevel) {
    PVPLevelInfo level;
    EXPECT_TRUE(FromJson(R"({"ID": 9, "pointGroups": [{"id": 2, "spawnPoints": [
        {"point": [1, 2, 3], "rotate": [0, 90, 0]}]}]})",
                         level)
                    .empty());
    EXPECT_EQ(level.fovMul, 1);
    EXPECT_EQ(level.pointGroups.at(0).spawnPoints.at(0).point, Vector3(1, 2, 3));
}

TEST(Onlooker, TurnsToItsTargetFasterAndFaster) {
    Runtime runtime;
    const Ref<SceneObject> target = Create("target");
    target->transform->SetPosition({10, 0, 0});
    Ref<TestRoleInLevel> onlooker = Create("onlooker")->Add<TestRoleInLevel>();
    onlooker->Target = target->transform;
    float previousAngle = 90, previousFraction = 0;
    for (int second = 0; second < 2; ++second) {
        runtime.Run(1);
        const float angle = 90 - onlooker->transform->EulerAngles().y;
        // It turns by a larger share of the remaining angle than a second ago.
        EXPECT_GT(1 - angle / previousAngle, previousFraction);
        previousFraction = 1 - angle / previousAngle;
        previousAngle = angle;
    }
}

TEST(Bonuses, HaveNoNameOnceAddedAndAreSortedByTheirOrder) {
    const Bonus headBonus(KillWayInfo{"head", 3, 2}), farBonus(KillWayInfo{"far", 4, 1});
    EXPECT_EQ((headBonus + farBonus).value, 7);
    EXPECT_EQ((headBonus + farBonus).name, "");
    EXPECT_EQ((2 * headBonus / 4).value, 1.5f);
    EXPECT_GT(headBonus.CompareTo(farBonus), 0);
}

TEST(Reward, PaysMembersMore) {
    GameResult result;
    result.MissionReward = 100;
    result.HeadShotReward = 20;
    result.VIPReward = 50;
    EXPECT_EQ(result.TotalReward(), 120);
    result.IsVIP = true;
    EXPECT_EQ(result.TotalReward(), 170);
}

// Before the end of the battle the task isn't won, however fast the player was.
TEST(Tasks, ATimeLimitIsCheckedWhenTheBattleEnds) {
    Runtime runtime;
    int changeCount = 0;
    EventCenter::GetEvent(ConstKey::BranchTaskChanged)->Register([&changeCount] { ++changeCount; });
    MissionBattle& battle = MissionBattle::Instance();
    BattleController::Instance().CurrentController = &battle;
    battle.Append(std::make_shared<BattleStatistics>());
    struct Case {
        float seconds;
        bool isWon;
    };
    for (const Case& testCase : {Case{29, true}, {31, false}}) {
        const auto task = GameTaskItem::Create({.taskName = TaskID::NTimeVictory, .param1 = "30"});
        ASSERT_TRUE(task);
        task->OnBattleStart();
        Time::dt = 0.5f;
        for (float elapsed = 0; elapsed < testCase.seconds; elapsed += 0.5f) task->OnBattleRunning();
        const auto& timeLimitTask = dynamic_cast<const NTimeVictory&>(*task);
        EXPECT_EQ(timeLimitTask.GetTotalTime(), 30);
        EXPECT_EQ(timeLimitTask.GetRemainTime(), 30 - testCase.seconds);
        EXPECT_EQ(task->IsFail(), !testCase.isWon);
        BattleStatistics::Now()->IsResult = false;
        EXPECT_FALSE(task->IsSuccess());
        BattleStatistics::Now()->IsResult = true;
        EXPECT_EQ(task->IsSuccess(), testCase.isWon);
    }
    EXPECT_EQ(changeCount, 1);
}

TEST(OtherLevels, ReachOnlyControllersThatHandleTheirType) {
    struct Card : INodeInfo {
        int number = 3;
    };
    struct Dealer : OtherLevelCtrl {
        using OtherLevelCtrl::OnNextEvent;
        int sum = 0;
        void OnNextEvent(const INodeInfo& node) override { sum += dynamic_cast<const Card&>(node).number; }
    };
    struct Game : OtherLevelBattle {
        BattleType GetBattleType() const override { return BattleType::Gamble; }
    };
    Runtime runtime;
    Game game;
    game.Append(std::make_unique<BattleTimerCtrl>());
    for (int i = 0; i < 2; ++i) game.Append(std::make_unique<Dealer>());
    game.StartBattle(ILevelInfo());
    game.OnRestart(ILevelInfo());
    game.OnNextEvent(Card());
    EXPECT_EQ(game.GetCtrl<Dealer>()->sum, 3);
}

TEST(Procedure, ReportsEachNodeAndTheEndOnce) {
    Runtime runtime;
    auto level = std::make_shared<LevelInfo>();
    level->nodeInfos.resize(2);
    level->nodeInfos[1].nodeID = 1;
    std::vector<int> reportedNodes;
    EventCenter::GetEvent(ConstKey::Event_ChangeCurrentEvent)
        ->Register(
            [&reportedNodes](const EventReader::Node& node) { reportedNodes.push_back(node->nodeID); });
    BattleProcedure procedure;
    int endCount = 0;
    procedure.OnComplete([&endCount] { ++endCount; });
    procedure.OnRestart(level);
    procedure.eventCtrl.Skip(procedure.eventCtrl.allEvent.back());
    procedure.End();
    procedure.End();
    EXPECT_EQ(reportedNodes, (std::vector{0, 1}));
    EXPECT_EQ(endCount, 1);
}

TEST(EventsOfPeople, AreWrittenWithTheClipsOfTheTables) {
    Runtime runtime;
    const auto clipRow = [](int ID, const char* clip, const char* name, const char* usage, const char* type) {
        return nlohmann::ordered_json{{"ID", ID},
                                      {"Animation", clip},
                                      {"AnimationName", name},
                                      {"AnimationBelong", usage},
                                      {"AnimationType", type},
                                      {"AnimationSexuality", ""},
                                      {"AnimationRoute", ""}};
    };
    DataMgr::Instance().LevelTables = std::make_unique<Config::Tables>([&](const std::string& file) {
        auto rows = nlohmann::ordered_json::array();
        if (file == "tbidleanimationdata") rows.push_back({{"ID", 1}, {"StandbyAnimation", "Bench"}});
        if (file == "tbanimationdata") {
            rows.push_back(clipRow(1, "Sit", "He sits", "", "Bench"));
            rows.push_back(clipRow(2, "Stand", "He stands", "待机", ""));
            rows.push_back(clipRow(3, "Walk", "He walks", "巡逻", ""));
        }
        return rows;
    });
    EXPECT_EQ(AnimChoices::StandbyTypes(), (Texts{"Bench"}));
    EXPECT_EQ(AnimChoices::Standby("Bench").at(0).clip, "Sit");
    EXPECT_TRUE(AnimChoices::Standby("").empty());
    EXPECT_EQ(AnimChoices::Idle().at(0).name, "He stands");
    EXPECT_EQ(AnimChoices::Patrol().at(0).clip, "Walk");
}

TEST(GlobalNpc, FromMidRouteStartsInTheMiddleOfTheRoute) {
    GameData::AIItem entry;
    entry.patrolPoint = {"0_0_0", "1_0_0"};
    InitGlobalNpc::FromMidRoute(entry);
    EXPECT_EQ(entry.patrolPoint.size(), 2u);
    entry.patrolPoint = {"0_0_0", "1_0_0", "2_0_0", "3_0_0", "4_0_0"};
    InitGlobalNpc::FromMidRoute(entry);
    EXPECT_EQ(entry.patrolPoint, (Texts{"2_0_0", "3_0_0", "4_0_0"}));
    EXPECT_EQ(entry.createPoint, "2_0_0");
    EXPECT_EQ(entry.createDir, "0_90_0");
}

TEST(OlderLevels, ContainOnlyWhatIsActiveInTheEditor) {
    Runtime runtime;
    Older::MapEditorData map;
    map.nodeData.resize(3);
    map.nodeData[0].ID = 1;
    map.nodeData[1].isActive = false;
    map.nodeData[2].ID = 3;
    map.nodeData[2].isMissionStart = true;
    map.nodeData[2].timeMax = "90";
    Older::MapEditorAI_1 guard;
    guard.goodData.clear();
    guard.creatPoints = {{"2_0_-7#0_90_0#1_1_1", {}}};
    map.nodeData[2].AiInfo.AiItem = {guard};
    Older::MapEditorTask_2 task;
    task.taskID = "NobodyKnowsIt";
    map.nodeData[2].taskInfo.predicate[0].item = {task};

    const Older::GameLevelInfo level(map.Convert(7));
    ASSERT_EQ(level.nodes.size(), 2u);
    const Older::GameNodeEvent &firstNode = *level.nodes[0], &lastNode = *level.nodes[1];
    EXPECT_EQ(firstNode.playerInfo.Ulimit, -60);
    EXPECT_EQ(firstNode.timeMax, 0);
    EXPECT_TRUE(firstNode.IsSuccess()); // the first node has no tasks
    EXPECT_FALSE(firstNode.IsFail());
    EXPECT_EQ(lastNode.m_data.ID, 3);
    EXPECT_EQ(lastNode.timeMax, 90);
    EXPECT_EQ(lastNode.aiInfo[0].goodInfo.size(), 7u);
    EXPECT_EQ(HumanInfo::GetAllCreatePoint(lastNode.aiInfo[0]), std::vector{Vector3(2, 0, -7)});
    EXPECT_FALSE(lastNode.IsSuccess()); // its task is unknown
    EXPECT_TRUE(lastNode.isTailNode());
    EXPECT_EQ(lastNode.aiInfo[0].modelID, AIModelID::Civilian_Man01);
}

class Reached : public Older::GameTaskInfo { // argument "1": reached; "2": nearly reached
  public:
    bool IsReachPredicate() override { return arg1 == "1"; }
    bool isPreReach() override { return arg1 == "2"; }
};
[[maybe_unused]] const bool isReachedRegistered = Older::TaskConditions::Add<Reached>("Reached");

TEST(OlderLevels, AreWonByAllConditionsAndLostByASingleOne) {
    struct Case {
        std::string winConditions, loseConditions; // conditions: each digit is the argument of a `Reached`
        bool isWon, isNearlyWon, isLost;
    };
    for (const Case& testCase : {Case{"", "", true, false, false},
                                 {"11", "3", true, false, false},
                                 {"12", "31", false, true, true},
                                 {"22", "", false, false, false},
                                 {"23", "2", false, true, false}}) {
        Older::GameNodeData node;
        node.taskInfo.predicate.resize(2);
        for (const char digit : testCase.winConditions)
            node.taskInfo.predicate[0].item.push_back({.taskID = "reached", .arg1 = {digit}});
        for (const char digit : testCase.loseConditions)
            node.taskInfo.predicate[1].item.push_back({.taskID = "reached", .arg1 = {digit}});
        const Older::GameNodeEvent nodeEvent(node);
        EXPECT_EQ(nodeEvent.IsSuccess(), testCase.isWon) << testCase.winConditions;
        EXPECT_EQ(nodeEvent.isPreSuccess(), testCase.isNearlyWon) << testCase.winConditions;
        EXPECT_EQ(nodeEvent.IsFail() != nullptr, testCase.isLost) << testCase.loseConditions;
    }
}

} // namespace
