// What the controllers of a campaign battle can do, in the real game.
#include <gtest/gtest.h>

#include "engine/assets/ObjectTree.h"
#include "engine/base/Log.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/World.h"
#include "engine/ui/Text.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/HuntEvents.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/battle/BattlePropsCtrl.h"
#include "game/campaign/battle/BattleResPool.h"
#include "game/campaign/battle/InitGlobalNpc.h"
#include "game/campaign/battle/NodeClock.h"
#include "game/campaign/battle/NodeSteps.h"
#include "game/campaign/battle/Roster.h"
#include "game/campaign/battle/WaysIn.h"
#include "game/campaign/levels/Chapters.h"
#include "game/campaign/levels/GameTaskItem.h"
#include "game/campaign/levels/NoviceController.h"
#include "game/campaign/levels/SceneElements.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanBase.h"
#include "game/core/EventCenter.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/windows/UIController.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/AITransform.h"
#include "game/world/animals/HuntAITransform.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

namespace {

REFLECT_ENUM(Opening, ShowLoading, OpenSpecialUI)

struct ControllersTest : testing::Test {
    RealGame game{{.proving = true}};
    MissionBattle& battle = MissionBattle::Instance();

    bool OpensWindow(WinName window) {
        return game.Until([window] {
            const UIModel* topWindow = UIController::Instance().currentUI();
            return topWindow && topWindow->winName() == window && RealGame::IsAtRest();
        });
    }
};

TEST_F(ControllersTest, AllFiveNodesArePlayedInARow) {
    LogCapture log;
    game.Play("mission 1");
    EXPECT_EQ(log.Errors(), 0) << log.Text();
    EXPECT_EQ(ChapterController::Instance().FindMission(150101)->station, MissionStation::Complete);
    EXPECT_TRUE(NoviceController::IsPass("range"));
    EXPECT_FALSE(NoviceController::IsPass("watch"));
    EXPECT_EQ(Chapters::GetPassChapterNum(), 0);
    EXPECT_FALSE(Chapters::IsFristChapter()); // no chapter is chosen
    ChapterController::Instance().SelectChapter(101, true);
    EXPECT_TRUE(Chapters::IsFristChapter());
}

TEST_F(ControllersTest, ANodeIsLostWhenItsTimeIsUp) {
    game.Play("battle 1");
    Timer& nodeTimer = *battle.GetCtrl<NodeClock>()->timeClock;
    nodeTimer.SetDefaultTime(1);
    nodeTimer.Restart();
    std::optional<bool> isWon;
    EventCenter::GetEvent(ConstKey::Event_BattleResult)->Register([&](bool hasWon, int) { isWon = hasWon; });
    EXPECT_TRUE(game.Until([&] { return isWon.has_value(); }));
    EXPECT_EQ(isWon, false);
    EXPECT_TRUE(game.Until([] { return UIController::Instance().Station() == GameStation::UI; }));
}

TEST_F(ControllersTest, TheRosterFindsStopsAndCallsPeople) {
    game.Play("battle 3");
    Roster& roster = *battle.GetCtrl<Roster>();
    const auto isMelee = [](AIBase& each) { return each.AiInfo.isMeleeAttacker; };
    int foundUID = 0;
    EXPECT_EQ(roster.GetNowNodeAIList(nullptr).size(), 7u);
    EXPECT_EQ(roster.GetAiList(isMelee, [&foundUID](AIBase& each) { foundUID = each.AiInfo.UID; }).size(),
              1u);
    EXPECT_EQ(foundUID, 33);
    EXPECT_EQ(roster.GetNewGuideAi(), roster.GetAiByUID(30));
    EXPECT_FALSE(roster.GetNeedToTakePhotosAI());

    const Ref<Transform> runner = roster.GetAiByUID(33)->view()->transform;
    game.Play("fire-at 30\nwait 1");
    battle.Pause();
    const Vector3 pausedPosition = runner->Position();
    game.Play("wait 1");
    EXPECT_EQ(runner->Position(), pausedPosition);
    battle.Continue();

    LogCapture log;
    EXPECT_FALSE(roster.SummonAI(99));
    EXPECT_TRUE(log.Has("要召唤的AI不存在:99"));
    std::shared_ptr<AIBase> summonedPerson;
    for (int i = 0; i < 5; ++i) summonedPerson = roster.SummonAI(36);
    ASSERT_TRUE(summonedPerson);
    const Ref<AITransform> summonedView = summonedPerson->view();
    // Removes the body, because there are more than ten people and animals.
    roster.DispearNPC(*summonedPerson);
    EXPECT_TRUE(game.Until([&summonedView] { return !summonedView; }, 5));

    const Ref<HumanView> originalView = roster.GetAiByUID(33)->view().As<HumanView>();
    auto& pool = roster.poolDic.emplace(AIModelID::Civilian_Man01, originalView).first->second;
    const Ref<HumanView> usedView = pool.GetObject(BattleController::Instance().aiTransform()),
                         returnedView = pool.GetObject(BattleController::Instance().aiTransform());
    pool.ReturnObject(returnedView);
    roster.ClearAIViewPool();
    game.Play("wait 0.1");
    EXPECT_FALSE(usedView || returnedView);
    EXPECT_TRUE(originalView);
}

TEST_F(ControllersTest, NobodyMovesIfTheGameIsPausedDuringTheLastShot) {
    game.Play("battle 2\nrest 1");
    Roster& roster = *battle.GetCtrl<Roster>();
    const auto& passersBy = InitGlobalNpc::Instance().aiBases;
    InitGlobalNpc::Instance().Create(*battle.Level());
    ASSERT_TRUE(game.Until([&] { return !passersBy.empty(); }, 5));
    const auto countMoving = [&] {
        Roster::People people = roster.CurrentNodeAIs;
        for (const auto& each : passersBy) people.push_back(each.get());
        return std::ranges::count_if(people, [](const Ref<AIBase>& each) {
            const Ref<HumanBase> person = each.As<HumanBase>();
            return person ? person->Ctrl()->AnimCtrl->currentPlayingState()->speed > 0
                          : each->aiView->Timeline->Playing();
        });
    };
    const auto initialCount = countMoving();
    EXPECT_GT(initialCount, 3);
    roster.FreezeAllAIOnLastArrow();
    battle.Pause();
    battle.Continue();
    ASSERT_TRUE(roster.CreateAIFuc(battle.Node()->aiInfo.aiItems.back()));
    EXPECT_EQ(countMoving(), 0) << "not even those created later";
    roster.UnFreezeAllAIOnLastArrow();
    EXPECT_EQ(countMoving(), initialCount + 1);
}

TEST_F(ControllersTest, APersonGreetsEachOtherPersonOnce) {
    game.Play("battle 2");
    Roster& roster = *battle.GetCtrl<Roster>();
    std::vector<int> greetedUIDs;
    EventCenter::GetEvent(ConstKey::Event_AI_Interaction)
        ->Register([&greetedUIDs](Ref<AIBase>, Ref<AIBase> target, AIEventName) {
            greetedUIDs.push_back(target->AiInfo.UID);
        });
    AIEventBase greeting;
    greeting.self = roster.GetAiByUID(11);
    greeting.reciverList = {roster.GetAiByUID(12), roster.GetAiByUID(13)};
    greeting.triggerDistance = 1;
    EXPECT_FALSE(greeting.IsConditionTrue());
    greeting.triggerDistance = 100;
    while (greeting.IsConditionTrue()) greeting.SendEvent();
    EXPECT_EQ(greetedUIDs, (std::vector{12, 13}));
}

TEST_F(ControllersTest, StepsWithoutAFlagAreFoundByTheirName) {
    game.Play("battle 1");
    NodeInfo node = *battle.Node();
    node.playerInfo.uiName = WinName::HunterSetting;
    LogCapture log;
    battle.Run(RunEnumItem(battle, node, "ShowLoading"));
    EXPECT_TRUE(game.Until([] { return UIController::Instance().isLoading; }, 2));
    battle.Run(RunEnumItem(battle, node, "OpenSpecialUI"));
    EXPECT_TRUE(OpensWindow(WinName::HunterSetting));
    EXPECT_EQ(log.Errors(), 0) << log.Text();
    UIController::Instance().Back();
    battle.Run(RunEnumActionQueue<Opening>(battle, node));
    EXPECT_TRUE(OpensWindow(WinName::HunterSetting));
    EXPECT_EQ(&BattleEnumProcess<Opening>::Create(Opening::ShowLoading), &ShowLoading);
    EXPECT_THROW(BattleEnumProcess<NodeQueue>::Create(NodeQueue::PlayQTE), std::invalid_argument);
    battle.Run(RunEnumItem(battle, node, "Dance"));
    game.Play("wait 0.1");
    EXPECT_TRUE(log.Has("node 1 has an unknown step Dance")) << log.Text();
}

TEST_F(ControllersTest, AHunterWhoMayFireWhileWalkingAimsAtOnceAndStillArrives) {
    game.Play("battle 1");
    const Ref<Role> hunter = Player::player->role;
    NodeInfo node = *battle.Node();
    node.playerInfo.isMoveFire = true;
    node.playerInfo.playerMoveItems = {{.pointData = "2_1.7_0", .pointDir = "0_0_0", .moveSpeed = "0"},
                                       {.pointData = "2_1.7_-3", .pointDir = "0_10_0", .moveSpeed = "2"}};
    const RoutineHandle moveStep = battle.Run(PlayerMove(battle, node));
    game.Play("wait 1");
    EXPECT_FALSE(moveStep.Running());
    EXPECT_TRUE(hunter->ContainBuff(BuffID::PlayerMove));
    EXPECT_FALSE(hunter->elements.empty());
    EXPECT_TRUE(game.Until([&hunter] { return !hunter->ContainBuff(BuffID::PlayerMove); }, 8));
    EXPECT_NEAR(glm::distance(hunter->transform->LocalPosition(), Vector3(2, 1.7f, -3)), 0, 0.01);
    EXPECT_TRUE(hunter->elements.empty());
}

TEST_F(ControllersTest, APropStaysAtItsPlaceUntilItsNodeEnds) {
    game.Play("battle 1");
    BattleResPool pool;
    Ref<SceneObject> canObject;
    pool.PreloadPrefab<ObjectTree>("Props/Can",
                                   [&](const auto& canTree) { canObject = canTree->Original(); });
    EXPECT_EQ(pool.PreloadPrefabImmediately<ObjectTree>("Props/Can")->Original(), canObject);
    EXPECT_FALSE(pool.PreloadPrefabImmediately<Material>("Props/Can"));

    BattlePropsCtrl& props = *battle.GetCtrl<BattlePropsCtrl>();
    PropItem propItem{.ID = 7, .createPoint = "1_2_3", .propColor = "1_0_0_1"};
    const Ref<SceneObject> redCan = props.Add(propItem, canObject).view;
    propItem.ID = 8;
    propItem.propColor = "0_0_0_0";
    propItem.nodeHandle = NodeHandle::Delete;
    const Ref<SceneObject> whiteCan = props.Add(propItem, canObject).view;
    EXPECT_EQ(redCan->transform->Position(), Vector3(1, 2, 3));
    const auto colourOf = [](const Ref<SceneObject>& prop) {
        return prop->FirstBelow<Renderer>()->OwnMaterial()->Tint();
    };
    EXPECT_EQ(colourOf(redCan), Color(1, 0, 0, 1));
    EXPECT_EQ(colourOf(whiteCan), Color(1, 1, 1, 1));
    props.DeleteLastNodeProp();
    game.Play("wait 0.1");
    EXPECT_TRUE(redCan);
    EXPECT_FALSE(whiteCan);
}

// A task is shown with its own text, or else with that of its type. Only some types show a number, too.
TEST_F(ControllersTest, TasksAreShownWithTheirTextAndNumber) {
    struct Case {
        TaskItem item;
        std::string text;
        bool hasNumber, hasNumberWhileRunning;
    };
    const Case cases[] = {
        {{.taskName = TaskID::SmashNSceneProp, .param1 = "3"}, "Shoot down 3 cans.", true, true},
        {{.taskName = TaskID::NTimeVictory, .param1 = "60"}, "Be done within 60 seconds.", false, false},
        {{.taskName = TaskID::KillKeyAI, .taskDescrip = "task_scare"},
         "Scare off whom you watch.",
         false,
         false},
        {{.taskName = TaskID::liveSpecialNpc, .param1 = "1"}, "", true, false}};
    struct RunningTask : GameTaskItem {
        using GameTaskItem::GameTaskItem;
    };
    for (const Case& testCase : cases) {
        bool showNumber = false;
        EXPECT_EQ(GetDescription(testCase.item, showNumber), testCase.text);
        EXPECT_EQ(showNumber, testCase.hasNumber) << testCase.text;
        EXPECT_EQ(RunningTask(testCase.item).GetDescription(showNumber), testCase.text);
        EXPECT_EQ(showNumber, testCase.hasNumberWhileRunning) << testCase.text;
    }
    game.Play("orders");
    const auto orders = Find("Orders")->Get<Text>()->text;
    EXPECT_TRUE(orders.starts_with("Shoot down 1 can.\nScare off")) << orders;
}

// Starts duels through functions that the main screen doesn't use.
TEST_F(ControllersTest, ADuelCanBeStartedInOtherWays) {
    EnterBattle(977);
    const Ref<BlackFlyTip> notice = FindFirst<BlackFlyTip>();
    ASSERT_TRUE(notice);
    EXPECT_EQ(notice->TipText->text, "关卡id错误");
    GuidUIEnterBattle(10001);
    ASSERT_TRUE(game.Until([] { return Hunt().GetCtrl<IBattleCtrl>() != nullptr; }));
    ASSERT_TRUE(OpensWindow(WinName::HunterGuideInBattle));
    Hunt().EndGame();
    ASSERT_TRUE(OpensWindow(WinName::HunterMainUI)); // the tutorial's hunt has no result window
    Hunt().InitHuntingGround(Row<HuntingGround>(1));
    Hunt().SetHunterRobot();
    UIEnterBattle();
    EXPECT_TRUE(OpensWindow(WinName::HuntUI_GameTipsPanel));
    EXPECT_EQ(Hunt().m_mission->missionID, 150101);
}

} // namespace
