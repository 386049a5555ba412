// Tests sequences of steps, and popups that wait for conditions.
#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "game/spare/core/RunTimeSequence.h"
#include "game/spare/ui/PopupUI.h"

using namespace game;

namespace {

struct StepsTest : testing::Test {
    Runtime runtime;
    std::string calls;
    std::shared_ptr<RunTimeSequence> steps = RunTimeSequence::GetRunTime("window");

    std::shared_ptr<RunTimeAction> CreateStep(const char* name, int sort = -1) {
        auto step = std::make_shared<RunTimeAction>([this, name] { calls += name; });
        step->OnComplete([this](IRunTime&) { calls += "."; });
        step->sort = sort;
        return step;
    }
};

TEST_F(StepsTest, RunInOrderAndEachOnlyOnce) {
    steps->OnComplete([this] { calls += "end "; });
    steps->BeginAction(); // an empty sequence ends at once
    EXPECT_TRUE(steps->isDone());
    const auto last = CreateStep("last", 3), first = CreateStep("first", 1);
    for (const auto& step : {last, first, last}) steps->Add(step);
    steps->Insert(9, CreateStep("middle", 2));
    steps->Sort();
    steps->BeginAction();
    EXPECT_FALSE(steps->isDone());
    for (int i = 0; i < 3; ++i) steps->NextAction();
    EXPECT_EQ(calls, "end first.middle.last.end ");
    EXPECT_EQ(RunTimeSequence::GetRunTime("window"), steps);
    EXPECT_NE(RunTimeSequence::GetRunTime(), steps);
}

TEST_F(StepsTest, AFailingStepIsReportedAndTheRestRemains) {
    steps->Add(CreateStep("first"));
    steps->Add(std::make_shared<RunTimeAction>([] { throw std::runtime_error("no"); }));
    steps->Add(CreateStep("last"));
    steps->BeginAction();
    EXPECT_THROW(steps->NextAction(), std::runtime_error);
    steps->NextAction();
    EXPECT_EQ(calls, "first.last");
}

TEST_F(StepsTest, APopupWaitsForAllOfItsConditions) {
    PopupUI popup;
    bool isRich = false;
    const Predicate condition = Condition([&] { return isRich; });
    popup.AddPredicate(condition);
    EXPECT_FALSE(popup.Popup());
    isRich = true;
    ASSERT_TRUE(popup.Popup());
    EXPECT_EQ(&popup.Popup()->popup, &popup);

    UIPlay play(UITweenType::Fade, steps, OpenFlag::Popup, {});
    play.OnComplete([this] { calls += "open"; });
    steps->BeginAction();
    steps->BeginAction();
    EXPECT_EQ(calls, "open");
}

} // namespace
