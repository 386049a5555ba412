#include "engine/frame/Routine.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"

using namespace engine;

namespace {

using Notes = std::vector<std::string>;

struct RoutineTest : testing::Test {
    Runtime runtime;
    Ref<SceneObject> host = Create("host");
    Notes notes;
};

Routine Inner(Notes& notes) {
    notes.push_back("inner starts");
    co_await NextFrame();
    notes.push_back("inner ends");
}

Routine Outer(Notes& notes) {
    notes.push_back("outer starts");
    co_await Inner(notes);
    notes.push_back("outer goes on");
}

TEST_F(RoutineTest, RunsAtOnceAndResumesItsCallerInTheSameFrame) {
    auto handle = StartRoutine(host, Outer(notes));
    EXPECT_EQ(notes, (Notes{"outer starts", "inner starts"}));
    runtime.Step();
    EXPECT_EQ(notes.back(), "outer goes on");
    EXPECT_FALSE(handle.Running());
}

Routine WaitFor(RoutineHandle awaited, Notes& notes) {
    co_await awaited;
    notes.push_back("waiter goes on at frame " + std::to_string(Time::frame));
}

TEST_F(RoutineTest, AWaiterResumesInTheFrameInWhichTheOtherRoutineEnds) {
    auto inner = StartRoutine(host, Inner(notes));
    StartRoutine(host, WaitFor(inner, notes));
    runtime.Step();
    EXPECT_EQ(notes.back(), "waiter goes on at frame 1");
    StartRoutine(host, WaitFor(inner, notes)); // has already ended, so there is no wait
    EXPECT_EQ(notes.size(), 4u);
}

Routine WaitSeconds(float seconds, bool isRealTime, Notes& notes) {
    if (isRealTime)
        co_await RealSeconds(seconds);
    else
        co_await Seconds(seconds);
    notes.push_back(isRealTime ? "real" : "scaled");
}

TEST_F(RoutineTest, ScaledWaitsStopWhileTheGameIsPaused) {
    Time::scale = 0;
    StartRoutine(host, WaitSeconds(0.5f, false, notes));
    StartRoutine(host, WaitSeconds(0.5f, true, notes));
    runtime.Run(1);
    EXPECT_EQ(notes, (Notes{"real"}));
    Time::scale = 2;
    runtime.Run(0.25);
    EXPECT_EQ(notes.size(), 2u);
}

struct Witness {
    bool* isDestroyed;
    ~Witness() { *isDestroyed = true; }
};

Routine RunForever(bool* isDestroyed) {
    Witness witness{isDestroyed};
    for (;;) co_await NextFrame();
}

Routine RunNested(bool* isDestroyed) {
    co_await RunForever(isDestroyed);
}

TEST_F(RoutineTest, HidingTheHostOrStoppingEndsNestedRoutinesToo) {
    bool endedByHiding = false, endedByStopping = false, endedByDestroying = false;
    auto first = StartRoutine(host, RunNested(&endedByHiding));
    host->SetActive(false);
    host->SetActive(true);
    EXPECT_FALSE(first.Running()) << "the caller may start another one at once";
    runtime.Step();
    EXPECT_TRUE(endedByHiding);

    auto second = StartRoutine(host, RunNested(&endedByStopping));
    second.Stop();
    EXPECT_TRUE(endedByStopping);

    StartRoutine(host, RunNested(&endedByDestroying));
    DestroyNow(host);
    runtime.Step();
    EXPECT_TRUE(endedByDestroying);

    LogCapture log;
    EXPECT_FALSE(StartRoutine(host, RunNested(&endedByDestroying)));
    EXPECT_EQ(log.Errors(), 1);
}

Routine WaitUntil(std::function<bool()> condition, Notes& notes) {
    co_await Until(condition);
    notes.push_back("went on");
}

TEST_F(RoutineTest, AConditionMayStopItsOwnRoutine) {
    RoutineHandle handle;
    std::vector<int> numbers(100, 7); // copied into the condition
    handle = StartRoutine(host, WaitUntil(
                                    [&handle, numbers] {
                                        handle.Stop();
                                        return numbers.back() == 7;
                                    },
                                    notes));
    runtime.Run(0.1);
    EXPECT_EQ(notes, Notes{});
    EXPECT_FALSE(handle.Running());
}

Routine ThrowInNextFrame() {
    co_await NextFrame();
    throw std::runtime_error("lost the track");
}

TEST_F(RoutineTest, AnErrorEndsOnlyItsOwnRoutine) {
    LogCapture log;
    StartRoutine(host, ThrowInNextFrame());
    StartRoutine(host, Inner(notes));
    runtime.Step();
    EXPECT_TRUE(log.Has("lost the track"));
    EXPECT_EQ(notes.back(), "inner ends");
}

TEST_F(RoutineTest, EndOfFrameWaitsComeBeforeTheDestroyQueue) {
    StartRoutine(host, [](Ref<SceneObject> object, Notes& log) -> Routine {
        co_await EndOfFrame();
        log.push_back(object ? "still here" : "gone");
        co_await EndOfFrame();
        log.push_back("a frame later");
    }(Create("doomed"), notes));
    Destroy(Find("doomed"));
    runtime.Step();
    EXPECT_EQ(notes, (Notes{"still here"}));
    runtime.Step();
    EXPECT_EQ(notes.back(), "a frame later");
}

TEST_F(RoutineTest, TimersRunOnceAndCanBeCancelled) {
    int scaledCalls = 0, realCalls = 0, callFrame = 0;
    Time::scale = 0.5f;
    After(1, Clock::Scaled, [&] { ++scaledCalls; });
    After(1, Clock::Real, [&] { ++realCalls; });
    auto cancelled = After(0, Clock::Real, [&] { ADD_FAILURE(); });
    cancelled.Cancel();
    AfterFrames(2, [&] { callFrame = static_cast<int>(Time::frame); });
    runtime.Run(1);
    EXPECT_EQ(realCalls, 1);
    EXPECT_EQ(scaledCalls, 0);
    EXPECT_EQ(callFrame, 2);
    runtime.Run(3);
    EXPECT_EQ(scaledCalls, 1);
    EXPECT_EQ(realCalls, 1);
}

} // namespace
