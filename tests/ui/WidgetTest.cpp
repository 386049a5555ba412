// Tests the widgets of which windows are made: buttons, lists, numbers, bars, toasts and links.

#include <chrono>
#include <cstring>
#include <map>
#include <numeric>
#include <set>
#include <thread>

#include <gtest/gtest.h>

#include "engine/assets/Template.h"
#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/services/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/painting/UiAtlas.h"
#include "game/spare/ui/DrawnGraphics.h"
#include "game/spare/ui/HyperlinkText.h"
#include "game/spare/ui/ScrollContent.h"
#include "game/spare/ui/ScrollViewPool.h"
#include "game/spare/ui/SelectedGroup.h"
#include "game/spare/ui/SmallMotions.h"
#include "game/spare/ui/TextMeshSetter.h"
#include "game/time/TimerMgr.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/notices/HunterTaskPopup.h"
#include "game/ui/screen/RootCanvas.h"
#include "game/ui/widgets/SpriteRenderersDoColor.h"
#include "game/ui/widgets/TextFlash.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/widgets/UIDrage.h"
#include "game/ui/widgets/UIScrollBase.h"
#include "game/ui/windows/LoadCameraCtrl.h"
#include "game/ui/windows/UICommpont.h"
#include "tests/assets/Packed.h"
#include "tests/data/Profile.h"

using namespace game;

namespace {

struct ButtonTest : testing::Test {
    Runtime runtime;
    Ref<UIBtnBase> fire = Make("Fire"), aim = Make("Aim");
    PointerEvent touch;
    std::string heard;

    static Ref<UIBtnBase> Make(const char* name) {
        auto node = Create(name);
        node->Add<RectTransform>();
        return node->Add<UIBtnBase>();
    }
};

TEST_F(ButtonTest, AHeldButtonReportsItsDurationAndOneRelease) {
    float held = 0;
    fire->pointTimeIgnoreTimeScale = true;
    fire->AddPointDown([this] { heard += "down "; });
    fire->AddPointUp([this] { heard += "up "; });
    fire->AddPointing([&](float seconds) { held = seconds; });
    Time::scale = 0;
    fire->OnPointerDown(touch);
    runtime.Run(2);
    EXPECT_NEAR(held, 2, 0.05);
    fire->object->SetActive(false);
    EXPECT_EQ(heard, "down up ");
    EXPECT_FALSE(fire->isPointed());
}

TEST_F(ButtonTest, AClickPassesItsArgumentUnlessAnotherButtonBlocksIt) {
    int tab = 3;
    fire->AddListener([this](int index) { heard += std::to_string(index); }, tab);
    tab = 4;
    fire->Click();
    fire->rejectBtn = {aim};
    aim->OnPointerDown(touch);
    fire->Click();
    aim->OnPointerUp(touch);
    fire->Click();
    EXPECT_EQ(heard, "33");
}

TEST_F(ButtonTest, OnlyTheGivenHandlerIsRemoved) {
    const auto first = fire->AddListener([this] { heard += "1"; });
    fire->AddListener([this] { heard += "2"; });
    fire->Click();
    fire->RemoveListener(first);
    fire->Click();
    EXPECT_EQ(heard, "122");
}

TEST(Widgets, AnAreaReportsOnlyItsOwnFingers) {
    Runtime runtime;
    auto node = Create("Area");
    node->Add<RectTransform>();
    auto area = node->Add<UIScrollBase>();
    std::string heard;
    area->AddDragPrepare([&](Vector2 at, const char* word) { heard += word + ToText(at.x) + " "; }, "down");
    area->AddDrag([&](Vector2, Vector2 by, float, int times) { heard += ToText(by.x * times) + " "; }, 2);
    area->AddDragUp([&](Vector2 at, Vector2) { heard += "up" + ToText(at.x); });
    PointerEvent own, other;
    own.finger = 1, own.position = {7, 0}, own.delta = {3, 0};
    other.finger = 2, other.dragging = true, other.dragged = node;
    area->OnPointerDown(own);
    own.dragging = true, own.dragged = node;
    for (PointerEvent* finger : {&own, &other}) {
        area->OnDrag(*finger);
        area->OnPointerUp(*finger); // in the order of the event system
        area->OnEndDrag(*finger);
    }
    EXPECT_EQ(heard, "down7 6 up7");
    area->ClearDrag();
    area->OnPointerDown(own);
    area->OnDrag(own);
    EXPECT_EQ(heard, "down7 6 up7down7 ");
}

struct Cell : ScrollViewPool_Item {
    int thing = 0;
    void Refresh(const WinArgs& args) override { thing = *args.Get<int>(0); }
    REFLECT(Cell, ScrollViewPool_Item)
};

TEST(Widgets, AGridShowsOnlyTheItemsInView) {
    Runtime runtime;
    auto list = Create("List"), content = Create("Content", list);
    list->Add<RectTransform>()->SetSize({300, 100});
    auto place = content->Add<RectTransform>();
    place->SetPivot({0, 1});
    list->Add<ScrollArea>()->content = place;
    auto cell = World::Current().CreateOriginal("Cell");
    cell->Add<RectTransform>();
    auto face = cell->Add<Cell>();
    list->SetActive(false);
    auto grid = list->Add<ScrollViewPool>();
    grid->horizontalCellNum = 3, grid->cellHeight = 40, grid->cellWidth = 90, grid->cellHorizontalSpace = 10;
    grid->content = place;
    grid->cell = face;
    list->SetActive(true);
    std::vector<int> things(20);
    std::iota(things.begin(), things.end(), 1);
    grid->Refresh(things);
    EXPECT_EQ(place->Height(), 7 * 50);
    auto shown = [&](float scrolled) {
        place->SetAnchoredY(scrolled);
        list->Get<ScrollArea>()->onChanged.Raise(Vector2(0));
        std::map<int, int> byPlace; // in reading order
        for (const auto& each : content->AllBelow<Cell>()) {
            const Vector3 at = each->transform->LocalPosition();
            byPlace[static_cast<int>(-at.y / 50) * 3 + static_cast<int>(at.x / 90)] = each->thing;
        }
        std::string all;
        for (const auto& [at, thing] : byPlace) {
            EXPECT_EQ(at + 1, thing);
            all += std::to_string(thing) + " ";
        }
        return all;
    };
    EXPECT_EQ(shown(0), "1 2 3 4 5 6 7 8 9 10 11 12 ");
    EXPECT_EQ(shown(120), "7 8 9 10 11 12 13 14 15 16 17 18 ");
    EXPECT_EQ(shown(1000), "10 11 12 13 14 15 16 17 18 19 20 ");
    EXPECT_EQ(shown(60), "4 5 6 7 8 9 10 11 12 13 14 15 ");
    EXPECT_LE(content->ChildCount(), 13);
}

struct Tag : IScrollItem {
    std::string shown;
    void Refresh(int index, const WinArg& thing) override { shown = std::to_string(index) + thing.Text(); }
    REFLECT(Tag, IScrollItem)
};

TEST(Widgets, ARowShowsAFewItemsFromAnyIndex) {
    Runtime runtime;
    auto tag = World::Current().CreateOriginal("Tag");
    tag->Add<RectTransform>();
    auto face = tag->Add<Tag>();
    auto list = Create("List"), content = Create("Content", list);
    list->SetActive(false);
    auto row = list->Add<ScrollContent>();
    row->ItemPrefab = face;
    row->ItemContent = content->Add<RectTransform>();
    row->ShownCount = 2, row->ItemWidth = 80;
    list->SetActive(true);
    auto shown = [&] {
        std::map<float, std::string> byPlace;
        for (const auto& each : content->AllBelow<Tag>())
            byPlace[each->Get<RectTransform>()->AnchoredPosition().x] = each->shown;
        std::string all;
        for (const auto& [at, what] : byPlace) all += ToText(at) + ":" + what + " ";
        return all;
    };
    row->ShowData({"a", "b", "c", "d", "e"});
    EXPECT_EQ(row->ItemContent->Width(), 5 * 80);
    EXPECT_EQ(shown(), ""); // nothing before `UpdateCurrentShow`
    row->UpdateCurrentShow(1);
    EXPECT_EQ(shown(), "80:1b 160:2c 240:3d ");
    row->UpdateCurrentShow(4);
    EXPECT_EQ(shown(), "320:4e ");
    for (const auto& each : content->AllBelow<Tag>()) each->shown.clear();
    row->RefAllInfo();
    EXPECT_EQ(shown(), "320:4e ");
    row->ShowData({"f"});
    row->UpdateCurrentShow(0);
    EXPECT_EQ(shown(), "0:0f ");
}

TEST(Widgets, ALargePictureIsReleasedWithItsWindowEvenWhileItLoads) {
    Runtime runtime;
    Display::Open({.width = 64, .height = 32, .offscreen = true});
    auto sprite = Sprite::Of(Picture(64, 64, {1, 1, 1, 1}));
    const std::weak_ptr<Sprite> left = sprite;
    UiAtlas::Current().Prepare(sprite, {800, 600});
    sprite = nullptr;
    for (int i = 0; i < 10'000 && !left.expired(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    EXPECT_TRUE(left.expired());
    Display::Close();
}

TEST(Widgets, TweensEndOneSecondAfterTheyComeIntoView) {
    Runtime runtime;
    Display::Open({.width = 64, .height = 32, .offscreen = true});
    Create("Eye")->Add<Camera>();
    auto sign = Create("Sign");
    auto shown = sign->Add<MeshRenderer>();
    shown->mesh = std::make_shared<Mesh>();
    shown->mesh->positions = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}};
    shown->mesh->indices = {0, 1, 2};
    shown->mesh->UpdateBounds();
    shown->SetMaterial(std::make_shared<Material>("Unlit"));
    auto growing = sign->Add<TweenComponent>();
    growing->property = "scale", growing->from = {1}, growing->to = {2}, growing->seconds = 10;
    sign->Add<TweenControl>();
    auto sizeAfter = [&](float distance, double seconds) {
        sign->transform->SetPosition({0, 0, distance});
        runtime.Run(seconds);
        return sign->transform->LocalScale().x;
    };
    EXPECT_LT(sizeAfter(5, 0.9), 1.3f);
    EXPECT_EQ(sizeAfter(5, 0.3), 2);
    EXPECT_LT(sizeAfter(-5, 0.1), 1.1f); // behind the camera, the tween starts over
    EXPECT_GT(sizeAfter(-5, 2), 1.1f);
    Display::Close();
}

TEST(Widgets, ADecorationWaitsForTheSceneBehindTheMenu) {
    Profile device;
    ASSERT_TRUE(device.Start());
    auto sign = Create("Sign");
    sign->SetActive(false);
    sign->Add<SpriteRenderersDoColor>()->ShowSprite();
    device.runtime->Run(0.5);
    EXPECT_FALSE(sign->ActiveSelf());
    LoadCameraCtrl::Instance().currentCamera = Create("Eye");
    device.runtime->Run(0.1);
    EXPECT_TRUE(sign->ActiveSelf());
}

TEST(Widgets, ATextInTheSceneTakesItsOpacityFromItsSetter) {
    Runtime runtime;
    auto sign = Create("Sign");
    auto words = sign->Add<TextMesh>();
    words->color = {0.2f, 0.4f, 0.6f, 1};
    sign->Add<TextMeshSetter>()->alpha = 0.3f;
    runtime.Step();
    EXPECT_EQ(words->color, Color(0.2f, 0.4f, 0.6f, 0.3f));
}

TEST(Widgets, LongNumbersAreShortened) {
    for (auto [number, shown] : {std::pair("99999", "99999"),
                                 {"100000", "100.0K"},
                                 {"1234567", "1234K"},
                                 {"12345678", "12.34M"},
                                 {"123456789", "123.4M"},
                                 {"1234567890", "1234M"},
                                 {"12345678901", "12.34B"},
                                 {"123456789012", "123.4B"},
                                 {"1234567890123", "1234B"}})
        EXPECT_EQ(UICommpont::Numdispose(number), shown);
}

TEST(Widgets, AnOutdatedCountDoesntOverwriteTheNewValue) {
    Runtime runtime;
    auto node = Create("Score");
    node->Add<RectTransform>();
    auto label = node->Add<Text>();
    auto score = node->Add<TextFlash>();
    score->SetValue(0, 300, "/500");
    runtime.Run(0.5);
    EXPECT_TRUE(label->text.ends_with("/500")) << label->text;
    score->SetValue(40, 40, "/500");
    runtime.Run(1);
    EXPECT_EQ(label->text, "40");
    score->SetValue(0, 12480);
    runtime.Run(1.5);
    EXPECT_EQ(label->text, "12,480");
    score->SetValue(0, 1'234'567);
    runtime.Run(1.5);
    EXPECT_EQ(label->text, "1234K");
}

TEST(Widgets, TheCanvasSizeIsKnownOnEveryScreen) {
    struct Screen {
        float width, height, safeWidth, safeHeight, canvasWidth, canvasHeight, canvasSafe;
    };
    for (auto [width, height, safeWidth, safeHeight, canvasWidth, canvasHeight, canvasSafe] :
         {Screen{2400, 1080, 2400, 1080, 2400, 1080, 2400},
          {1920, 1080, 1920, 1080, 2160, 1215, 2160},
          {2160, 1080, 2060, 1080, 2160, 1080, 2060},
          {2408, 1080, 2408, 1080, 2408, 1080, 2408}}) {
        RootCanvas::Compute(width, height, safeWidth, safeHeight);
        EXPECT_FLOAT_EQ(RootCanvas::Width, canvasWidth);
        EXPECT_FLOAT_EQ(RootCanvas::Height, canvasHeight);
        EXPECT_FLOAT_EQ(RootCanvas::SafeWidth, canvasSafe);
    }
}

TEST(Widgets, ADraggedControlStaysInsideTheCanvas) {
    Runtime runtime;
    engine::Screen::Resized(2160, 1080);
    auto canvas = Create("Canvas");
    canvas->Add<Canvas>();
    canvas->Add<RootCanvas>();
    EXPECT_EQ(RootCanvas::Width, 2160); // set at once, for components that start with the canvas
    auto node = Create("Shot", canvas), frame = Create("select", node);
    auto place = node->Add<RectTransform>();
    place->SetAnchors({1, 0}, {1, 0}); // anchored to the lower right corner
    frame->Add<RectTransform>()->SetSizeDelta({200, 100});
    auto control = node->Add<UIDrage>();
    PointerEvent finger;
    for (auto [at, stands] : {std::pair(Vector2(1160, 540), Vector2(-1000, 540)),
                              {{2150, 3}, {-100, 50}},
                              {{5, 1070}, {-2060, 1030}}}) {
        finger.position = at;
        control->OnBeginDrag(finger);
        EXPECT_EQ(place->AnchoredPosition(), stands);
    }

    auto middle = Create("Middle", canvas);
    auto kept = middle->Add<RectTransform>();
    auto handle = middle->Add<UIDrage1>();
    for (auto [at, stands] : {std::pair(Vector2(1100, 550), Vector2(20, 10)),
                              {{5, 3}, {-577, -206}},
                              {{2150, 1070}, {577, 276}}}) {
        finger.position = at;
        handle->OnBeginDrag(finger);
        EXPECT_EQ(kept->AnchoredPosition(), stands);
    }
}

TEST(Widgets, ADragIsPassedOnToItsListener) {
    Runtime runtime;
    auto handle = Create("Handle")->Add<DragPos>();
    std::string heard;
    PointerEvent finger;
    finger.position = {7, 0};
    // First without a callback, then with one, then with another.
    for (const char* word : {"", "moved", "turned"}) {
        if (*word) {
            handle->OnDragCallback = [&, word](PointerEvent& at) { heard += word + ToText(at.position.x); };
            handle->OnEndDragCallback = [&](PointerEvent&) { heard += " dropped "; };
        }
        handle->OnDrag(finger);
        handle->OnEndDrag(finger);
    }
    EXPECT_EQ(heard, "moved7 dropped turned7 dropped ");
}

TEST(Widgets, AHoleLetsTouchesThroughUpToItsEdge) {
    UIHoleMask mask;
    mask.mask_x = -50, mask.mask_y = 0, mask.mask_w = 100, mask.mask_h = 40;
    for (auto [point, caught] :
         {std::pair(Vector2(0, 20), false), {{-50, 40}, false}, {{51, 20}, true}, {{0, -1}, true}})
        EXPECT_EQ(mask.HitTest(point), caught) << point.x << " " << point.y;
}

TEST(Widgets, ARingFollowsTheShapeOfItsPlace) {
    Runtime runtime;
    auto ring = Create("Ring")->Add<UIDrawCircle>();
    ring->Rectangle()->SetSizeDelta({200, 100});
    UiMesh mesh;
    ring->Build(mesh);
    EXPECT_EQ(ring->Radius(), 50);
    std::set<float> across, up;
    for (const UiVertex& corner : mesh.vertices) {
        const Vector2 at = corner.position - ring->Rectangle()->LocalRect().Centre();
        if (std::abs(at.y) < 0.01f) across.insert(std::round(at.x));
        if (std::abs(at.x) < 0.01f) up.insert(std::round(at.y));
    }
    EXPECT_EQ(across, (std::set<float>{-100, -90, 90, 100}));
    EXPECT_EQ(up, (std::set<float>{-50, -40, 40, 50}));
}

struct Tab : SelectedSwitcher {
    std::string told;
    void OnSelectedChanged(bool isOn) override { told += isOn ? "+" : "-"; }
    REFLECT(Tab, SelectedSwitcher)
};

TEST(Widgets, AGroupSelectsOneItemAndNotifiesAll) {
    Runtime runtime;
    auto tabs = Create("Tabs");
    std::vector<Ref<Tab>> each;
    for (int i = 0; i < 3; ++i) {
        each.push_back(Create("Tab", tabs)->Add<Tab>());
        each.back()->CurrentIndex = i;
    }
    auto group = Create("Group")->Add<SelectedGroup>();
    group->GroupRoot = tabs;
    group->OnInit();
    for (int index : {1, 1, 1, 2}) group->SelectIndex(index);
    EXPECT_EQ(each[0]->told + " " + each[1]->told + " " + each[2]->told, "- ++- -+");
    EXPECT_EQ(group->CurrentSelectedIndex, 2);
    EXPECT_EQ(each[2]->CurrentSelectedGroup, group);
}

TEST(Widgets, ASpinningNodeIsDestroyedAfterItsTime) {
    Runtime runtime;
    auto sign = Create("Sign");
    sign->Add<RotateZ>()->speed = 90;
    sign->Add<ItemAutoDestroy>()->DestroyTime = 2;
    runtime.Run(1);
    EXPECT_NEAR(ToEuler(sign->transform->Rotation()).z, 90, 2);
    Time::scale = 0;
    runtime.Run(2);
    EXPECT_TRUE(sign) << "the game is paused";
    Time::scale = 1;
    runtime.Run(1.1);
    EXPECT_FALSE(sign);
}

TEST(Widgets, TheLostPartOfABarFlashes) {
    Packed package({{"Assets/HotRes/Bar.json", R"({"rect": {}, "components": [
        {"type": "SliderValueChange", "whiteShowTime": 0.2, "whiteHideTime": 0.2},
        {"type": "ShieldBarAnimation"}], "children": [
        {"name": "mainSlider", "rect": {}, "components": [{"type": "Slider", "value": 0.8}]},
        {"name": "secondSlider", "rect": {}, "components": [{"type": "RangeSlider"}], "children": [
            {"name": "fill", "rect": {}, "components": [{"type": "Image"}]}]},
        {"name": "emptyEff"}, {"name": "brokenEff"}, {"name": "hurtEff"}, {"name": "chargeEff"},
        {"name": "Half", "rect": {}, "components": [{"type": "UIBtnBase", "onClick": ["ChangeValue", 0.5]}]},
        {"name": "None", "rect": {}, "components": [{"type": "UIBtnBase", "onClick": [
            ["ChangeValue", -2], ["PlayOrHideEmptyEff", true], ["PlayOrHideHurtEff", false]]}]},
        {"name": "Full", "rect": {}, "components": [{"type": "UIBtnBase", "onClick": [
            ["ResetValue"], ["FillShieldBar"]]}]}]})"}});
    auto bar = Instantiate(Assets::Load<Template>("Assets/HotRes/Bar.json"));
    package.runtime.Step();
    const auto lost = bar->Child("secondSlider/fill");
    auto press = [&](const char* button, float value, float from) {
        bar->Child(button)->Get<UIBtnBase>()->Click();
        EXPECT_EQ(bar->Child("mainSlider")->Get<Slider>()->Value(), value);
        EXPECT_FLOAT_EQ(lost->Get<RectTransform>()->AnchorMin().x, value);
        EXPECT_FLOAT_EQ(lost->Get<RectTransform>()->AnchorMax().x, from);
        package.runtime.Run(0.2);
        EXPECT_GT(lost->Get<Image>()->color.a, 0.9f);
        package.runtime.Run(0.3);
        EXPECT_EQ(lost->Get<Image>()->color.a, 0);
    };
    press("Half", 0.5f, 0.8f);
    press("None", 0, 0.5f);
    EXPECT_TRUE(bar->Child("emptyEff")->ActiveSelf());
    EXPECT_FALSE(bar->Child("hurtEff")->ActiveSelf());
    bar->Child("Full")->Get<UIBtnBase>()->Click();
    EXPECT_EQ(bar->Child("mainSlider")->Get<Slider>()->Value(), 1);
}

TEST(Widgets, AToastStopsForASecondAndIsReused) {
    Runtime runtime;
    auto toasts = Create("Toasts");
    toasts->SetActive(false);
    auto tip = Create("Tip", toasts);
    tip->Add<RectTransform>();
    auto toast = tip->Add<BlackFlyTip>();
    toast->TipText = tip->Add<Text>();
    toast->targetY = 440;
    tip->SetActive(false);
    auto spawner = toasts->Add<BlackFlyTipSpawner>();
    spawner->BlackTipPrefab = tip;
    toasts->SetActive(true);

    Time::scale = 0; // the toast moves in real time, but returns to its pool in game time
    BlackFlyTipSpawner::Show("Saved");
    auto shown = spawner->BlackTipPool->InUse().front();
    EXPECT_EQ(shown->transform->LocalPosition().y, 360);
    runtime.Run(0.5);
    EXPECT_EQ(shown->transform->LocalPosition().y, 440);
    EXPECT_EQ(shown->Get<CanvasGroup>()->alpha, 1);
    runtime.Run(0.5);
    EXPECT_EQ(shown->Get<CanvasGroup>()->alpha, 1);
    runtime.Run(0.5);
    EXPECT_EQ(shown->Get<CanvasGroup>()->alpha, 0);
    EXPECT_TRUE(shown->ActiveSelf());
    Time::scale = 1;
    for (int i = 0; i < 90; ++i) {
        runtime.Step();
        TimerMgr::Instance().Update();
    }
    EXPECT_FALSE(shown->ActiveSelf());
    BlackFlyTipSpawner::Show("Saved again");
    EXPECT_EQ(spawner->BlackTipPool->InUse().front(), shown);
}

TEST(Widgets, AToastDoesntCoverAPopupIfThereIsSpace) {
    Runtime runtime;
    auto screen = Create("Screen");
    screen->Add<RectTransform>()->SetSizeDelta({2160, 1080});
    auto tip = Create("Tip", screen);
    tip->Add<RectTransform>()->SetSizeDelta({1100, 112});
    auto toast = tip->Add<BlackFlyTip>();
    toast->TipText = tip->Add<Text>();
    toast->targetY = 332;
    auto popup = Create("Popup", screen);
    auto panel = popup->Add<RectTransform>();
    popup->Add<PopupFrame>();
    const struct {
        const char* popup;
        float middle, height, rests;
    } places[] = {{"below the toast", 0, 440, 332},
                  {"at the top, with a text field", 255, 490, -66},
                  {"in the middle", 0, 680, -416},
                  {"low", -100, 840, 396},
                  {"as high as the screen", 0, 950, 332}};
    for (const auto& [name, middle, height, rests] : places) {
        panel->SetSizeDelta({1300, height});
        panel->SetAnchoredPosition({0, middle});
        toast->PlayAnimation();
        EXPECT_EQ(tip->transform->LocalPosition().y, rests - 80) << name;
    }
    popup->SetActive(false);
    toast->PlayAnimation();
    EXPECT_EQ(tip->transform->LocalPosition().y, 332 - 80);
}

TEST(Widgets, LinksAreColouredAndLeadToTheWebOnly) {
    Runtime runtime;
    LogCapture log;
    auto node = Create("Terms");
    node->Add<RectTransform>()->SetSizeDelta({900, 100});
    auto label = node->Add<HyperlinkText1>();
    label->text = "<b>Read</b> <a href=https://a.example>the terms</a> or <a href=http://b.example>ask</a> "
                  "<a href=file:///etc/passwd>me</a>.";
    label->LooksDifferent(); // called in every frame
    EXPECT_EQ(label->text, "<b>Read</b> <color=#ffb72b>the terms</color> or <color=#ffb72b>ask</color> "
                           "<color=#ffb72b>me</color>.");
    // The label doesn't know the tag <b>, so it shows it as text.
    const std::string seen = "<b>Read</b> the terms or ask me.";
    for (auto [word, told] : {std::pair("the terms", "would open https://a.example"),
                              {"ask", "would open http://b.example"},
                              {"me", "not file:///etc/passwd"}}) {
        int first = static_cast<int>(seen.find(word)), last = first + static_cast<int>(strlen(word)) - 1;
        for (int place : {first - 1, first, last, last + 1}) {
            log.Clear();
            PointerEvent tap;
            tap.position = label->CharacterRect(place).Centre();
            label->OnPointerClick(tap);
            EXPECT_EQ(log.Has(told), place >= first && place <= last) << word << " " << place;
        }
    }
    EXPECT_EQ(label->GetDealedText("No link."), "No link.");
    EXPECT_TRUE(label->Links().empty());
}

TEST(Widgets, ATaskShowsItsProgressAndDisappears) {
    Profile device;
    ASSERT_TRUE(device.Start());
    auto popup = Create("Task")->Add<HunterTaskPopup>();
    auto label = [&](const char* name) {
        auto node = Create(name, popup->object);
        node->Add<RectTransform>();
        return node->Add<Text>();
    };
    popup->TaskPopupName = label("Name");
    popup->TaskPopupDes = label("Words");
    popup->TaskPopupSliderNum = label("Number");
    popup->TaskPopupSlider = label("Bar")->object->Add<Slider>();
    popup->TaskPopupIcon = label("Icon")->object->Add<Image>();
    popup->Show({.name = "task_1102_name", .now = 2, .target = 4, .before = 1, .task = 1102});
    EXPECT_TRUE(popup->TaskPopupDes->text.ends_with("task_1102_text"));
    EXPECT_EQ(popup->TaskPopupSlider->Value(), 0.25f);
    device.runtime->Run(2);
    EXPECT_EQ(popup->TaskPopupSlider->Value(), 0.5f);
    EXPECT_EQ(popup->TaskPopupSliderNum->text, "2/4");
    popup->Show({.name = "task_1102_name", .now = 3, .target = 4, .before = 2, .task = 1102});
    device.runtime->Run(2.5);
    EXPECT_TRUE(popup->object->ActiveSelf()) << "the second popup has a timer of its own";
    device.runtime->Run(1); // the popup fades out
    EXPECT_FALSE(popup->object->ActiveSelf());
}

} // namespace
