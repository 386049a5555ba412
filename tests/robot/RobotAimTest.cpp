// A rival that aims without a recording, at the wolf in the valley.
#include "game/duel/robot/RobotAim.h"
#include "game/data/levels/LevelInfo.h"
#include "game/duel/robot/BattleHuntRecoder.h"
#include "tests/gun/Range.h"

using namespace game;

namespace {

TEST_F(Range, ARivalHitsTheRingThatWasDrawnForItsLevel) {
    Hunt().CurPlayPreyAnim = RouteNamed(wolf->CurPath);
    wolf->aiView->Timeline->Pause();
    HuntingAiLevel masterLevel;
    masterLevel.Weight10 = 5;
    RobotAim rival(masterLevel);
    rival.StartShot(wolf.get());
    ASSERT_TRUE(FramesUntil([&] { return result.has_value(); }, 20));
    EXPECT_GT(result->Ring, 8);
    EXPECT_EQ(result->Ai, wolf.get());
}

TEST_F(Range, ARivalWithoutARecordingOnlyAimsIfItIsAllowed) {
    Hunt().CurPlayPreyAnim = RouteNamed(wolf->CurPath);
    wolf->aiView->Timeline->Pause();
    Hunt().HunterRobot = std::make_shared<HunterRobot>(HunterRobot{.Level = 1});
    BattleHuntRecoder recorder;
    recorder.OnBattleStart(false, {});
    EXPECT_FALSE(FramesUntil([&] { return result.has_value(); }, 9));
    Hunt().HunterRobot->AimsWithoutRecording = true;
    recorder.OnBattleStart(false, {});
    EXPECT_TRUE(FramesUntil([&] { return result.has_value(); }, 20));
}

TEST_F(Range, ARivalUsesTheAimPointsOfTheModelIfThereAreAny) {
    HuntAITransform& view = *wolf->aiView;
    EXPECT_TRUE(RobotAim::GetAimPoint(view, 10));
    view.AimPoint910.clear();
    EXPECT_FALSE(RobotAim::GetAimPoint(view, 10)) << "then it aims beside the heart";
    const Ref<Transform> aimPoints[] = {Create("34")->transform, Create("56")->transform,
                                        Create("78")->transform, Create("910")->transform};
    view.AimPoint34 = {aimPoints[0]}, view.AimPoint56 = {aimPoints[1]};
    view.AimPoint78 = {aimPoints[2]}, view.AimPoint910 = {aimPoints[3]};
    const std::pair<int, int> rings[] = {{1, 0}, {4, 0}, {5, 1}, {6, 1}, {7, 2}, {8, 2}, {9, 3}, {10, 3}};
    for (const auto& [ring, pointIndex] : rings)
        EXPECT_EQ(RobotAim::GetAimPoint(view, ring), aimPoints[pointIndex]) << ring;

    view.Timeline->Pause();
    aimPoints[0]->object->SetParent(view.object);
    aimPoints[0]->SetPosition(Part(E_BodyPort::Lung)->transform->Position());
    Hunt().CurPlayPreyAnim = RouteNamed(wolf->CurPath);
    HuntingAiLevel clumsyLevel;
    clumsyLevel.Weight1 = 5;
    RobotAim rival(clumsyLevel);
    rival.StartShot(wolf.get());
    ASSERT_TRUE(FramesUntil([&] { return result.has_value(); }, 20));
    EXPECT_EQ(result->Ai, wolf.get()) << "ring 1 beside the heart would be a miss";
}

TEST(RobotAim, DrawsRingsByTheirWeights) {
    HuntingAiLevel level;
    EXPECT_EQ(RobotAim::calcRings(level), 1);
    level.Weight3 = 100;
    level.Weight9 = 300;
    int nineCount = 0;
    for (int i = 0; i < 400; ++i) {
        int ring = RobotAim::calcRings(level);
        ASSERT_TRUE(ring == 3 || ring == 9) << ring;
        nineCount += ring == 9;
    }
    EXPECT_NEAR(nineCount, 300, 40);
}

} // namespace
