// Replays recorded touches and compares the calls they make.
#include <gtest/gtest.h>

#include "game/core/FormatText.h"
#include "game/duel/robot/TouchReplay.h"

using namespace game;

namespace {

struct RecordingInput : AimInput {
    std::vector<std::string> calls;
    void Record(const char* call, Vector2 position) {
        calls.push_back(FormatText("{0} {1} {2}", call, position.x, position.y));
    }
    void OnDragDown(Vector2 position, bool) override { Record("press", position); }
    void OnDragCb(Vector2 position, bool) override { Record("move", position); }
    void OnDragUp(Vector2 position, bool) override { Record("release", position); }
    void AICancleFire() override { calls.push_back("cancel"); }
};

std::vector<std::string> ReplayTouch(const BRShootInfo& shot, const std::vector<double>& routeTimes,
                                     float scale = 1) {
    RecordingInput input;
    TouchReplay replay(shot, scale);
    for (double routeTime : routeTimes)
        replay.Follow(routeTime, input, [&] { input.calls.push_back("arm"); });
    if (replay.IsDone()) input.calls.push_back("done");
    return input.calls;
}

using Calls = std::vector<std::string>;

TEST(TouchReplay, MovesAlongTheRecordedRouteAndSkipsLateTouches) {
    BRShootInfo shot{.IsShoot = true, .Operate = {{1, 0, 0}, {1.2, 10, 1}, {1.4, 20, 2}, {1.6, 30, 3}}};
    EXPECT_EQ(
        ReplayTouch(shot, {0.9, 1, 1.1, 1.5, 1.55, 1.6, 1.7}),
        (Calls{"press 0 0", "move 25 2.5", "move 27.5 2.75", "move 30 3", "arm", "release 30 3", "done"}));
    EXPECT_EQ(ReplayTouch(shot, {5, 5}, 0.5f), (Calls{"press 0 0", "arm", "release 15 1.5", "done"}));
    shot.IsShoot = false;
    EXPECT_EQ(ReplayTouch(shot, {5, 5}), (Calls{"press 0 0", "cancel", "release 30 3", "done"}));
    shot.Operate.resize(1);
    EXPECT_EQ(ReplayTouch(shot, {5, 5}), (Calls{"press 0 0", "done"}));
}

TEST(TouchReplay, RaisesTheRifleEarlyOnRequest) {
    const BRShootInfo shot{.IsShoot = true, .Operate = {{1, 0, 0}, {1.2, 10, 1}, {1.4, 20, 2}}};
    RecordingInput input;
    TouchReplay replay(shot, 1);
    for (int i = 0; i < 2; ++i) replay.PressNow(input);
    for (double time : {0.9, 1.1, 1.3, 1.5}) replay.Follow(time, input, [] {});
    EXPECT_EQ(input.calls, (Calls{"press 0 0", "move 0 0", "move 5 0.5", "move 15 1.5", "release 20 2"}));
}

} // namespace
