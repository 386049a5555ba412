// Tests components that follow the screen's size and orientation, and the language.
#include "game/ui/screen/UIFitTools.h"

#include <gtest/gtest.h>

#include "engine/services/Settings.h"
#include "engine/ui/Text.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/spare/ui/ScreenFit.h"
#include "game/ui/WindowEvents.h"
#include "game/ui/screen/RootCanvas.h"
#include "game/ui/screen/SafeArea.h"

#include "game/ui/screen/ScreenOrientationListener.h"
#include "game/ui/widgets/Label.h"
#include "tests/assets/Packed.h"

using namespace game;

namespace {

TEST(SafeArea, TheEdgeAtTheNotchMovesInwards) {
    Runtime runtime;
    RootCanvas::Width = 2400;
    RootCanvas::SafeWidth = 2300;
    auto node = Create("window", Create("root"));
    auto rect = node->Add<RectTransform>();
    rect->SetAnchors({0, 0}, {1, 1});
    auto fitTools = node->Add<UIFitTools>();
    fitTools->fitType = FitType::Fit_Both;
    fitTools->SetSize(ScreenOrientation::Landscape);
    EXPECT_EQ(rect->OffsetMin().x, 50);
    EXPECT_EQ(rect->OffsetMax().x, 0);
    fitTools->SetSize(ScreenOrientation::LandscapeRight);
    EXPECT_EQ(rect->OffsetMin().x, 0);
    EXPECT_EQ(rect->OffsetMax().x, -50);
}

TEST(SafeArea, TheStripAtTheNotchIsCoveredOnEitherSide) {
    Runtime runtime;
    Settings::Set("notch", R"({"safeInsetLeft": 100, "safeInsetBottom": 20})");
    Screen::Resized(2000, 1000);
    Screen::SetOrientation(ScreenOrientation::Landscape);
    const auto createStrip = [](UnsafePosition position) {
        auto node = Create("strip", Create("root"));
        auto rect = node->Add<RectTransform>();
        node->Add<UnsafeArea>()->position = position;
        node->Add<RuntimeSafeAreaUpdater>();
        return rect;
    };
    using enum UnsafePosition;
    const Ref<RectTransform> left = createStrip(Left), right = createStrip(Right),
                             bottom = createStrip(Bottom);
    runtime.Step();
    EXPECT_EQ(left->AnchorMax(), Vector2(0.05f, 1));
    EXPECT_EQ(right->AnchorMin(), Vector2(1, 0));
    EXPECT_EQ(bottom->AnchorMax(), Vector2(1, 0.02f));
    Screen::SetOrientation(ScreenOrientation::LandscapeRight);
    EventCenter::Dispatch(ConstKey::Event_ScreenOrientationChange, ScreenOrientation::LandscapeRight);
    EXPECT_EQ(left->AnchorMax(), Vector2(0, 1));
    EXPECT_EQ(right->AnchorMin(), Vector2(0.95f, 0));
    Settings::Set("notch", "");
}

TEST(SafeArea, EachRotationOfTheScreenIsReportedOnce) {
    Runtime runtime;
    std::vector<ScreenOrientation> reportedOrientations;
    EventCenter::GetEvent(ConstKey::Event_ScreenOrientationChange)
        ->Register([&](ScreenOrientation orientation) { reportedOrientations.push_back(orientation); });
    using enum ScreenOrientation;
    for (auto orientation : {Landscape, Landscape, Portrait, Landscape, LandscapeRight, Landscape}) {
        Screen::SetOrientation(orientation);
        ScreenOrientationListener::Instance().CheckScreenOrientation();
    }
    EXPECT_EQ(reportedOrientations, (std::vector{Landscape, LandscapeRight, Landscape}));
}

TEST(RootCanvas, KnowsTheSizeOfTheCanvasAfterAResize) {
    Runtime runtime;
    const Ref<Canvas> canvas = Create("Canvas")->Add<Canvas>();
    canvas->object->Add<RootCanvas>();
    for (Vector2 windowSize : {Vector2(1280, 720), Vector2(1280, 960), Vector2(2560, 1080)}) {
        Screen::Resized(windowSize.x, windowSize.y);
        runtime.Step();
        EXPECT_EQ(Vector2(RootCanvas::Width, RootCanvas::Height), canvas->Size());
    }
}

// ---- Single widgets ----

TEST(ScreenFit, AWidgetKeepsItsDistanceToASideOrTheMiddle) {
    Runtime runtime;
    RootCanvas::Width = 2400; // 480 more than the 1920 for which the layouts are drawn
    const struct {
        AnchorFiter side;
        float anchor, expectedShift;
    } cases[] = {{AnchorFiter::Left, 0, 0},       {AnchorFiter::Left, 0.5f, -240},
                 {AnchorFiter::Middle, 0, 240},   {AnchorFiter::Middle, 0.5f, 0},
                 {AnchorFiter::Middle, 1, -240},  {AnchorFiter::Right, 0, 480},
                 {AnchorFiter::Right, 0.5f, 240}, {AnchorFiter::Right, 1, 0},
                 {AnchorFiter::Right, 0.25f, 0},  {AnchorFiter::None, 0, 0}};
    for (const auto& [side, anchor, expectedShift] : cases) {
        auto rect = Create("widget")->Add<RectTransform>();
        rect->SetAnchors(Vector2(anchor, 0), Vector2(anchor, 0));
        rect->SetSizeDelta({100, 50});
        rect->SetAnchoredPosition({10, 20});
        auto fitTools = rect->object->Add<RectAnchorPositionTools>();
        fitTools->AnchorFiter = side;
        fitTools->FitWidth = true;
        runtime.Step();
        EXPECT_EQ(rect->AnchoredPosition(), Vector2(10 + expectedShift, 20)) << ToText(side) << " " << anchor;
        EXPECT_EQ(rect->Width(), 580);
    }
}

TEST(ScreenFit, AWidgetGrowsWithTheScreen) {
    Runtime runtime;
    const struct {
        int width, height;
        bool fitsWidth;
        float normalScale, padScale; // scale with only the `Normal` switch on; with only the `Pad` switch on
    } cases[] = {{2400, 1080, true, 1.25f, 1},
                 {2400, 1080, false, 0.8f, 1},
                 {1920, 1080, true, 1, 1},
                 {1440, 1080, true, 1, 0.75f},
                 {1440, 1080, false, 1, 4 / 3.f}};
    for (const auto& [width, height, fitsWidth, normalScale, padScale] : cases) {
        Screen::Resized(width, height);
        auto normalTools = Create("normal")->Add<FitScaleTools>(),
             padTools = Create("pad")->Add<FitScaleTools>();
        (fitsWidth ? normalTools->NormalFitWidth : normalTools->NormalFitHeight) = true;
        (fitsWidth ? padTools->PadFitWidth : padTools->PadFitHeight) = true;
        runtime.Step();
        EXPECT_NEAR(normalTools->transform->LocalScale().x, normalScale, 0.001) << width << " " << fitsWidth;
        EXPECT_NEAR(padTools->transform->LocalScale().x, padScale, 0.001) << width << " " << fitsWidth;
    }
    RootCanvas::Width = 2160, RootCanvas::Height = 1215;
    auto heightScaler = Create("high")->Add<ScaleWithScreenHeight>();
    auto widthScaler = Create("wide")->Add<ScaleWithScreenWidth>();
    runtime.Step();
    EXPECT_EQ(heightScaler->transform->LocalScale(), Vector3(1.125f));
    EXPECT_EQ(widthScaler->transform->LocalScale(), Vector3(1, 1.125f, 1));
}

TEST(ScreenFit, ALabelIsAsWideAsItsWordsAndOnlyOnItsPlatforms) {
    Runtime runtime;
    auto original = World::Current().CreateOriginal("label");
    original->Add<RectTransform>()->SetSizeDelta({500, 50});
    original->Add<AutoResizeText>()->text = "Go";
    original->Add<PlatformActiveTools>()->iosActive = false;
    const Ref<SceneObject> label = Instantiate(original);
    EXPECT_TRUE(label->ActiveSelf());
    const auto text = label->Get<AutoResizeText>();
    const float narrowWidth = text->Rectangle()->Width();
    EXPECT_NEAR(narrowWidth, text->PreferredWidth(), 0.001);
    text->SetText("Go on, there is nobody");
    EXPECT_GT(text->Rectangle()->Width(), 3 * narrowWidth);
    original->Get<PlatformActiveTools>()->androidActive = false;
    EXPECT_FALSE(Instantiate(original)->ActiveSelf());
}

TEST(Labels, ShowTheTextOfTheirKeyInEachLanguage) {
    Packed package(
        {{"Language/English.txt", R"([{"ID": "go", "text": "Go"}, {"ID": "mp52", "text": "Gift"}])"},
         {"Language/Chinese.txt", R"([{"ID": "go", "text": "走"}])"}});
    Assets::OpenBuiltIn(package.Folder());
    auto& languageController = LanguageController::Instance();
    auto createLabel = [](const char* key, const char* defaultText, bool isUpper = false) {
        Ref<SceneObject> object = World::Current().CreateOriginal("label");
        object->Add<Text>();
        Ref<Label> label = object->Add<Label>();
        label->Key = key;
        label->StringDefault = defaultText;
        label->isUpper = isUpper;
        return Instantiate(object)->Get<Text>();
    };
    Ref<Text> goText = createLabel("go", "", true), giftText = createLabel("gift006", ""),
              missingText = createLabel("none", "Later");
    EXPECT_EQ(goText->text, "文本丢失了"); // no language is loaded yet
    languageController.ChangeLanguage("English");
    EXPECT_EQ(goText->text, "GO");
    EXPECT_EQ(giftText->text, "Gift");
    EXPECT_EQ(missingText->text, "Later");
    languageController.ChangeLanguage("Chinese");
    EXPECT_EQ(goText->text, "走");
    goText->Get<Label>()->SetKey("no\nne");
    EXPECT_EQ(goText->text, "文本缺失none");
}

} // namespace
