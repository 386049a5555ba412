// Tests sequences of steps, and popups that wait for conditions.
#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "game/spare/core/RunTimeSequence.h"
#include "game/spare/ui/PopupUI.h"

using namespace game;

namespace {

struct StepsTest : testing::Test {
    Runtime runtime;
    std::string told;
    std::shared_ptr<RunTimeSequence> steps = RunTimeSequence::GetRunTime("window");

    std::shared_ptr<RunTimeAction> Step(const char* name, int sort = -1) {
        auto made = std::make_shared<RunTimeAction>([this, name] { told += name; });
        made->OnComplete([this](IRunTime&) { told += "."; });
        made->sort = sort;
        return made;
    }
};

TEST_F(StepsTest, RunInOrderAndEachOnlyOnce) {
    steps->OnComplete([this] { told += "end "; });
    steps->BeginAction(); // an empty sequence ends at once
    EXPECT_TRUE(steps->isDone());
    const auto last = Step("last", 3), first = Step("first", 1);
    for (const auto& step : {last, first, last}) steps->Add(step);
    steps->Insert(9, Step("middle", 2));
    steps->Sort();
    steps->BeginAction();
    EXPECT_FALSE(steps->isDone());
    for (int i = 0; i < 3; ++i) steps->NextAction();
    EXPECT_EQ(told, "end first.middle.last.end ");
    EXPECT_EQ(RunTimeSequence::GetRunTime("window"), steps);
    EXPECT_NE(RunTimeSequence::GetRunTime(), steps);
}

TEST_F(StepsTest, AFailingStepIsReportedAndTheRestRemains) {
    steps->Add(Step("first"));
    steps->Add(std::make_shared<RunTimeAction>([] { throw std::runtime_error("no"); }));
    steps->Add(Step("last"));
    steps->BeginAction();
    EXPECT_THROW(steps->NextAction(), std::runtime_error);
    steps->NextAction();
    EXPECT_EQ(told, "first.last");
}

TEST_F(StepsTest, APopupWaitsForAllOfItsConditions) {
    PopupUI popup;
    bool isRich = false;
    const Predicate rich = Condition([&] { return isRich; });
    popup.AddPredicate(rich);
    EXPECT_FALSE(popup.Popup());
    isRich = true;
    ASSERT_TRUE(popup.Popup());
    EXPECT_EQ(&popup.Popup()->popup, &popup);

    UIPlay play(UITweenType::Fade, steps, OpenFlag::Popup, {});
    play.OnComplete([this] { told += "open"; });
    steps->BeginAction();
    steps->BeginAction();
    EXPECT_EQ(told, "open");
}

} // namespace
