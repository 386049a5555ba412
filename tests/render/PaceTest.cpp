#include <gtest/gtest.h>

#include "engine/render/Pace.h"

using engine::Pace;

namespace {

// A simulated machine, and how long it draws a view with smooth edges and one without.
struct Machine {
    double smoothMilliseconds, plainMilliseconds;
    Pace pace;
    int qualityChanges = 0;

    Pace::Fineness Draw(bool isSmooth, int frames) {
        Pace::Fineness fineness = pace.FinenessOf(isSmooth);
        for (int i = 0; i < frames; ++i) {
            double milliseconds =
                fineness.scale * fineness.scale *
                (isSmooth && fineness.hasSmoothEdges ? smoothMilliseconds : plainMilliseconds);
            if (i % 40 == 7) milliseconds += 60; // another program is using the processor
            pace.AddFrame(isSmooth, milliseconds);
            const Pace::Fineness newFineness = pace.FinenessOf(isSmooth);
            qualityChanges +=
                newFineness.scale != fineness.scale || newFineness.hasSmoothEdges != fineness.hasSmoothEdges;
            fineness = newFineness;
        }
        return fineness;
    }
};

TEST(Pace, AMachineThatKeepsUpDrawsAtFullQuality) {
    Machine quickMachine{.smoothMilliseconds = 12, .plainMilliseconds = 7};
    for (int repetition = 0; repetition < 5; ++repetition)
        for (bool isSmooth : {false, true}) {
            const Pace::Fineness fineness = quickMachine.Draw(isSmooth, 400);
            EXPECT_TRUE(fineness.hasSmoothEdges || !isSmooth);
            EXPECT_EQ(fineness.scale, 1);
        }
    EXPECT_EQ(quickMachine.qualityChanges, 0);
}

TEST(Pace, ASlowMachineLosesNoMoreQualityThanNeededAndKeepsItSteady) {
    Machine slowMachine{.smoothMilliseconds = 36, .plainMilliseconds = 17};
    EXPECT_EQ(slowMachine.Draw(false, 3000).scale, 0.88f);
    EXPECT_FALSE(slowMachine.pace.FinenessOf(true).hasSmoothEdges) << "even before the scope has been opened";
    EXPECT_EQ(slowMachine.Draw(true, 3000).scale, 0.88f);
    EXPECT_EQ(slowMachine.qualityChanges, 2);
    slowMachine.Draw(true, 10'000);
    EXPECT_EQ(slowMachine.qualityChanges, 2);
}

TEST(Pace, AMachineThatWasBusyReturnsToFullQuality) {
    Machine busyMachine{.smoothMilliseconds = 40, .plainMilliseconds = 25};
    busyMachine.Draw(true, 1000);
    busyMachine.smoothMilliseconds = 10;
    busyMachine.plainMilliseconds = 5;
    const Pace::Fineness fineness = busyMachine.Draw(true, 3000);
    EXPECT_TRUE(fineness.hasSmoothEdges);
    EXPECT_EQ(fineness.scale, 1);
}

} // namespace
