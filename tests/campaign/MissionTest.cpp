// The proving mission, node by node, as a battle for one: undrawn, by the steps that a developer calls.
#include <gtest/gtest.h>

#include "game/battle/BattleAICtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/campaign/battle/BattleTaskInfo.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/levels/NPCPointEvent.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/player/Player.h"
#include "game/world/animals/AIBase.h"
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
    game.Play("shoot");
    ASSERT_TRUE(GoesOnTo("watch"));
}

TEST_F(MissionTest, ANodeThatBeginsAnewIsAsGoodAsNew) {
    game.Play("battle 1\nrest 1\nrestart\nrestart");
    EXPECT_EQ(battle.GetCtrl<BattleAICtrl>()->CurrentNodeAIs.size(), 2u);
    game.Play("shoot");
    ASSERT_TRUE(GoesOnTo("watch"));
}

} // namespace
