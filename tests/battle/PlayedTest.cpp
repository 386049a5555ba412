// A new player's path through the real windows: welcome, a miss, a long pause, the first kill, the main
// screen, a duel, and back.
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "game/player/HunterPlayer.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

namespace {

constexpr const char* kScript = R"(
tap HunterGuideStart/StartBtn
tap NextBtn
wait 0.5
tap NextBtn
wait 0.5
tap NextBtn
wait 3
press 0 0
wait 1.2
move 900 400 0.2
lift
wait 100
shoot Heart
tap BattleEndPanel/CloseBtn
tap HunterGuideBattleEnd/EnterBtn
wait-window HunterMainUI
wait 1
tap StartBtn
hunt 100
tap BattleEndPanel/CloseBtn
tap CloseClick
wait-window HunterMainUI
wait 5
)";

TEST(Played, FromTheWelcomeThroughADuelToTheMainScreen) {
    LogCapture log;
    {
        RealGame game;
        ASSERT_NO_THROW(game.Play(kScript)) << log.Text();
        const HunterPlayer& hunter = *HunterPlayer::hunterPlayer;
        EXPECT_EQ(hunter.Guide, 1);
        EXPECT_EQ(hunter.BattleCount, 1);
        EXPECT_EQ(hunter.BattleWinCount, hunter.HunterScore > 0);
        EXPECT_EQ(Time::scale, 1);
    }
    EXPECT_FALSE(log.Has("waits for")) << log.Text(); // logged if a step or a kill replay never ends
    EXPECT_FALSE(log.Has("turn made")) << log.Text(); // logged if a replayed turn gets another score
}

} // namespace
