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
    int second = 0, runs = 0;
    auto leaving = Timer::Create(0.05f), staying = Timer::Create(0.05f), again = Timer::Create(0.05f);
    leaving->OnComplete.Add([&] { leaving->Stop(); });
    staying->OnComplete.Add([&] { ++second; });
    again->OnComplete.Add([&] {
        if (++runs < 3) again->Restart();
    });
    for (auto& timer : {leaving, staying, again}) timer->Start();
    Frames(1, 0.1);
    EXPECT_EQ(second, 1);
    leaving->Start(); // has no effect after `Stop`
    Frames(5, 0.1);
    EXPECT_EQ(second, 1);
    EXPECT_EQ(runs, 3);
    EXPECT_EQ(leaving->remainTime, 0);
}

TEST_F(TimerTest, AFailingHandlerIsLoggedOnceAndStopsNoOther) {
    auto fail = [] { throw std::runtime_error("the disk is full"); };
    int updates = 0, completions = 0;
    auto first = Timer::Create(0.5f), second = Timer::Create(0.5f);
    for (auto& timer : {first, second}) {
        timer->OnUpdate.Add(fail);
        timer->OnUpdate.Add([&] { ++updates; });
        timer->OnComplete.Add(fail);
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
    auto held = Timer::Create(0.1f), named = Timer::Create(0.1f, "chest"), toast = Timer::Create(0.1f);
    for (auto& timer : {held, named, toast}) timer->Start();
    std::weak_ptr<Timer> left = toast;
    named = toast = nullptr;
    Frames(1, 0.05);
    EXPECT_FALSE(left.expired());
    Frames(2, 0.05);
    EXPECT_TRUE(left.expired());
    EXPECT_TRUE(TimerMgr::Instance().GetTimer("chest"));
    held->Restart();
    Frames(1, 0.05);
    EXPECT_NEAR(held->remainTime, 0.05, 1e-3);
}

TEST_F(TimerTest, ScaledTimersPauseWithTheGameAndMinusOneNeverEnds) {
    auto scaled = Timer::Create(1), real = Timer::Create(1), endless = Timer::Create(Timer::kNeverRunsDown);
    real->SetUpdate(false);
    for (auto& timer : {scaled, real, endless}) timer->Start();
    Time::scale = 0;
    Frames(5, 0.1);
    EXPECT_EQ(scaled->remainTime, 1);
    EXPECT_NEAR(real->remainTime, 0.5, 1e-3);
    EXPECT_EQ(endless->remainTime, -1);
    EXPECT_TRUE(endless->isActive);
}

// ---- Async functions ----

Async::Task WaitAndNote(float seconds, int id, std::vector<int>& notes) {
    co_await Async::WaitforSeconds(seconds);
    notes.push_back(id);
}

Async::Task EachFrame(int& count) {
    for (;;) {
        co_await Async::WaitForEndOfFrame();
        ++count;
    }
}

Async::Task Fails() {
    co_await Async::WaitforSeconds(0);
    throw std::runtime_error("lost");
}

TEST_F(TimerTest, AWaitThatEndsDoesntAffectOthers) {
    std::vector<int> notes;
    int frames = 0;
    Fails(); // must not end the others
    WaitAndNote(0.2f, 1, notes);
    WaitAndNote(0.2f, 2, notes);
    EachFrame(frames);
    Frames(3, 0.1);
    EXPECT_EQ(notes, (std::vector{1, 2}));
    int before = frames;
    Frames(10, 0.1);
    EXPECT_EQ(frames, before + 10);
}

TEST_F(TimerTest, TimersAreRemovedByNameOrAutomatically) {
    int ends = 0;
    auto killed = Timer::Create(0.05f);
    killed->OnComplete.Add([&] { ++ends; });
    Moments::AutoKill(*killed);
    killed->Start();
    auto chest = Timer::Create(1, "chest");
    chest->Start();
    TimerMgr::Instance().RemoveTimer("chest");
    Frames(2, 0.1);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(chest->remainTime, 1);
    EXPECT_EQ(TimerMgr::Instance().GetTimer("chest"), nullptr);
    killed->Restart(); // has no effect any more
    Frames(2, 0.1);
    EXPECT_EQ(ends, 1);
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
    int calls = 0, others = 0;
    SecondClock::AddClock("three", 0.15f, true, [&] { return ++calls < 3; });
    SecondClock::AddClock("ends another", 0.1f, false, [&] {
        SecondClock::StopTimer("never");
        return true;
    });
    SecondClock::AddClock("never", 0.1f, false, [&] { return ++others; });
    Frames(20, 0.1);
    EXPECT_EQ(calls, 3);
    EXPECT_EQ(others, 0);
}

} // namespace
