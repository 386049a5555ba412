// A rival who aims by himself, at the wolf in the valley.
#include "game/duel/robot/RobotAim.h"
#include "game/data/levels/LevelInfo.h"
#include "game/duel/robot/BattleHuntRecoder.h"
#include "tests/gun/Range.h"

using namespace game;

namespace {

TEST_F(Range, ARivalHitsTheRingThatHisLevelRolls) {
    Hunt().CurPlayPreyAnim = RouteNamed(wolf->CurPath);
    wolf->aiView->Timeline->Pause();
    HuntingAiLevel master;
    master.Weight10 = 5;
    RobotAim rival(master);
    rival.StartShot(wolf.get());
    ASSERT_TRUE(FramesUntil([&] { return result.has_value(); }, 20));
    EXPECT_GT(result->Ring, 8);
    EXPECT_EQ(result->Ai, wolf.get());
}

TEST_F(Range, ARivalWithoutARecordedTurnAimsHimselfOnlyWhereHeMay) {
    Hunt().CurPlayPreyAnim = RouteNamed(wolf->CurPath);
    wolf->aiView->Timeline->Pause();
    Hunt().HunterRobot = std::make_shared<HunterRobot>(HunterRobot{.Level = 1});
    BattleHuntRecoder turns;
    turns.OnBattleStart(false, {});
    EXPECT_FALSE(FramesUntil([&] { return result.has_value(); }, 9));
    Hunt().HunterRobot->AimsHimself = true;
    turns.OnBattleStart(false, {});
    EXPECT_TRUE(FramesUntil([&] { return result.has_value(); }, 20));
}

TEST(RobotAim, RollsRingsByTheirWeights) {
    HuntingAiLevel level;
    EXPECT_EQ(RobotAim::calcRings(level), 1);
    level.Weight3 = 100;
    level.Weight9 = 300;
    int nines = 0;
    for (int i = 0; i < 400; ++i) {
        int ring = RobotAim::calcRings(level);
        ASSERT_TRUE(ring == 3 || ring == 9) << ring;
        nines += ring == 9;
    }
    EXPECT_NEAR(nines, 300, 40);
}

} // namespace
