#include "game/time/Deadline.h"

#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"

using namespace game;

namespace {

struct Owner { // created before the list of deadlines, so destroyed after it
    std::unique_ptr<Deadline> deadline;
};

TEST(Deadlines, AreReachedOnceByTheClockWhateverTheGamesSpeed) {
    engine::Runtime runtime;
    runtime.Part<Owner>().deadline = std::make_unique<Deadline>();
    Deadline& deadline = *runtime.Part<Owner>().deadline;
    int callbackCount = 0;
    engine::Time::SetUnixClock([] { return 1.9e9 + engine::Time::realTime; });
    engine::Time::scale = 0;
    deadline.Set(Deadline::Now(Deadline::By::Server) + 3, [&] { ++callbackCount; });
    EXPECT_EQ(deadline.Left(), 3);
    runtime.Run(2);
    EXPECT_EQ(callbackCount, 0);
    runtime.Run(5);
    EXPECT_EQ(callbackCount, 1);
    // This time has already passed. Its callback sets a new one.
    deadline.Set(Deadline::Now(Deadline::By::Server) - 100, [&] {
        ++callbackCount;
        deadline.Set(1, [&] { ++callbackCount; });
    });
    runtime.Step();
    runtime.Step();
    EXPECT_EQ(callbackCount, 3);
}

} // namespace
