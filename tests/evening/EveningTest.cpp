#include "tests/evening/Evening.h"

namespace {

using EveningTest = Evening;

TEST_F(EveningTest, EndsWithTheSumsThatWereShown) {
    FirstHunt();
    Hunt(90);
    Tidy();
    Hunt(0);
    slept += 300;
    Tidy();
    OpenShop(1);
    for (int good = 0; good < 6; ++good) Take("DiamondsContent/Good" + std::to_string(good));
    Tap("TabContent/Tab2");
    for (int good = 0; good < 6; ++good) Take("CoinsContent/Good" + std::to_string(good));
    Tap("TabContent/Tab3");
    for (int good = 0; good < 6; ++good) Take("chestContent/Chest" + std::to_string(good));
    Tap("TitleBar/Close");
    GoHome();
    Tidy();
}

} // namespace
