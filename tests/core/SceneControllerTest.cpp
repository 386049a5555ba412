// What loads and what is shown: scenes, languages, the safe area, long work in a queue.
#include "game/core/SceneController.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/ui/Text.h"
#include "game/core/CoroutineMgr.h"
#include "game/core/EventCenter.h"
#include "game/core/Label.h"
#include "game/core/LanguageController.h"
#include "game/core/ScreenOrientationListener.h"
#include "game/core/UIFitTools.h"
#include "game/ui/RootCanvas.h"
#include "game/ui/UIController.h"
#include "tests/assets/Packed.h"
#include "tests/core/Root.h"

using namespace game;

namespace {

std::string Loaded() {
    std::string names;
    for (const auto& scene : World::Current().Scenes()) names += scene->name + " ";
    return names;
}

TEST(Scenes, TheOldOneIsGoneBeforeTheNewOneLoadsAndAFailedLoadThawsTheWindows) {
    Packed package({{"Assets/HotRes/Scene/Hunt/Hunt.json", R"({"children": [{"name": "Valley"}]})"},
                    {"Assets/HotRes/Scene/Hunt02/Hunt02.json", R"({"children": [{"name": "Lake"}]})"}});
    Root::Stand();
    SceneController& scenes = SceneController::Instance();
    scenes.Init({});
    auto frozen = [] { return UIController::Instance().IsFreezeUI(); };
    auto thawed = [&] { return !frozen(); };

    scenes.Get(SceneName::Hunt).Load([] {});
    EXPECT_TRUE(frozen());
    ASSERT_TRUE(package.Frames(thawed));
    EXPECT_EQ(scenes.CurrentScene->name, SceneName::Hunt);
    EXPECT_TRUE(Find("Valley"));

    bool together = false, arrived = false;
    scenes.Get(SceneName::Hunt02).Load([&] { arrived = true; });
    ASSERT_TRUE(package.Frames([&] {
        together |= Find("Valley") && Find("Lake");
        return thawed();
    }));
    EXPECT_TRUE(arrived);
    EXPECT_FALSE(together);
    EXPECT_EQ(Loaded().find("Hunt "), std::string::npos) << Loaded();

    LogCapture log;
    scenes.Get(SceneName::Miami).Load([] { ADD_FAILURE(); });
    ASSERT_TRUE(package.Frames(thawed));
    EXPECT_FALSE(scenes.CurrentScene);
    EXPECT_TRUE(log.Has("Miami"));
}

TEST(Languages, AFailedLoadKeepsTheOldTexts) {
    Packed package({{"Language/English.txt", R"([{"ID": "go", "text": "Go"}, {"ID": "go", "text": "Run"},
                                                 {"ID": "", "text": "nothing"}, {"ID": "stay", "text": "Stay"}])"},
                    {"Language/Chinese.txt", R"([{"ID": "go", "text": "走"}])"},
                    {"Language/Broken.txt", R"([{"ID": "go")"}});
    Assets::OpenBuiltIn(package.Folder());
    auto& texts = LanguageController::Instance();
    EXPECT_EQ(texts.GetContent("go"), "文本缺失go");
    int changes = 0;
    texts.onLanguageChanged.Add([&](const std::string&) { ++changes; });
    texts.ChangeLanguage("English");
    EXPECT_EQ(texts.GetContent(" go\n"), "Go"); // the first of a key counts
    texts.ChangeLanguage("Broken");
    texts.ChangeLanguage("Missing");
    EXPECT_EQ(texts.GetContent("stay"), "Stay");
    EXPECT_EQ(texts.currentLanguage(), "English");
    EXPECT_EQ(changes, 1);
    texts.ChangeLanguage("Chinese");
    EXPECT_EQ(texts.GetContent("go"), "走");
    EXPECT_EQ(texts.GetContent("stay"), "文本缺失stay");
}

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

Routine Forever() {
    for (;;) co_await NextFrame();
}
Routine Fails() {
    co_await NextFrame();
    throw std::runtime_error("lost the line");
}

TEST(ManagedRoutines, APlaceIsFreeHoweverTheOneBeforeEnded) {
    Runtime runtime;
    Create("GM")->Add<GM>();
    GM::Instance()->InitGame();
    CoroutineMgr& work = *GM::Instance()->GetMgr<CoroutineMgr>();
    work.Init({});
    auto broken = work.CreatCoroutine(Forever(), CoroutinePriority::Queue);
    work.CreatCoroutine(Fails(), CoroutinePriority::Queue);
    for (int i = 0; i < 17; ++i) work.CreatCoroutine(Forever(), CoroutinePriority::Queue);
    auto last = work.CreatCoroutine(Forever(), CoroutinePriority::Queue);
    auto urgent = work.CreatCoroutine(Forever(), CoroutinePriority::High);
    runtime.Run(0.2);
    EXPECT_EQ(urgent->state(), CoroutineState::Running);
    EXPECT_EQ(last->state(), CoroutineState::Running); // in the place of the one that failed
    auto waiting = work.CreatCoroutine(Forever(), CoroutinePriority::High);
    runtime.Run(0.2);
    EXPECT_EQ(waiting->state(), CoroutineState::Waiting);
    broken->Break();
    runtime.Run(0.2);
    EXPECT_EQ(waiting->state(), CoroutineState::Running);
}

Routine Count(int& frames) {
    for (;; ++frames) co_await NextFrame();
}

TEST(ManagedRoutines, APausedOneStandsStillAndGoesOn) {
    Runtime runtime;
    Create("GM")->Add<GM>();
    GM::Instance()->InitGame();
    CoroutineMgr& work = *GM::Instance()->GetMgr<CoroutineMgr>();
    work.Init({});
    int frames = 0;
    auto counting = work.CreatCoroutine(Count(frames), CoroutinePriority::Queue);
    runtime.Run(0.2);
    counting->Pause();
    int before = frames;
    EXPECT_GT(before, 0);
    runtime.Run(0.2);
    EXPECT_EQ(frames, before);
    counting->UnPause();
    runtime.Step();
    EXPECT_EQ(frames, before + 1);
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
