// Parts of a battle without a match: how a shot is passed on, and which change of the game's speed has
// priority.
#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/data/levels/LevelInfo.h"
#include "game/time/Timer.h"
#include "tests/battle/FakeHud.h"

using namespace game;

namespace {

TEST(BattleFront, AShotLocksTheRifleUntilTheMatchHasProcessedIt) {
    Runtime runtime;
    FakeHud hud;
    std::function<void()> onResolved;
    std::vector<int> scores;
    Hunt().OnBulletResult = [&](const HuntShootMath&, const HuntShootScore& score,
                                std::function<void()> callback) {
        scores.push_back(score.Score);
        onResolved = std::move(callback);
    };
    hud.onTouchEnd = [](bool isAi) { return HuntShootScore{.Score = isAi ? 7 : 10}; };
    auto fire = [&](bool isAi) {
        hud.OnDragDown({}, isAi);
        hud.OnDragUp({}, isAi);
    };
    fire(false);
    fire(false); // the bullet is still flying
    EXPECT_EQ(scores, (std::vector{10}));
    onResolved();
    fire(true);
    onResolved();
    hud.OnDragDown({}, true);
    hud.AICancleFire();
    hud.OnDragUp({}, true);
    EXPECT_EQ(scores, (std::vector{10, 7}));
}

TEST(BattleFront, AChangeOfSpeedIsOnlyReplacedByOneOfAtLeastItsPriority) {
    Runtime runtime;
    BattleTimerCtrl clock;
    const struct {
        float targetSpeed; // 0 = back to normal
        int order;
        float expectedSpeed;
    } changes[] = {{0.5f, 5, 0.5f}, {0.3f, 3, 0.5f},  {0, 3, 0.5f},    {0.7f, 7, 0.7f},
                   {0, 10, 1},      {0.2f, -1, 0.2f}, {0.9f, 9, 0.2f}, {0, 10, 0.2f},
                   {0, -1, 1},      {0.4f, -7, 0.4f}, {0, 0, 1}};
    for (const auto& [targetSpeed, order, expectedSpeed] : changes) {
        targetSpeed > 0 ? clock.FreezeEnvironment(targetSpeed, order) : clock.UnFreezeEnvironment(order);
        EXPECT_EQ(Time::scale, expectedSpeed) << targetSpeed << " by order " << order;
        EXPECT_FLOAT_EQ(Time::fixedStep, expectedSpeed * 0.02f);
    }
    clock.OnRestart(LevelInfo());
    clock.FreezeEnvironment(0.03f);
    clock.OnExit(OutGameStation::Win);
    EXPECT_EQ(Time::scale, 1);
    EXPECT_FALSE(clock.timeClock->isActive);
}

} // namespace
