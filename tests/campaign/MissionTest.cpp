// The proving mission, node by node, as a battle for one: undrawn, by the steps that a developer calls.
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/HuntEvents.h"
#include "game/campaign/battle/BattleTaskInfo.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/levels/NPCPointEvent.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/player/Player.h"
#include "game/world/animals/AIBase.h"
#include "game/world/levels/older/GameLevelInfo.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

namespace {

struct MissionTest : testing::Test {
    RealGame game{{.proving = true}};
    MissionBattle& battle = MissionBattle::Instance();
    std::vector<bool> results;

    MissionTest() {
        EventCenter::GetEvent(ConstKey::Event_BattleResult)->Register([this](bool isWon, int) {
            results.push_back(isWon);
        });
    }
    bool GoesOnTo(const std::string& node) {
        return game.Until([&] { return battle.Node() && battle.Node()->nodeTitle == node; }, 60);
    }
};

TEST_F(MissionTest, TheRangeIsWonWhenItsCanLies) {
    game.Play("battle 1");
    EXPECT_EQ(battle.Node()->nodeTitle, "range");
    EXPECT_EQ(BattleController::Instance().CurrentBattleType(), BattleType::PVE);
    EXPECT_FALSE(game.Until([this] { return !results.empty(); }, 3)); // the can stands
    game.Play("shoot-can");
    ASSERT_TRUE(GoesOnTo("watch"));
}

// The editor's own file is packed as a level.
TEST_F(MissionTest, HasAnOlderLevelToo) {
    const auto level = Older::GetLevelData(150101);
    ASSERT_TRUE(level);
    ASSERT_EQ(level->nodes.size(), 1u);
    EXPECT_EQ(level->nodes[0]->timeMax, 90);
    EXPECT_EQ(level->nodes[0]->aiInfo.size(), 1u);
    EXPECT_EQ(level->nodes[0]->propsInfo[0].pos, Vector3(0, 1, 20));
}

TEST_F(MissionTest, ANodeThatBeginsAnewIsAsGoodAsNew) {
    game.Play("battle 1\nrest 1\nrestart\nrestart");
    EXPECT_EQ(battle.GetCtrl<BattleAICtrl>()->CurrentNodeAIs.size(), 2u);
    game.Play("shoot-can");
    ASSERT_TRUE(GoesOnTo("watch"));
}

} // namespace
