// Long work in a queue.
#include "game/core/CoroutineMgr.h"

#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "game/core/GM.h"

using namespace game;

namespace {

Routine Forever() {
    for (;;) co_await NextFrame();
}
Routine Fails() {
    co_await NextFrame();
    throw std::runtime_error("lost the line");
}

TEST(ManagedRoutines, APlaceIsFreeHoweverTheOneBeforeEnded) {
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
    EXPECT_EQ(last->state(), CoroutineState::Running); // in the place of the one that failed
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

TEST(ManagedRoutines, APausedOneStandsStillAndGoesOn) {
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

} // namespace
