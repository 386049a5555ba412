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
    Ref<UIBtnBase> fire = CreateButton("Fire"), aim = CreateButton("Aim");
    PointerEvent touch;
    std::string events;

    static Ref<UIBtnBase> CreateButton(const char* name) {
        auto node = Create(name);
        node->Add<RectTransform>();
        return node->Add<UIBtnBase>();
    }
};

TEST_F(ButtonTest, AHeldButtonReportsItsDurationAndOneRelease) {
    float heldSeconds = 0;
    fire->pointTimeIgnoreTimeScale = true;
    fire->AddPointDown([this] { events += "down "; });
    fire->AddPointUp([this] { events += "up "; });
    fire->AddPointing([&](float seconds) { heldSeconds = seconds; });
    Time::scale = 0;
    fire->OnPointerDown(touch);
    runtime.Run(2);
    EXPECT_NEAR(heldSeconds, 2, 0.05);
    fire->object->SetActive(false);
    EXPECT_EQ(events, "down up ");
    EXPECT_FALSE(fire->isPointed());
}

TEST_F(ButtonTest, AClickPassesItsArgumentUnlessAnotherButtonBlocksIt) {
    int tab = 3;
    fire->AddListener([this](int index) { events += std::to_string(index); }, tab);
    tab = 4;
    fire->Click();
    fire->rejectBtn = {aim};
    aim->OnPointerDown(touch);
    fire->Click();
    aim->OnPointerUp(touch);
    fire->Click();
    EXPECT_EQ(events, "33");
}

TEST_F(ButtonTest, OnlyTheGivenHandlerIsRemoved) {
    const auto firstListener = fire->AddListener([this] { events += "1"; });
    fire->AddListener([this] { events += "2"; });
    fire->Click();
    fire->RemoveListener(firstListener);
    fire->Click();
    EXPECT_EQ(events, "122");
}

TEST(Widgets, AnAreaReportsOnlyItsOwnFingers) {
    Runtime runtime;
    auto node = Create("Area");
    node->Add<RectTransform>();
    auto area = node->Add<UIScrollBase>();
    std::string events;
    area->AddDragPrepare(
        [&](Vector2 position, const char* eventName) { events += eventName + ToText(position.x) + " "; },
        "down");
    area->AddDrag(
        [&](Vector2, Vector2 delta, float, int factor) { events += ToText(delta.x * factor) + " "; }, 2);
    area->AddDragUp([&](Vector2 position, Vector2) { events += "up" + ToText(position.x); });
    PointerEvent ownFinger, otherFinger;
    ownFinger.finger = 1, ownFinger.position = {7, 0}, ownFinger.delta = {3, 0};
    otherFinger.finger = 2, otherFinger.dragging = true, otherFinger.dragged = node;
    area->OnPointerDown(ownFinger);
    ownFinger.dragging = true, ownFinger.dragged = node;
    for (PointerEvent* finger : {&ownFinger, &otherFinger}) {
        area->OnDrag(*finger);
        area->OnPointerUp(*finger); // in the order of the event system
        area->OnEndDrag(*finger);
    }
    EXPECT_EQ(events, "down7 6 up7");
    area->ClearDrag();
    area->OnPointerDown(ownFinger);
    area->OnDrag(ownFinger);
    EXPECT_EQ(events, "down7 6 up7down7 ");
}

struct Cell : ScrollViewPool_Item {
    int item = 0;
    void Refresh(const WinArgs& args) override { item = *args.Get<int>(0); }
    REFLECT(Cell, ScrollViewPool_Item)
};

TEST(Widgets, AGridShowsOnlyTheItemsInView) {
    Runtime runtime;
    auto list = Create("List"), content = Create("Content", list);
    list->Add<RectTransform>()->SetSize({300, 100});
    auto contentRect = content->Add<RectTransform>();
    contentRect->SetPivot({0, 1});
    list->Add<ScrollArea>()->content = contentRect;
    auto cellObject = World::Current().CreateOriginal("Cell");
    cellObject->Add<RectTransform>();
    auto cellTemplate = cellObject->Add<Cell>();
    list->SetActive(false);
    auto grid = list->Add<ScrollViewPool>();
    grid->horizontalCellNum = 3, grid->cellHeight = 40, grid->cellWidth = 90, grid->cellHorizontalSpace = 10;
    grid->content = contentRect;
    grid->cell = cellTemplate;
    list->SetActive(true);
    std::vector<int> items(20);
    std::iota(items.begin(), items.end(), 1);
    grid->Refresh(items);
    EXPECT_EQ(contentRect->Height(), 7 * 50);
    auto shownItems = [&](float scrollOffset) {
        contentRect->SetAnchoredY(scrollOffset);
        list->Get<ScrollArea>()->onChanged.Raise(Vector2(0));
        std::map<int, int> itemsByPosition; // in reading order
        for (const auto& shownCell : content->AllBelow<Cell>()) {
            const Vector3 position = shownCell->transform->LocalPosition();
            itemsByPosition[static_cast<int>(-position.y / 50) * 3 + static_cast<int>(position.x / 90)] =
                shownCell->item;
        }
        std::string result;
        for (const auto& [position, item] : itemsByPosition) {
            EXPECT_EQ(position + 1, item);
            result += std::to_string(item) + " ";
        }
        return result;
    };
    EXPECT_EQ(shownItems(0), "1 2 3 4 5 6 7 8 9 10 11 12 ");
    EXPECT_EQ(shownItems(120), "7 8 9 10 11 12 13 14 15 16 17 18 ");
    EXPECT_EQ(shownItems(1000), "10 11 12 13 14 15 16 17 18 19 20 ");
    EXPECT_EQ(shownItems(60), "4 5 6 7 8 9 10 11 12 13 14 15 ");
    EXPECT_LE(content->ChildCount(), 13);
}

struct Tag : IScrollItem {
    std::string shownText;
    void Refresh(int index, const WinArg& item) override { shownText = std::to_string(index) + item.Text(); }
    REFLECT(Tag, IScrollItem)
};

TEST(Widgets, ARowShowsAFewItemsFromAnyIndex) {
    Runtime runtime;
    auto tagObject = World::Current().CreateOriginal("Tag");
    tagObject->Add<RectTransform>();
    auto tagTemplate = tagObject->Add<Tag>();
    auto list = Create("List"), content = Create("Content", list);
    list->SetActive(false);
    auto row = list->Add<ScrollContent>();
    row->ItemPrefab = tagTemplate;
    row->ItemContent = content->Add<RectTransform>();
    row->ShownCount = 2, row->ItemWidth = 80;
    list->SetActive(true);
    auto shownTags = [&] {
        std::map<float, std::string> textsByPosition;
        for (const auto& shownTag : content->AllBelow<Tag>())
            textsByPosition[shownTag->Get<RectTransform>()->AnchoredPosition().x] = shownTag->shownText;
        std::string result;
        for (const auto& [position, text] : textsByPosition) result += ToText(position) + ":" + text + " ";
        return result;
    };
    row->ShowData({"a", "b", "c", "d", "e"});
    EXPECT_EQ(row->ItemContent->Width(), 5 * 80);
    EXPECT_EQ(shownTags(), ""); // nothing before `UpdateCurrentShow`
    row->UpdateCurrentShow(1);
    EXPECT_EQ(shownTags(), "80:1b 160:2c 240:3d ");
    row->UpdateCurrentShow(4);
    EXPECT_EQ(shownTags(), "320:4e ");
    for (const auto& shownTag : content->AllBelow<Tag>()) shownTag->shownText.clear();
    row->RefAllInfo();
    EXPECT_EQ(shownTags(), "320:4e ");
    row->ShowData({"f"});
    row->UpdateCurrentShow(0);
    EXPECT_EQ(shownTags(), "0:0f ");
}

TEST(Widgets, ALargePictureIsReleasedWithItsWindowEvenWhileItLoads) {
    Runtime runtime;
    Display::Open({.width = 64, .height = 32, .offscreen = true});
    auto sprite = Sprite::Of(Picture(64, 64, {1, 1, 1, 1}));
    const std::weak_ptr<Sprite> weakSprite = sprite;
    UiAtlas::Current().Prepare(sprite, {800, 600});
    sprite = nullptr;
    for (int i = 0; i < 10'000 && !weakSprite.expired(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    EXPECT_TRUE(weakSprite.expired());
    Display::Close();
}

TEST(Widgets, TweensEndOneSecondAfterTheyComeIntoView) {
    Runtime runtime;
    Display::Open({.width = 64, .height = 32, .offscreen = true});
    Create("Eye")->Add<Camera>();
    auto sign = Create("Sign");
    auto renderer = sign->Add<MeshRenderer>();
    renderer->mesh = std::make_shared<Mesh>();
    renderer->mesh->positions = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}};
    renderer->mesh->indices = {0, 1, 2};
    renderer->mesh->UpdateBounds();
    renderer->SetMaterial(std::make_shared<Material>("Unlit"));
    auto tween = sign->Add<TweenComponent>();
    tween->property = "scale", tween->from = {1}, tween->to = {2}, tween->seconds = 10;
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
    auto textMesh = sign->Add<TextMesh>();
    textMesh->color = {0.2f, 0.4f, 0.6f, 1};
    sign->Add<TextMeshSetter>()->alpha = 0.3f;
    runtime.Step();
    EXPECT_EQ(textMesh->color, Color(0.2f, 0.4f, 0.6f, 0.3f));
}

TEST(Widgets, LongNumbersAreShortened) {
    for (auto [number, expectedText] : {std::pair("99999", "99999"),
                                        {"100000", "100.0K"},
                                        {"1234567", "1234K"},
                                        {"12345678", "12.34M"},
                                        {"123456789", "123.4M"},
                                        {"1234567890", "1234M"},
                                        {"12345678901", "12.34B"},
                                        {"123456789012", "123.4B"},
                                        {"1234567890123", "1234B"}})
        EXPECT_EQ(UICommpont::Numdispose(number), expectedText);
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
    auto rect = node->Add<RectTransform>();
    rect->SetAnchors({1, 0}, {1, 0}); // anchored to the lower right corner
    frame->Add<RectTransform>()->SetSizeDelta({200, 100});
    auto control = node->Add<UIDrage>();
    PointerEvent finger;
    for (auto [fingerPosition, expectedPosition] : {std::pair(Vector2(1160, 540), Vector2(-1000, 540)),
                                                    {{2150, 3}, {-100, 50}},
                                                    {{5, 1070}, {-2060, 1030}}}) {
        finger.position = fingerPosition;
        control->OnBeginDrag(finger);
        EXPECT_EQ(rect->AnchoredPosition(), expectedPosition);
    }

    auto middle = Create("Middle", canvas);
    auto middleRect = middle->Add<RectTransform>();
    auto handle = middle->Add<UIDrage1>();
    for (auto [fingerPosition, expectedPosition] : {std::pair(Vector2(1100, 550), Vector2(20, 10)),
                                                    {{5, 3}, {-577, -206}},
                                                    {{2150, 1070}, {577, 276}}}) {
        finger.position = fingerPosition;
        handle->OnBeginDrag(finger);
        EXPECT_EQ(middleRect->AnchoredPosition(), expectedPosition);
    }
}

TEST(Widgets, ADragIsPassedOnToItsListener) {
    Runtime runtime;
    auto handle = Create("Handle")->Add<DragPos>();
    std::string events;
    PointerEvent finger;
    finger.position = {7, 0};
    // First without a callback, then with one, then with another.
    for (const char* eventName : {"", "moved", "turned"}) {
        if (*eventName) {
            handle->OnDragCallback = [&, eventName](PointerEvent& event) {
                events += eventName + ToText(event.position.x);
            };
            handle->OnEndDragCallback = [&](PointerEvent&) { events += " dropped "; };
        }
        handle->OnDrag(finger);
        handle->OnEndDrag(finger);
    }
    EXPECT_EQ(events, "moved7 dropped turned7 dropped ");
}

TEST(Widgets, AHoleLetsTouchesThroughUpToItsEdge) {
    UIHoleMask mask;
    mask.mask_x = -50, mask.mask_y = 0, mask.mask_w = 100, mask.mask_h = 40;
    for (auto [point, isCaught] :
         {std::pair(Vector2(0, 20), false), {{-50, 40}, false}, {{51, 20}, true}, {{0, -1}, true}})
        EXPECT_EQ(mask.HitTest(point), isCaught) << point.x << " " << point.y;
}

TEST(Widgets, ARingFollowsTheShapeOfItsPlace) {
    Runtime runtime;
    auto ring = Create("Ring")->Add<UIDrawCircle>();
    ring->Rectangle()->SetSizeDelta({200, 100});
    UiMesh mesh;
    ring->Build(mesh);
    EXPECT_EQ(ring->Radius(), 50);
    std::set<float> xPositions, yPositions;
    for (const UiVertex& vertex : mesh.vertices) {
        const Vector2 offset = vertex.position - ring->Rectangle()->LocalRect().Centre();
        if (std::abs(offset.y) < 0.01f) xPositions.insert(std::round(offset.x));
        if (std::abs(offset.x) < 0.01f) yPositions.insert(std::round(offset.y));
    }
    EXPECT_EQ(xPositions, (std::set<float>{-100, -90, 90, 100}));
    EXPECT_EQ(yPositions, (std::set<float>{-50, -40, 40, 50}));
}

struct Tab : SelectedSwitcher {
    std::string changes;
    void OnSelectedChanged(bool isOn) override { changes += isOn ? "+" : "-"; }
    REFLECT(Tab, SelectedSwitcher)
};

TEST(Widgets, AGroupSelectsOneItemAndNotifiesAll) {
    Runtime runtime;
    auto tabParent = Create("Tabs");
    std::vector<Ref<Tab>> tabs;
    for (int i = 0; i < 3; ++i) {
        tabs.push_back(Create("Tab", tabParent)->Add<Tab>());
        tabs.back()->CurrentIndex = i;
    }
    auto group = Create("Group")->Add<SelectedGroup>();
    group->GroupRoot = tabParent;
    group->OnInit();
    for (int index : {1, 1, 1, 2}) group->SelectIndex(index);
    EXPECT_EQ(tabs[0]->changes + " " + tabs[1]->changes + " " + tabs[2]->changes, "- ++- -+");
    EXPECT_EQ(group->CurrentSelectedIndex, 2);
    EXPECT_EQ(tabs[2]->CurrentSelectedGroup, group);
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
    const auto lostPart = bar->Child("secondSlider/fill");
    auto pressAndCheck = [&](const char* button, float value, float oldValue) {
        bar->Child(button)->Get<UIBtnBase>()->Click();
        EXPECT_EQ(bar->Child("mainSlider")->Get<Slider>()->Value(), value);
        EXPECT_FLOAT_EQ(lostPart->Get<RectTransform>()->AnchorMin().x, value);
        EXPECT_FLOAT_EQ(lostPart->Get<RectTransform>()->AnchorMax().x, oldValue);
        package.runtime.Run(0.2);
        EXPECT_GT(lostPart->Get<Image>()->color.a, 0.9f);
        package.runtime.Run(0.3);
        EXPECT_EQ(lostPart->Get<Image>()->color.a, 0);
    };
    pressAndCheck("Half", 0.5f, 0.8f);
    pressAndCheck("None", 0, 0.5f);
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
    auto shownTip = spawner->BlackTipPool->InUse().front();
    EXPECT_EQ(shownTip->transform->LocalPosition().y, 360);
    runtime.Run(0.5);
    EXPECT_EQ(shownTip->transform->LocalPosition().y, 440);
    EXPECT_EQ(shownTip->Get<CanvasGroup>()->alpha, 1);
    runtime.Run(0.5);
    EXPECT_EQ(shownTip->Get<CanvasGroup>()->alpha, 1);
    runtime.Run(0.5);
    EXPECT_EQ(shownTip->Get<CanvasGroup>()->alpha, 0);
    EXPECT_TRUE(shownTip->ActiveSelf());
    Time::scale = 1;
    for (int i = 0; i < 90; ++i) {
        runtime.Step();
        TimerMgr::Instance().Update();
    }
    EXPECT_FALSE(shownTip->ActiveSelf());
    BlackFlyTipSpawner::Show("Saved again");
    EXPECT_EQ(spawner->BlackTipPool->InUse().front(), shownTip);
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
        float middle, height, expectedY;
    } cases[] = {{"below the toast", 0, 440, 332},
                 {"at the top, with a text field", 255, 490, -66},
                 {"in the middle", 0, 680, -416},
                 {"low", -100, 840, 396},
                 {"as high as the screen", 0, 950, 332}};
    for (const auto& [name, middle, height, expectedY] : cases) {
        panel->SetSizeDelta({1300, height});
        panel->SetAnchoredPosition({0, middle});
        toast->PlayAnimation();
        EXPECT_EQ(tip->transform->LocalPosition().y, expectedY - 80) << name;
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
    const std::string visibleText = "<b>Read</b> the terms or ask me.";
    for (auto [linkText, expectedLog] : {std::pair("the terms", "would open https://a.example"),
                                         {"ask", "would open http://b.example"},
                                         {"me", "not file:///etc/passwd"}}) {
        int first = static_cast<int>(visibleText.find(linkText)),
            last = first + static_cast<int>(strlen(linkText)) - 1;
        for (int index : {first - 1, first, last, last + 1}) {
            log.Clear();
            PointerEvent tap;
            tap.position = label->CharacterRect(index).Centre();
            label->OnPointerClick(tap);
            EXPECT_EQ(log.Has(expectedLog), index >= first && index <= last) << linkText << " " << index;
        }
    }
    EXPECT_EQ(label->GetDealedText("No link."), "No link.");
    EXPECT_TRUE(label->Links().empty());
}

TEST(Widgets, ATaskShowsItsProgressAndDisappears) {
    Profile device;
    ASSERT_TRUE(device.Start());
    auto popup = Create("Task")->Add<HunterTaskPopup>();
    auto createLabel = [&](const char* name) {
        auto node = Create(name, popup->object);
        node->Add<RectTransform>();
        return node->Add<Text>();
    };
    popup->TaskPopupName = createLabel("Name");
    popup->TaskPopupDes = createLabel("Words");
    popup->TaskPopupSliderNum = createLabel("Number");
    popup->TaskPopupSlider = createLabel("Bar")->object->Add<Slider>();
    popup->TaskPopupIcon = createLabel("Icon")->object->Add<Image>();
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
