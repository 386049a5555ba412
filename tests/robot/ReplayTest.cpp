// Replays recorded touches and compares the calls they make.
#include <gtest/gtest.h>

#include "game/core/FormatText.h"
#include "game/duel/robot/TouchReplay.h"

using namespace game;

namespace {

struct RecordingInput : AimInput {
    std::vector<std::string> said;
    void Record(const char* what, Vector2 at) { said.push_back(FormatText("{0} {1} {2}", what, at.x, at.y)); }
    void OnDragDown(Vector2 at, bool) override { Record("press", at); }
    void OnDragCb(Vector2 at, bool) override { Record("move", at); }
    void OnDragUp(Vector2 at, bool) override { Record("release", at); }
    void AICancleFire() override { said.push_back("cancel"); }
};

std::vector<std::string> Play(const BRShootInfo& shot, const std::vector<double>& times, float scale = 1) {
    RecordingInput input;
    TouchReplay replay(shot, scale);
    for (double time : times) replay.Follow(time, input, [&] { input.said.push_back("arm"); });
    if (replay.Done()) input.said.push_back("done");
    return input.said;
}

using Said = std::vector<std::string>;

TEST(TouchReplay, MovesAlongTheRecordedRouteAndSkipsLateTouches) {
    BRShootInfo shot{.IsShoot = true, .Operate = {{1, 0, 0}, {1.2, 10, 1}, {1.4, 20, 2}, {1.6, 30, 3}}};
    EXPECT_EQ(
        Play(shot, {0.9, 1, 1.1, 1.5, 1.55, 1.6, 1.7}),
        (Said{"press 0 0", "move 25 2.5", "move 27.5 2.75", "move 30 3", "arm", "release 30 3", "done"}));
    EXPECT_EQ(Play(shot, {5, 5}, 0.5f), (Said{"press 0 0", "arm", "release 15 1.5", "done"}));
    shot.IsShoot = false;
    EXPECT_EQ(Play(shot, {5, 5}), (Said{"press 0 0", "cancel", "release 30 3", "done"}));
    shot.Operate.resize(1);
    EXPECT_EQ(Play(shot, {5, 5}), (Said{"press 0 0", "done"}));
}

TEST(TouchReplay, RaisesTheRifleEarlyOnRequest) {
    const BRShootInfo shot{.IsShoot = true, .Operate = {{1, 0, 0}, {1.2, 10, 1}, {1.4, 20, 2}}};
    RecordingInput input;
    TouchReplay replay(shot, 1);
    for (int twice = 0; twice < 2; ++twice) replay.PressNow(input);
    for (double time : {0.9, 1.1, 1.3, 1.5}) replay.Follow(time, input, [] {});
    EXPECT_EQ(input.said, (Said{"press 0 0", "move 0 0", "move 5 0.5", "move 15 1.5", "release 20 2"}));
}

} // namespace
