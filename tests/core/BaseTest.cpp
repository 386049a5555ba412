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
        const Ref<Weathercock> church = Create("church")->Add<Weathercock>();
        EXPECT_EQ(Weathercock::Instance(), church) << "the one that was created last";
    }
    Runtime next;
    EXPECT_EQ(Almanac::Instance().year, 1901);
    EXPECT_FALSE(Weathercock::Instance());
    CurrentInput().enabled = false;
    EXPECT_FALSE(EventSystem::Current().enabled);
}

TEST(LoadProcess, ReportsTheProgressOfItsLoad) {
    struct Load {
        float done = 0;
        float Progress() const { return done; }
    };
    const auto load = std::make_shared<Load>();
    LoadProcess step;
    EXPECT_EQ(step.Process(), 0);
    step.SetAsyncOperation(load);
    load->done = 0.4f;
    EXPECT_EQ(step.Process(), 0.4f);
    EXPECT_FALSE(step.IsDone()) << "the code that loads must complete the step";
}

} // namespace
