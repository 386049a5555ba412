// Tests long work in a queue, and other helpers for work in the background.
#include "game/core/CoroutineMgr.h"

#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "game/core/GM.h"
#include "game/spare/core/ActionList.h"
#include "game/spare/core/MThreadForWriteData.h"

using namespace game;

namespace {

Routine Forever() {
    for (;;) co_await NextFrame();
}
Routine Fails() {
    co_await NextFrame();
    throw std::runtime_error("lost the line");
}

TEST(ManagedRoutines, TheQueueContinuesHoweverARoutineEnds) {
    Runtime runtime;
    Create("GM")->Add<GM>();
    GM::Instance()->InitGame();
    CoroutineMgr& work = *GM::Instance()->GetMgr<CoroutineMgr>();
    work.Init({});
    auto broken = work.CreatCoroutine(Forever(), CoroutinePriority::Queue);
    work.CreatCoroutine(Fails(), CoroutinePriority::Queue);
    for (int i = 0; i < 17; ++i) work.CreatCoroutine(Forever(), CoroutinePriority::Queue);
    auto last = work.CreatCoroutine(Forever(), CoroutinePriority::Queue);
    auto urgent = work.CreatCoroutine(Forever(), CoroutinePriority::High);
    runtime.Run(0.2);
    EXPECT_EQ(urgent->state(), CoroutineState::Running);
    EXPECT_EQ(last->state(), CoroutineState::Running); // took the place of the one that failed
    auto waiting = work.CreatCoroutine(Forever(), CoroutinePriority::High);
    runtime.Run(0.2);
    EXPECT_EQ(waiting->state(), CoroutineState::Waiting);
    broken->Break();
    runtime.Run(0.2);
    EXPECT_EQ(waiting->state(), CoroutineState::Running);
}

Routine Count(int& frames) {
    for (;; ++frames) co_await NextFrame();
}

TEST(ManagedRoutines, APausedRoutineStopsUntilItContinues) {
    Runtime runtime;
    Create("GM")->Add<GM>();
    GM::Instance()->InitGame();
    CoroutineMgr& work = *GM::Instance()->GetMgr<CoroutineMgr>();
    work.Init({});
    int frames = 0;
    auto counting = work.CreatCoroutine(Count(frames), CoroutinePriority::Queue);
    runtime.Run(0.2);
    counting->Pause();
    int before = frames;
    EXPECT_GT(before, 0);
    runtime.Run(0.2);
    EXPECT_EQ(frames, before);
    counting->UnPause();
    runtime.Step();
    EXPECT_EQ(frames, before + 1);
}

TEST(ManagedRoutines, CallersGetBackTheirArguments) {
    Runtime runtime;
    Create("GM")->Add<GM>();
    GM::Instance()->InitGame();
    CoroutineMgr& work = *GM::Instance()->GetMgr<CoroutineMgr>();
    work.Init({});
    int got = 0, broken = 0;
    bool isDue = false;
    work.CreatCoroutine(IEnumeratorCreator::WaitUntil([&] { return isDue; }), CoroutinePriority::Queue, {7})
        ->SetOnCompleteCallBack(
            [&](CoroutineModel&, const CoroutineModel::Args& args) { got = std::any_cast<int>(args.at(0)); });
    work.CreatCoroutine(IEnumeratorCreator::WaitTime(1, true), CoroutinePriority::Queue)
        ->SetOnCompleteCallBack([&](CoroutineModel&, const CoroutineModel::Args&) { ++broken; });
    runtime.Run(0.5);
    EXPECT_EQ(got, 0);
    isDue = true;
    runtime.Run(0.1);
    EXPECT_EQ(got, 7);
    work.Dispose();
    runtime.Run(1);
    EXPECT_EQ(broken, 0);
}

TEST(ThreadForWriteData, WorksOnItsOwnThreadAndIsJoined) {
    std::thread::id where;
    {
        MThreadForWriteData writer([&] { where = std::this_thread::get_id(); });
        writer.Start();
    }
    EXPECT_NE(where, std::thread::id());
    EXPECT_NE(where, std::this_thread::get_id());
}

TEST(ActionList, EachActionStartsOnceThePreviousOneHasSucceeded) {
    for (const bool fails : {false, true}) {
        ActionEvent success, failure;
        std::string done;
        int unhooked = 0;
        ActionList list;
        for (const char letter : {'a', 'b', 'c'})
            list.AddAction(std::make_shared<ActionInfo>(
                               ActionInfo::Parts{.execute =
                                                     [&, letter] {
                                                         done += letter;
                                                         (fails && letter == 'b' ? failure : success).Run();
                                                     },
                                                 .succeeded = &success,
                                                 .failed = &failure,
                                                 .onSuccess = [&] { done += '+'; },
                                                 .onFailure = [&] { done += '-'; },
                                                 .dispose =
                                                     [&](const auto& call) {
                                                         success.Remove(call);
                                                         failure.Remove(call);
                                                         ++unhooked;
                                                     }}),
                           std::string(1, letter));
        list.StartAction();
        EXPECT_EQ(done, fails ? "a+b-" : "a+b+c+");
        list.Dispose();
        EXPECT_EQ(unhooked, 6);
    }
}

} // namespace
