#include "engine/program/Program.h"

#include <chrono>
#include <thread>

#include <gtest/gtest.h>

#include "engine/frame/Time.h"

TEST(Program, APauseCountsAsOneLongFrameAndManyMissedOnes) {
    engine::Program program({.offscreen = true});
    program.Frame();
    const double before = engine::Time::realTime, missed = engine::Time::missed;
    std::this_thread::sleep_for(std::chrono::seconds(1));
    program.Frame();
    const double counted = engine::Time::realTime - before;
    EXPECT_LT(counted, 0.4);
    EXPECT_GE(counted + engine::Time::missed - missed, 1);
}
