// The sides of a battle for one, each by itself: its clock, its tasks, what kills are worth, and older
// levels.
#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/campaign/battle/InitGlobalNpc.h"
#include "game/campaign/levels/KillWay.h"
#include "game/campaign/levels/PointGroup.h"
#include "game/world/levels/older/GameLevelInfo.h"
#include "game/world/levels/older/MapEditorData.h"

using namespace game;

namespace {

TEST(Clock, APauseEndsAtTheSpeedThatWasAskedForMeanwhile) {
    engine::Runtime runtime;
    BattleTimerCtrl clock;
    clock.FreezeEnvironment(0.2f);
    clock.OnPause();
    EXPECT_EQ(engine::Time::scale, 0);
    clock.OnContinue();
    EXPECT_EQ(engine::Time::scale, 0.2f);
    clock.OnPause();
    clock.UnFreezeEnvironment(); // the hit has been looked at
    EXPECT_EQ(engine::Time::scale, 0);
    clock.OnContinue();
    EXPECT_EQ(engine::Time::scale, 1);
}

TEST(Groups, GiveEachFreePointOnce) {
    engine::Runtime runtime;
    struct Fighter : engine::Object, IRole {
        Ref<Transform> view() const override { return nullptr; }
        Ref<Transform> GetHeadPoint() const override { return nullptr; }
        Ref<Transform> GetChestPoint() const override { return nullptr; }
        bool isDead() const override { return false; }
    } first, second, third;
    PointGroup group;
    group.spawnPoints.resize(3);
    for (int i = 0; i < 3; ++i) group.spawnPoints[static_cast<size_t>(i)].id = i;
    PVPPointItem* place = group.AddRole(&first, 1);
    ASSERT_TRUE(place && group.AddRole(&second, 1));
    EXPECT_FALSE(group.AddRole(&third, 1)); // only that one is left
    EXPECT_EQ(group.AliveCount(), 2);
    group.RemoveRole(*place);
    EXPECT_EQ(group.AliveCount(), 1);
    EXPECT_EQ(group.AddRole(&third, 1), place);
}

TEST(Bonuses, AreSummedWithoutANameAndOrderedByTheirRow) {
    const Bonus head(KillWayInfo{"head", 3, 2}), far(KillWayInfo{"far", 4, 1});
    EXPECT_EQ((head + far).value, 7);
    EXPECT_EQ((head + far).name, "");
    EXPECT_EQ((2 * head / 4).value, 1.5f);
    EXPECT_GT(head.CompareTo(far), 0);
}

TEST(GlobalNpc, FromMidRouteGoesOnFromTheMiddle) {
    Level::AIItem item;
    item.patrolPoint = {"0_0_0", "1_0_0"};
    InitGlobalNpc::FromMidRoute(item);
    EXPECT_EQ(item.patrolPoint.size(), 2u);
    item.patrolPoint = {"0_0_0", "1_0_0", "2_0_0", "3_0_0", "4_0_0"};
    InitGlobalNpc::FromMidRoute(item);
    EXPECT_EQ(item.patrolPoint, (Texts{"2_0_0", "3_0_0", "4_0_0"}));
    EXPECT_EQ(item.createPoint, "2_0_0");
    EXPECT_EQ(item.createDir, "0_90_0");
}

TEST(OlderLevels, AreMadeOfWhatIsActiveInTheEditor) {
    engine::Runtime runtime;
    Older::MapEditorData map;
    map.nodeData.resize(3);
    map.nodeData[0].ID = 1;
    map.nodeData[1].isActive = false;
    map.nodeData[2].ID = 3;
    map.nodeData[2].isMissionStart = true;
    map.nodeData[2].timeMax = "90";
    Older::MapEditorAI_1 guard;
    guard.goodData.clear();
    map.nodeData[2].AiInfo.AiItem = {guard};
    Older::MapEditorTask_2 task;
    task.taskID = "NobodyKnowsIt";
    map.nodeData[2].taskInfo.predicate[0].item = {task};

    const Older::GameLevelInfo level(map.Convert(7));
    ASSERT_EQ(level.nodes.size(), 2u);
    const Older::GameNodeEvent &first = *level.nodes[0], &last = *level.nodes[1];
    EXPECT_EQ(first.playerInfo.Ulimit, -60);
    EXPECT_EQ(first.timeMax, 0);
    EXPECT_TRUE(first.IsSuccess()); // it asks for nothing
    EXPECT_FALSE(first.IsFail());
    EXPECT_EQ(last.m_data.ID, 3);
    EXPECT_EQ(last.timeMax, 90);
    EXPECT_EQ(last.aiInfo[0].goodInfo.size(), 7u);
    EXPECT_FALSE(last.IsSuccess()); // what it asks for isn't known
}

} // namespace
