// What follows the screen and the language: edges at the cut-out, labels.
#include "game/ui/screen/UIFitTools.h"

#include <gtest/gtest.h>

#include "engine/ui/Text.h"
#include "game/core/EventCenter.h"
#include "game/core/LanguageController.h"
#include "game/ui/WindowEvents.h"
#include "game/ui/screen/RootCanvas.h"
#include "game/ui/screen/ScreenOrientationListener.h"
#include "game/ui/widgets/Label.h"
#include "tests/assets/Packed.h"

using namespace game;

namespace {

TEST(SafeArea, TheEdgeAtTheCutOutMovesIn) {
    Runtime runtime;
    RootCanvas::Width = 2400;
    RootCanvas::SafeWidth = 2300;
    auto node = Create("window", Create("root"));
    auto rect = node->Add<RectTransform>();
    rect->SetAnchors({0, 0}, {1, 1});
    auto fit = node->Add<UIFitTools>();
    fit->fitType = FitType::Fit_Both;
    fit->SetSize(ScreenOrientation::Landscape);
    EXPECT_EQ(rect->OffsetMin().x, 50);
    EXPECT_EQ(rect->OffsetMax().x, 0);
    fit->SetSize(ScreenOrientation::LandscapeRight);
    EXPECT_EQ(rect->OffsetMin().x, 0);
    EXPECT_EQ(rect->OffsetMax().x, -50);
}

TEST(SafeArea, EachTurnToTheOtherSideIsToldOnce) {
    Runtime runtime;
    std::vector<ScreenOrientation> heard;
    EventCenter::GetEvent(ConstKey::Event_ScreenOrientationChange)->Register([&](ScreenOrientation now) {
        heard.push_back(now);
    });
    using enum ScreenOrientation;
    for (auto turned : {Landscape, Landscape, Portrait, Landscape, LandscapeRight, Landscape}) {
        Screen::SetOrientation(turned);
        ScreenOrientationListener::Instance().CheckScreenOrientation();
    }
    EXPECT_EQ(heard, (std::vector{Landscape, LandscapeRight, Landscape}));
}

TEST(Labels, ShowTheTextOfTheirKeyInEachLanguage) {
    Packed package(
        {{"Language/English.txt", R"([{"ID": "go", "text": "Go"}, {"ID": "mp52", "text": "Gift"}])"},
         {"Language/Chinese.txt", R"([{"ID": "go", "text": "走"}])"}});
    Assets::OpenBuiltIn(package.Folder());
    auto& texts = LanguageController::Instance();
    auto shown = [](const char* key, const char* otherwise, bool upper = false) {
        Ref<SceneObject> object = World::Current().CreateOriginal("label");
        object->Add<Text>();
        Ref<Label> label = object->Add<Label>();
        label->Key = key;
        label->StringDefault = otherwise;
        label->isUpper = upper;
        return Instantiate(object)->Get<Text>();
    };
    Ref<Text> go = shown("go", "", true), gift = shown("gift006", ""), none = shown("none", "Later");
    EXPECT_EQ(go->text, "文本丢失了"); // no language yet
    texts.ChangeLanguage("English");
    EXPECT_EQ(go->text, "GO");
    EXPECT_EQ(gift->text, "Gift");
    EXPECT_EQ(none->text, "Later");
    texts.ChangeLanguage("Chinese");
    EXPECT_EQ(go->text, "走");
    go->Get<Label>()->SetKey("no\nne");
    EXPECT_EQ(go->text, "文本缺失none");
}

} // namespace
