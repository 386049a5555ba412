#include <gtest/gtest.h>

#include "game/spare/core/BaseSingletons.h"
#include "game/spare/core/CurrentInput.h"
#include "game/spare/core/LoadProcess.h"

using namespace game;

namespace {

struct Almanac : Base::Singleton<Almanac> {
    int year = 1901;
};
struct Weathercock : Base::Scene::Singleton<Weathercock> {
    REFLECT(Weathercock, Component)
};

TEST(BaseSingletons, AreCreatedOnFirstUseOrFoundInTheScene) {
    {
        Runtime runtime;
        Almanac::Instance().year = 1902;
        EXPECT_EQ(Almanac::Instance().year, 1902);
        EXPECT_FALSE(Weathercock::Instance());
        Create("barn")->Add<Weathercock>();
        const Ref<Weathercock> lastWeathercock = Create("church")->Add<Weathercock>();
        EXPECT_EQ(Weathercock::Instance(), lastWeathercock) << "the one that was created last";
    }
    Runtime secondRuntime;
    EXPECT_EQ(Almanac::Instance().year, 1901);
    EXPECT_FALSE(Weathercock::Instance());
    CurrentInput().enabled = false;
    EXPECT_FALSE(EventSystem::Current().enabled);
}

TEST(LoadProcess, ReportsTheProgressOfItsLoad) {
    struct Load {
        float progress = 0;
        float Progress() const { return progress; }
    };
    const auto load = std::make_shared<Load>();
    LoadProcess process;
    EXPECT_EQ(process.Process(), 0);
    process.SetAsyncOperation(load);
    load->progress = 0.4f;
    EXPECT_EQ(process.Process(), 0.4f);
    EXPECT_FALSE(process.IsDone()) << "the code that loads must complete the step";
}

} // namespace
