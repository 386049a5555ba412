#include "engine/program/Program.h"

#include <chrono>
#include <thread>

#include <gtest/gtest.h>

#include "engine/frame/Time.h"

TEST(Program, APauseCountsAsOneLongFrameAndManyMissedOnes) {
    engine::Program program({.offscreen = true});
    program.Frame();
    const double timeBefore = engine::Time::realTime, missedBefore = engine::Time::missed;
    std::this_thread::sleep_for(std::chrono::seconds(1));
    program.Frame();
    const double frameSeconds = engine::Time::realTime - timeBefore;
    EXPECT_LT(frameSeconds, 0.4);
    EXPECT_GE(frameSeconds + engine::Time::missed - missedBefore, 1);
}
