// The nodes with people, as a developer calls them.
#include <gtest/gtest.h>

#include "game/battle/BattleAICtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/people/Villager.h"
#include "game/core/EventCenter.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

namespace {

struct PeopleInMission : testing::Test {
    RealGame game{{.proving = true}};
    MissionBattle& battle = MissionBattle::Instance();
    std::vector<bool> results;

    PeopleInMission() {
        EventCenter::GetEvent(ConstKey::Event_BattleResult)->Register([this](bool isWon, int) {
            results.push_back(isWon);
        });
    }
    Ref<AIBase> Who(int UID) const {
        for (const Ref<AIBase>& each : battle.GetCtrl<BattleAICtrl>()->CurrentNodeAIs)
            if (each && each->AiInfo.UID == UID) return each;
        return nullptr;
    }
};

TEST_F(PeopleInMission, AreWatchedUntilAShotScaresThem) {
    game.Play("battle 2");
    EXPECT_TRUE(game.Until([&] { return Who(11)->state() == AIState::Patrol; }, 5));
    EXPECT_FALSE(game.Until([&] { return !results.empty(); }, 5));
    game.Play("fire-at 10"); // a deer
    EXPECT_TRUE(game.Until([&] { return Who(13)->state() == AIState::Scare; }, 10));
    ASSERT_TRUE(game.Until([&] { return !results.empty(); }, 40));
    EXPECT_EQ(results, std::vector{true});
}

} // namespace
