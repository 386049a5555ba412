// The proving mission as a campaign battle, node by node.
#include "tests/campaign/Mission.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "engine/ui/Text.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/campaign/battle/BattleTaskCtrl.h"
#include "game/campaign/battle/BattleValueCtrl.h"
#include "game/campaign/battle/Roster.h"
#include "game/campaign/levels/BattleData.h"
#include "game/campaign/levels/NPCPointEvent.h"
#include "game/campaign/scenery/AnimatorObject.h"
#include "game/core/FormatText.h"
#include "game/core/GamePlay.h"
#include "game/core/WinName.h"
#include "game/player/Player.h"
#include "game/player/PlayerOtherModes.h"
#include "game/spare/world/GameLevelInfo.h"
#include "game/ui/windows/UIController.h"
#include "game/world/ChapterController.h"
#include "game/world/animals/AIBase.h"

using namespace game;

namespace {

using MissionTest = InMission;

TEST_F(MissionTest, TheRangeIsWonOnceTheCanIsHit) {
    game.Play("battle 1");
    EXPECT_EQ(battle.Node()->nodeTitle, "range");
    EXPECT_EQ(BattleController::Instance().CurrentBattleType(), BattleType::PVE);
    game.Play("wait 3");
    EXPECT_TRUE(battleResults.empty()) << "the can stands";
    game.Play("shoot-can");
    ASSERT_TRUE(ReachesNode("watch"));
}

// The duel has a walk to the stand, people who aren't hunted, and a closing scene.
TEST_F(MissionTest, CanAlsoBePlayedAsADuel) {
    LogCapture log;
    game.Play("duel\nhunt 100\nwait 2\ntap BattleEndPanel/CloseBtn\ntap GmaeFinalPanel/CloseClick");
    EXPECT_EQ(battleResults.size(), 1u);
    EXPECT_TRUE(game.Until([] { return Find("SceneKO") != nullptr; }));
    EXPECT_TRUE(game.Until([] { return !Find("SceneKO") && RealGame::IsAtRest(); }));
    EXPECT_EQ(log.Errors(), 0) << log.Text();
}

TEST_F(MissionTest, ADuelRestartsFromItsFirstTurn) {
    game.Play("duel\nrest 1\nrestart\nrestart");
    EXPECT_EQ(Hunt().CurNodeIndex, 0);
    EXPECT_TRUE(Hunt().IsPlayerRound);
    EXPECT_EQ(Hunt().animals->CurrentNodeAIs.size(), 1u);
}

// A cut scene shows the shot, the victim falls from a roof, and the way of the kill earns a bonus.
TEST_F(MissionTest, EndsWithACutSceneOfTheLastShot) {
    const auto isSceneShown = [] { return FindFirst<AnimatorObject>() != nullptr; };
    game.Play("battle 4\ngun 130101");
    for (int shots = 0; shots < 4 && !isSceneShown(); ++shots) game.Play("fire-at 41\nwait 1");
    EXPECT_TRUE(isSceneShown());
    EXPECT_TRUE(battleResults.empty());
    ASSERT_TRUE(game.Until([this] { return !battleResults.empty(); }));
    EXPECT_EQ(battleResults, std::vector{true});
    const auto& valueCtrl = *battle.GetCtrl<BattleValueCtrl>();
    EXPECT_FALSE(valueCtrl.killWayList.empty());
    EXPECT_GT(valueCtrl.Result->TotalReward(), 0);
    game.Play("wait-window MainResultAdsPop\nwait 1");
    const auto& offerWindow = *UIController::Instance().currentUI()->viewBase()->object;
    EXPECT_EQ(offerWindow.Child("Panel/Amount/Number")->Get<Text>()->text,
              "+" + Grouped(valueCtrl.Result->TotalReward()));
    game.Play("key back");
    EXPECT_TRUE(game.Until([this] { return !battle.Level() && RealGame::IsAtRest(); }, 60));
}

// `tools/pack` also makes levels from the files of an older editor.
TEST_F(MissionTest, AlsoHasALevelFromTheOlderEditor) {
    const auto level = Older::GetLevelData(150101);
    ASSERT_TRUE(level);
    ASSERT_EQ(level->nodes.size(), 1u);
    EXPECT_EQ(level->nodes[0]->timeMax, 90);
    EXPECT_EQ(level->nodes[0]->aiInfo.size(), 1u);
    EXPECT_EQ(level->nodes[0]->propsInfo[0].pos, Vector3(0, 1, 20));
}

TEST_F(MissionTest, ARestartResetsTheNodeCompletely) {
    game.Play("battle 1\nrest 1");
    battle.GetCtrl<BattleValueCtrl>()->AddBonus(nullptr, nullptr, {{.name = "ThroughHead", .bonus = 5}});
    game.Play("restart\nrestart");
    // A restart takes the bonus back, because the next attempt can earn it again.
    EXPECT_EQ(battle.GetCtrl<BattleValueCtrl>()->sumBonus.value, 0);
    EXPECT_EQ(battle.animals->CurrentNodeAIs.size(), 2u);
    game.Play("shoot-can");
    ASSERT_TRUE(ReachesNode("watch"));
}

TEST_F(MissionTest, LeavingRightAfterAVictoryPaysAndOpensTheMainScreen) {
    const int64_t initialGold = PlayerOtherModes::Instance().gold.OwnCount();
    game.Play("battle 4");
    battle.GetCtrl<BattleValueCtrl>()->AddBonus(nullptr, nullptr, {{.name = "ThroughHead", .bonus = 5}});
    battle.GetCtrl<BattleTaskCtrl>()->NextNode();
    game.Play("wait 0.5"); // the node ends a second after its last task
    battle.ExitBattle(OutGameStation::Break);
    ASSERT_TRUE(game.Until([this] { return !battle.Level() && RealGame::IsAtRest(); }, 60));
    EXPECT_EQ(PlayerOtherModes::Instance().gold.OwnCount(), initialGold + 5);
    EXPECT_FALSE(UIController::Instance().Get(WinName::MainResultAdsPop)->isVisiable());
}

TEST_F(MissionTest, LeavingDuringTheFirstCutSceneEndsAllSteps) {
    LogCapture log;
    battle.EnterBattle(*ChapterController::Instance().FindMission(150101));
    ASSERT_TRUE(game.Until([] { return FindFirst<AnimatorObject>() != nullptr; }));
    battle.ExitBattle(OutGameStation::Break);
    ASSERT_TRUE(game.Until([this] { return !battle.Level() && RealGame::IsAtRest(); }, 60));
    game.Play("wait 61"); // by then, a step that hangs would be in the log
    EXPECT_EQ(log.Errors(), 0) << log.Text();
}

TEST_F(MissionTest, PeopleWhoAreDueAfterTheNodesEndDontAppear) {
    game.Play("battle 1");
    Roster& roster = *battle.GetCtrl<Roster>();
    const BattleData& statistics = BattleStatistics::Now()->Data;
    GameData::AIItem lateEntry = battle.Level()->nodeInfos[2].aiInfo.aiItems.front();
    lateEntry.UID = 99;
    lateEntry.delayCreate = "5";
    lateEntry.delayCreateCount = 2;
    battle.Run(roster.CreateRepeatedly(lateEntry));
    EXPECT_EQ(statistics.CurNodeDelayCreateNPC, 2);
    ASSERT_TRUE(game.Until([&] { return bool(roster.GetAiByUID(99)); }, 6));
    EXPECT_EQ(statistics.CurNodeDelayCreateNPC, 1);
    battle.GetCtrl<BattleTaskCtrl>()->NextNode();
    ASSERT_TRUE(ReachesNode("watch"));
    game.Play("wait 6");
    EXPECT_FALSE(roster.GetAiByUID(99));
    EXPECT_EQ(statistics.CurNodeDelayCreateNPC, 0);
}

} // namespace
