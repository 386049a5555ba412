// The nodes of the proving mission that have people.
#include "game/battle/BattleAICtrl.h"
#include "game/campaign/people/Villager.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "tests/campaign/Mission.h"

using namespace game;

namespace {

struct PeopleInMission : InMission {
    Ref<AIBase> Person(int UID) const {
        const auto* roster = battle.animals; // null when the battle is over
        for (const Ref<AIBase>& each : roster ? roster->CurrentNodeAIs : std::vector<Ref<AIBase>>())
            if (each && each->AiInfo.UID == UID) return each;
        return nullptr;
    }
};

TEST_F(PeopleInMission, AreObservedUntilAShotScaresThem) {
    game.Play("battle 2");
    EXPECT_TRUE(game.Until([&] { return Person(11)->state() == AIState::Patrol; }, 5));
    game.Play("wait 5");
    EXPECT_TRUE(battleResults.empty());
    game.Play("fire-at 10"); // a deer
    EXPECT_TRUE(game.Until([&] { return Person(13)->state() == AIState::Scare; }, 10));
    EXPECT_TRUE(ReachesNode("fight"));
}

TEST_F(PeopleInMission, FightUntilTheHunterOrAllOfThemAreDead) {
    const auto isDead = [] { return Player::player->role->ContainBuff(BuffID::Death); };
    game.Play("battle 3\ngun 130101\nwait 2");
    EXPECT_EQ(Person(31)->state(), AIState::Idle);
    game.Play("fire-at 30"); // a deer; everybody hears the shot
    EXPECT_TRUE(game.Until([&] { return bool(Person(36)); }, 20)) << "help comes when it is called";
    ASSERT_TRUE(game.Until(isDead, 40));
    game.Play("restart");
    EXPECT_FALSE(isDead());
    EXPECT_FALSE(Person(36));

    for (int UID : {33, 31, 32, 34, 35, 36}) // first the one who attacks with a bat
        for (int shots = 0; battleResults.empty() && Person(UID) && !Person(UID)->isDead() && shots < 20;
             ++shots)
            game.Play("fire-at " + std::to_string(UID) + "\nwait 0.3");
    EXPECT_TRUE(game.Until([&] { return battle.Node()->nodeID == 4; }, 5));
    EXPECT_TRUE(battleResults.empty());
}

} // namespace
