#include <gtest/gtest.h>

#include "engine/render/Pace.h"

using engine::Pace;

namespace {

// A simulated machine that needs `smooth` milliseconds for a view with smooth edges, and `plain` without.
struct Machine {
    double smooth, plain;
    Pace pace;
    int changes = 0;

    Pace::Fineness Draw(bool isSmooth, int frames) {
        Pace::Fineness now = pace.Of(isSmooth);
        for (int i = 0; i < frames; ++i) {
            double takes = now.size * now.size * (isSmooth && now.hasSmoothEdges ? smooth : plain);
            if (i % 40 == 7) takes += 60; // another program is using the processor
            pace.AddFrame(isSmooth, takes);
            const Pace::Fineness next = pace.Of(isSmooth);
            changes += next.size != now.size || next.hasSmoothEdges != now.hasSmoothEdges;
            now = next;
        }
        return now;
    }
};

TEST(Pace, AMachineThatKeepsUpDrawsAtFullQuality) {
    Machine quick{.smooth = 12, .plain = 7};
    for (int turn = 0; turn < 5; ++turn)
        for (bool smooth : {false, true}) {
            const Pace::Fineness now = quick.Draw(smooth, 400);
            EXPECT_TRUE(now.hasSmoothEdges || !smooth);
            EXPECT_EQ(now.size, 1);
        }
    EXPECT_EQ(quick.changes, 0);
}

TEST(Pace, ASlowMachineLosesNoMoreQualityThanNeededAndKeepsItSteady) {
    Machine slow{.smooth = 36, .plain = 17};
    EXPECT_EQ(slow.Draw(false, 3000).size, 0.88f);
    EXPECT_FALSE(slow.pace.Of(true).hasSmoothEdges) << "even before the scope has been opened";
    EXPECT_EQ(slow.Draw(true, 3000).size, 0.88f);
    EXPECT_EQ(slow.changes, 2);
    slow.Draw(true, 10'000);
    EXPECT_EQ(slow.changes, 2);
}

TEST(Pace, AMachineThatWasBusyReturnsToFullQuality) {
    Machine busy{.smooth = 40, .plain = 25};
    busy.Draw(true, 1000);
    busy.smooth = 10;
    busy.plain = 5;
    const Pace::Fineness now = busy.Draw(true, 3000);
    EXPECT_TRUE(now.hasSmoothEdges);
    EXPECT_EQ(now.size, 1);
}

} // namespace
