#include "tests/evening/Evening.h"

namespace {

using EveningTest = Evening;

TEST_F(EveningTest, EndsWithTheSumsThatWereShown) {
    FirstHunt();
    Hunt(90);
    Tidy();
    Hunt(0);
    Shop({"Tab1", "Tab2"});
    Tidy();
    if (!std::getenv("HUNT_EVENING")) return;

    const std::string first = ground;
    int hunts = 0;
    for (; ground == first && hunts < 60; ++hunts) {
        Hunt(hunts % 5 * 25);
        slept += 600;
        Tidy();
    }
    printf("%d hunts\n", hunts);
    Shop({"Tab1", "Tab2", "Tab3", "Tab0", "Tab0", "Tab0"});
    Tidy();
}

} // namespace
