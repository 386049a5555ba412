// Tests widgets that many windows share: class tags, list rows, pictures, countdowns and fades.
#include <gtest/gtest.h>

#include "engine/frame/Time.h"
#include "engine/render/pictures/Picture.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Sprite.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/ClassTag.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/ListRows.h"
#include "game/ui/widgets/Pictures.h"
#include "tests/assets/Packed.h"

using namespace game;

namespace {

TEST(SharedWidgets, ATagHasTheColourOfItsClassAndAsManyBars) {
    Runtime runtime;
    auto tag = Create("Tag"), head = Create("Head", tag), bars = Create("Class", tag);
    for (int i = 0; i < 6; ++i) Create(std::to_string(i), bars);
    auto headImage = head->Add<Image>();
    auto classTag = head->Add<ClassTag>();
    classTag->colours = {Color(1), {0, 1, 0, 1}, {0, 0, 1, 1}};
    // There are no classes 0 and 9 here, so the tag still shows class 3.
    for (auto [grade, barCount] : {std::pair(2, 2), {3, 3}, {0, 3}, {9, 3}}) {
        classTag->Show(grade);
        EXPECT_EQ(headImage->color, classTag->colours[static_cast<size_t>(barCount - 1)]);
        for (int i = 0; i < 6; ++i) EXPECT_EQ(bars->Child(i)->ActiveSelf(), i < barCount) << grade;
    }
}

TEST(SharedWidgets, RowsAreKeptForTheNextTime) {
    Runtime runtime;
    auto list = Create("list");
    Ref<Text> row = Create("row")->Add<Text>();
    row->object->SetActive(false);
    ListRows<Text> rows(row, list);
    for (size_t count : {3, 1, 2}) {
        for (size_t i = 0; i < count; ++i) rows.At(i).text = std::to_string(count);
        rows.HideFrom(count);
        EXPECT_EQ(list->ChildCount(), 3);
        for (int i = 0; i < 3; ++i) EXPECT_EQ(list->Child(i)->ActiveSelf(), i < static_cast<int>(count));
    }
}

TEST(SharedWidgets, TheLastRequestedPictureIsShown) {
    auto createPng = [](int width) { return Picture(width, 2, {1, 1, 0, 1}).Png(); };
    Packed package(
        {{"Assets/HotRes/UI/wolf.png", createPng(3)}, {"Assets/HotRes/UI/deer.png", createPng(5)}});
    Ref<Image> image = Create("place")->Add<Image>();
    ShowPicture(image, "wolf");
    ShowPicture(image, "deer");
    ASSERT_TRUE(package.Frames([&] { return image->sprite && image->sprite->width == 5; }));
    EXPECT_TRUE(image->Enabled());
    ShowPicture(image, "deer");
    EXPECT_TRUE(image->Enabled()); // already loaded, so it doesn't flicker
    ShowPicture(image, "bear");    // doesn't exist
    package.Frames([frames = 0]() mutable { return ++frames > 3; });
    EXPECT_FALSE(image->Enabled());
    ShowPicture(image, "");
    EXPECT_FALSE(image->object->ActiveSelf());
}

TEST(SharedWidgets, ACountdownRunsToZero) {
    Runtime runtime;
    Time::SetUnixClock([] { return 1.9e9 + Time::realTime; });
    Ref<Text> text = Create("left")->Add<Text>();
    Countdown::Show(text, 1'900'000'000 + 3605);
    EXPECT_EQ(text->text, "01:00:05");
    Countdown::Show(text, 1'900'000'000 + 3);
    runtime.Run(1.5);
    EXPECT_EQ(text->text, "00:00:02");
    runtime.Run(5);
    EXPECT_EQ(text->text, "00:00:00");
    Countdown::Show(text, 1'900'000'000 + 10, Deadline::By::Server, [](int64_t secondsLeft) {
        return secondsLeft > 2 ? "soon" : "in " + std::to_string(secondsLeft);
    });
    EXPECT_EQ(text->text, "soon");
    runtime.Run(2);
    EXPECT_EQ(text->text, "in 2");
}

TEST(SharedWidgets, NodesFadeInAndAreHiddenOnceTheyHaveFadedOut) {
    Runtime runtime;
    Ref<SceneObject> banner = Create("banner");
    banner->Add<RectTransform>();
    banner->SetActive(false);
    auto alphaAfter = [&](bool isShown, double seconds) {
        Appear(banner, isShown);
        runtime.Run(seconds);
        return banner->ActiveSelf() ? banner->Get<CanvasGroup>()->alpha : -1;
    };
    const float earlyAlpha = alphaAfter(true, 0.05);
    EXPECT_GT(earlyAlpha, 0);
    EXPECT_LT(earlyAlpha, 1);
    EXPECT_EQ(alphaAfter(true, 0.2), 1);
    EXPECT_GT(alphaAfter(false, 0.05), 0);
    EXPECT_EQ(alphaAfter(true, 0.3), 1); // shown again before it was hidden
    EXPECT_EQ(alphaAfter(false, 0.3), -1);

    alphaAfter(true, 0.3);
    Ref<SceneObject> window = Create("window");
    banner->SetParent(window, false);
    Appear(banner, false);
    window->SetActive(false); // before the banner has faded out
    window->SetActive(true);
    EXPECT_FALSE(banner->ActiveSelf()) << "it doesn't come back with its window";
}

} // namespace
