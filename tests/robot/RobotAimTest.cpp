// A rival who aims by himself, at the wolf in the valley.
#include "game/battle/robot/RobotAim.h"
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
