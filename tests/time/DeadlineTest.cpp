#include "game/time/Deadline.h"

#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"

using namespace game;

namespace {

struct Owner { // created before the list of deadlines, so destroyed after it
    std::unique_ptr<Deadline> end;
};

TEST(Deadlines, AreReachedOnceByTheClockWhateverTheGamesSpeed) {
    engine::Runtime runtime;
    runtime.Part<Owner>().end = std::make_unique<Deadline>();
    Deadline& end = *runtime.Part<Owner>().end;
    int reached = 0;
    engine::Time::SetUnixClock([] { return 1.9e9 + engine::Time::realTime; });
    engine::Time::scale = 0;
    end.Set(Deadline::Now(Deadline::By::Server) + 3, [&] { ++reached; });
    EXPECT_EQ(end.Left(), 3);
    runtime.Run(2);
    EXPECT_EQ(reached, 0);
    runtime.Run(5);
    EXPECT_EQ(reached, 1);
    end.Set(Deadline::Now(Deadline::By::Server) - 100, [&] { // already passed; its callback sets a new one
        ++reached;
        end.Set(1, [&] { ++reached; });
    });
    runtime.Step();
    runtime.Step();
    EXPECT_EQ(reached, 3);
}

} // namespace
