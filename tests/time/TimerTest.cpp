#include "game/time/Timer.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "game/core/Async.h"
#include "game/spare/time/Moments.h"
#include "game/spare/time/SecondClock.h"
#include "game/time/TimerMgr.h"
#include "tests/core/Root.h"

using namespace game;

namespace {

struct TimerTest : testing::Test {
    Runtime runtime;

    void Frames(int count, double seconds) {
        for (; count > 0; --count) {
            runtime.Step(seconds);
            TimerMgr::Instance().Update();
            Async::Update();
        }
    }
};

TEST_F(TimerTest, TenSecondsAtIntervalOneGiveTenUpdatesAndOneCompletion) {
    int updates = 0, completions = 0;
    {
        auto timer = Timer::Create(10);
        timer->SetUpdateInterval(1);
        timer->OnUpdate.Add([&] { ++updates; });
        timer->OnComplete.Add([&] { ++completions; });
        timer->Start();
    } // the manager keeps the timer alive
    Frames(110, 0.1);
    EXPECT_EQ(updates, 10);
    EXPECT_EQ(completions, 1);
}

TEST_F(TimerTest, ATimerThatIsRemovedDuringItsUpdateDoesntSkipTheNextOne) {
    int nextTimerEnds = 0, restartableRuns = 0;
    auto stoppedTimer = Timer::Create(0.05f), nextTimer = Timer::Create(0.05f),
         restartableTimer = Timer::Create(0.05f);
    stoppedTimer->OnComplete.Add([&] { stoppedTimer->Stop(); });
    nextTimer->OnComplete.Add([&] { ++nextTimerEnds; });
    restartableTimer->OnComplete.Add([&] {
        if (++restartableRuns < 3) restartableTimer->Restart();
    });
    for (auto& timer : {stoppedTimer, nextTimer, restartableTimer}) timer->Start();
    Frames(1, 0.1);
    EXPECT_EQ(nextTimerEnds, 1);
    stoppedTimer->Start(); // has no effect after `Stop`
    Frames(5, 0.1);
    EXPECT_EQ(nextTimerEnds, 1);
    EXPECT_EQ(restartableRuns, 3);
    EXPECT_EQ(stoppedTimer->remainTime, 0);
}

TEST_F(TimerTest, AFailingHandlerIsLoggedOnceAndStopsNoOther) {
    auto throwError = [] { throw std::runtime_error("the disk is full"); };
    int updates = 0, completions = 0;
    auto firstTimer = Timer::Create(0.5f), secondTimer = Timer::Create(0.5f);
    for (auto& timer : {firstTimer, secondTimer}) {
        timer->OnUpdate.Add(throwError);
        timer->OnUpdate.Add([&] { ++updates; });
        timer->OnComplete.Add(throwError);
        timer->OnComplete.Add([&] { ++completions; });
        timer->Start();
    }
    LogCapture log;
    Frames(10, 0.125);
    EXPECT_EQ(updates, 8);
    EXPECT_EQ(completions, 2);
    // Two for each timer: from the first OnUpdate, and from OnComplete.
    EXPECT_EQ(log.Errors(), 4) << log.Text();
}

TEST_F(TimerTest, EndedTimersAreRemovedUnlessTheyCanBeRestarted) {
    auto referencedTimer = Timer::Create(0.1f), namedTimer = Timer::Create(0.1f, "chest"),
         unownedTimer = Timer::Create(0.1f);
    for (auto& timer : {referencedTimer, namedTimer, unownedTimer}) timer->Start();
    std::weak_ptr<Timer> weakTimer = unownedTimer;
    namedTimer = unownedTimer = nullptr;
    Frames(1, 0.05);
    EXPECT_FALSE(weakTimer.expired());
    Frames(2, 0.05);
    EXPECT_TRUE(weakTimer.expired());
    EXPECT_TRUE(TimerMgr::Instance().GetTimer("chest"));
    referencedTimer->Restart();
    Frames(1, 0.05);
    EXPECT_NEAR(referencedTimer->remainTime, 0.05, 1e-3);
}

TEST_F(TimerTest, ScaledTimersPauseWithTheGameAndMinusOneNeverEnds) {
    auto scaledTimer = Timer::Create(1), realTimer = Timer::Create(1),
         endlessTimer = Timer::Create(Timer::kNeverRunsDown);
    realTimer->SetUpdate(false);
    for (auto& timer : {scaledTimer, realTimer, endlessTimer}) timer->Start();
    Time::scale = 0;
    Frames(5, 0.1);
    EXPECT_EQ(scaledTimer->remainTime, 1);
    EXPECT_NEAR(realTimer->remainTime, 0.5, 1e-3);
    EXPECT_EQ(endlessTimer->remainTime, -1);
    EXPECT_TRUE(endlessTimer->isActive);
}

// ---- Async functions ----

Async::Task WaitAndNote(float seconds, int id, std::vector<int>& finishedIds) {
    co_await Async::WaitforSeconds(seconds);
    finishedIds.push_back(id);
}

Async::Task CountFrames(int& count) {
    for (;;) {
        co_await Async::WaitForEndOfFrame();
        ++count;
    }
}

Async::Task ThrowLater() {
    co_await Async::WaitforSeconds(0);
    throw std::runtime_error("lost");
}

TEST_F(TimerTest, AWaitThatEndsDoesntAffectOthers) {
    std::vector<int> finishedIds;
    int frames = 0;
    ThrowLater(); // must not end the others
    WaitAndNote(0.2f, 1, finishedIds);
    WaitAndNote(0.2f, 2, finishedIds);
    CountFrames(frames);
    Frames(3, 0.1);
    EXPECT_EQ(finishedIds, (std::vector{1, 2}));
    int framesBefore = frames;
    Frames(10, 0.1);
    EXPECT_EQ(frames, framesBefore + 10);
}

TEST_F(TimerTest, TimersAreRemovedByNameOrAutomatically) {
    int endEvents = 0;
    auto autoKilledTimer = Timer::Create(0.05f);
    autoKilledTimer->OnComplete.Add([&] { ++endEvents; });
    Moments::AutoKill(*autoKilledTimer);
    autoKilledTimer->Start();
    auto chestTimer = Timer::Create(1, "chest");
    chestTimer->Start();
    TimerMgr::Instance().RemoveTimer("chest");
    Frames(2, 0.1);
    EXPECT_EQ(endEvents, 1);
    EXPECT_EQ(chestTimer->remainTime, 1);
    EXPECT_EQ(TimerMgr::Instance().GetTimer("chest"), nullptr);
    autoKilledTimer->Restart(); // has no effect any more
    Frames(2, 0.1);
    EXPECT_EQ(endEvents, 1);
}

TEST_F(TimerTest, TheHighestOrderSetsTheSpeedOfTime) {
    TimerMgr& timers = TimerMgr::Instance();
    timers.SetTimeScale(0.5f, 2);
    timers.SetTimeScale(0.1f, 1);
    EXPECT_EQ(Time::scale, 0.5f);
    EXPECT_EQ(Time::fixedStep, 0.01f);
    timers.SetTimeScale(0.2f, Curve{{0, 0}, {1, 1}}, 1, 3);
    Frames(5, 0.1);
    EXPECT_LT(Time::scale, 0.5f);
    EXPECT_GT(Time::scale, 0.2f);
    Frames(7, 0.1);
    EXPECT_EQ(Time::scale, 1);
    timers.SetTimeScale(0.1f, 2);
    EXPECT_EQ(Time::scale, 1) << "a higher order counts for the rest of the run";
}

TEST_F(TimerTest, ACallRepeatsUntilItReturnsFalse) {
    Root::AddToScene();
    int calls = 0, stoppedCalls = 0;
    SecondClock::AddClock("three", 0.15f, true, [&] { return ++calls < 3; });
    SecondClock::AddClock("ends another", 0.1f, false, [&] {
        SecondClock::StopTimer("never");
        return true;
    });
    SecondClock::AddClock("never", 0.1f, false, [&] { return ++stoppedCalls; });
    Frames(20, 0.1);
    EXPECT_EQ(calls, 3);
    EXPECT_EQ(stoppedCalls, 0);
}

} // namespace
