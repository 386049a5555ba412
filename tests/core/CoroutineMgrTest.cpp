// Tests long work in a queue, and other helpers for work in the background.
#include "game/core/CoroutineMgr.h"

#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "game/core/GM.h"
#include "game/spare/core/ActionList.h"
#include "game/spare/core/MThreadForWriteData.h"

using namespace game;

namespace {

Routine RunForever() {
    for (;;) co_await NextFrame();
}
Routine FailInNextFrame() {
    co_await NextFrame();
    throw std::runtime_error("lost the line");
}

TEST(ManagedRoutines, TheQueueContinuesHoweverARoutineEnds) {
    Runtime runtime;
    Create("GM")->Add<GM>();
    GM::Instance()->InitGame();
    CoroutineMgr& manager = *GM::Instance()->GetMgr<CoroutineMgr>();
    manager.Init({});
    auto firstRoutine = manager.CreatCoroutine(RunForever(), CoroutinePriority::Queue);
    manager.CreatCoroutine(FailInNextFrame(), CoroutinePriority::Queue);
    for (int i = 0; i < 17; ++i) manager.CreatCoroutine(RunForever(), CoroutinePriority::Queue);
    auto lastRoutine = manager.CreatCoroutine(RunForever(), CoroutinePriority::Queue);
    auto urgentRoutine = manager.CreatCoroutine(RunForever(), CoroutinePriority::High);
    runtime.Run(0.2);
    EXPECT_EQ(urgentRoutine->state(), CoroutineState::Running);
    EXPECT_EQ(lastRoutine->state(), CoroutineState::Running); // took the place of the one that failed
    auto waitingRoutine = manager.CreatCoroutine(RunForever(), CoroutinePriority::High);
    runtime.Run(0.2);
    EXPECT_EQ(waitingRoutine->state(), CoroutineState::Waiting);
    firstRoutine->Break();
    runtime.Run(0.2);
    EXPECT_EQ(waitingRoutine->state(), CoroutineState::Running);
}

Routine CountFrames(int& frames) {
    for (;; ++frames) co_await NextFrame();
}

TEST(ManagedRoutines, APausedRoutineStopsUntilItContinues) {
    Runtime runtime;
    Create("GM")->Add<GM>();
    GM::Instance()->InitGame();
    CoroutineMgr& manager = *GM::Instance()->GetMgr<CoroutineMgr>();
    manager.Init({});
    int frames = 0;
    auto countingRoutine = manager.CreatCoroutine(CountFrames(frames), CoroutinePriority::Queue);
    runtime.Run(0.2);
    countingRoutine->Pause();
    int framesAtPause = frames;
    EXPECT_GT(framesAtPause, 0);
    runtime.Run(0.2);
    EXPECT_EQ(frames, framesAtPause);
    countingRoutine->UnPause();
    runtime.Step();
    EXPECT_EQ(frames, framesAtPause + 1);
}

TEST(ManagedRoutines, CallersGetBackTheirArguments) {
    Runtime runtime;
    Create("GM")->Add<GM>();
    GM::Instance()->InitGame();
    CoroutineMgr& manager = *GM::Instance()->GetMgr<CoroutineMgr>();
    manager.Init({});
    int receivedArgument = 0, lateCompletions = 0;
    bool isDue = false;
    manager
        .CreatCoroutine(IEnumeratorCreator::WaitUntil([&] { return isDue; }), CoroutinePriority::Queue, {7})
        ->SetOnCompleteCallBack([&](CoroutineModel&, const CoroutineModel::Args& args) {
            receivedArgument = std::any_cast<int>(args.at(0));
        });
    manager.CreatCoroutine(IEnumeratorCreator::WaitTime(1, true), CoroutinePriority::Queue)
        ->SetOnCompleteCallBack([&](CoroutineModel&, const CoroutineModel::Args&) { ++lateCompletions; });
    runtime.Run(0.5);
    EXPECT_EQ(receivedArgument, 0);
    isDue = true;
    runtime.Run(0.1);
    EXPECT_EQ(receivedArgument, 7);
    manager.Dispose();
    runtime.Run(1);
    EXPECT_EQ(lateCompletions, 0);
}

TEST(ThreadForWriteData, WorksOnItsOwnThreadAndIsJoined) {
    std::thread::id threadId;
    {
        MThreadForWriteData writer([&] { threadId = std::this_thread::get_id(); });
        writer.Start();
    }
    EXPECT_NE(threadId, std::thread::id());
    EXPECT_NE(threadId, std::this_thread::get_id());
}

TEST(ActionList, EachActionStartsOnceThePreviousOneHasSucceeded) {
    for (const bool isFailing : {false, true}) {
        ActionEvent success, failure;
        std::string log;
        int disposeCalls = 0;
        ActionList list;
        for (const char letter : {'a', 'b', 'c'})
            list.AddAction(std::make_shared<ActionInfo>(ActionInfo::Definition{
                               .execute =
                                   [&, letter] {
                                       log += letter;
                                       (isFailing && letter == 'b' ? failure : success).Run();
                                   },
                               .successEvent = &success,
                               .failureEvent = &failure,
                               .onSuccess = [&] { log += '+'; },
                               .onFailure = [&] { log += '-'; },
                               .dispose =
                                   [&](const auto& callback) {
                                       success.Remove(callback);
                                       failure.Remove(callback);
                                       ++disposeCalls;
                                   }}),
                           std::string(1, letter));
        list.StartAction();
        EXPECT_EQ(log, isFailing ? "a+b-" : "a+b+c+");
        list.Dispose();
        EXPECT_EQ(disposeCalls, 6);
    }
}

} // namespace
