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
    HuntingAiLevel master;
    master.Weight10 = 5;
    RobotAim rival(master);
    rival.StartShot(wolf.get());
    ASSERT_TRUE(FramesUntil([&] { return result.has_value(); }, 20));
    EXPECT_GT(result->Ring, 8);
    EXPECT_EQ(result->Ai, wolf.get());
}

TEST_F(Range, ARivalWithoutARecordingOnlyAimsIfItIsAllowed) {
    Hunt().CurPlayPreyAnim = RouteNamed(wolf->CurPath);
    wolf->aiView->Timeline->Pause();
    Hunt().HunterRobot = std::make_shared<HunterRobot>(HunterRobot{.Level = 1});
    BattleHuntRecoder turns;
    turns.OnBattleStart(false, {});
    EXPECT_FALSE(FramesUntil([&] { return result.has_value(); }, 9));
    Hunt().HunterRobot->AimsWithoutRecording = true;
    turns.OnBattleStart(false, {});
    EXPECT_TRUE(FramesUntil([&] { return result.has_value(); }, 20));
}

TEST_F(Range, ARivalUsesTheAimPointsOfTheModelIfThereAreAny) {
    HuntAITransform& view = *wolf->aiView;
    EXPECT_TRUE(RobotAim::GetAimPoint(view, 10));
    view.AimPoint910.clear();
    EXPECT_FALSE(RobotAim::GetAimPoint(view, 10)) << "then it aims beside the heart";
    const Ref<Transform> places[] = {Create("34")->transform, Create("56")->transform,
                                     Create("78")->transform, Create("910")->transform};
    view.AimPoint34 = {places[0]}, view.AimPoint56 = {places[1]};
    view.AimPoint78 = {places[2]}, view.AimPoint910 = {places[3]};
    const std::pair<int, int> rings[] = {{1, 0}, {4, 0}, {5, 1}, {6, 1}, {7, 2}, {8, 2}, {9, 3}, {10, 3}};
    for (const auto& [ring, place] : rings)
        EXPECT_EQ(RobotAim::GetAimPoint(view, ring), places[place]) << ring;

    view.Timeline->Pause();
    places[0]->object->SetParent(view.object);
    places[0]->SetPosition(Part(E_BodyPort::Lung)->transform->Position());
    Hunt().CurPlayPreyAnim = RouteNamed(wolf->CurPath);
    HuntingAiLevel clumsy;
    clumsy.Weight1 = 5;
    RobotAim rival(clumsy);
    rival.StartShot(wolf.get());
    ASSERT_TRUE(FramesUntil([&] { return result.has_value(); }, 20));
    EXPECT_EQ(result->Ai, wolf.get()) << "ring 1 beside the heart would be a miss";
}

TEST(RobotAim, DrawsRingsByTheirWeights) {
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
