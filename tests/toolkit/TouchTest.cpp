// Tests which nodes receive the events of a finger, and in which order.
#include <SDL_events.h>
#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/input/Input.h"
#include "engine/services/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ScrollArea.h"

using namespace engine;

namespace {

// Records its events, such as "a:enter a:down ".
class EventRecorder : public Component,
                      public PointerEnterHandler,
                      public PointerExitHandler,
                      public PointerDownHandler,
                      public PointerUpHandler,
                      public PointerClickHandler,
                      public BeginDragHandler,
                      public DragHandler,
                      public EndDragHandler {
  public:
    static inline std::string events;
    void RecordEvent(const char* event) { events += object->name + ":" + event + " "; }
    void OnPointerEnter(PointerEvent&) override { RecordEvent("enter"); }
    void OnPointerExit(PointerEvent&) override { RecordEvent("exit"); }
    void OnPointerDown(PointerEvent&) override { RecordEvent("down"); }
    void OnPointerUp(PointerEvent&) override { RecordEvent("up"); }
    void OnPointerClick(PointerEvent&) override { RecordEvent("click"); }
    void OnBeginDrag(PointerEvent&) override { RecordEvent("begin"); }
    void OnDrag(PointerEvent&) override { RecordEvent("drag"); }
    void OnEndDrag(PointerEvent&) override { RecordEvent("end"); }
};

// Lets touches pass through the middle of its node.
class Hole : public Component, public TouchFilter {
  public:
    bool HitTest(Vector2 point) override { return !Rect{-50, -50, 100, 100}.Contains(point); }
};

class TouchTest : public testing::Test {
  protected:
    TouchTest() {
        Screen::Resized(2160, 1080);
        canvas = Create("Canvas")->Add<Canvas>();
        EventRecorder::events.clear();
    }

    // A graphic in the middle of its parent.
    Ref<SceneObject> Node(const char* name, Ref<SceneObject> parent, Vector2 size,
                          Vector2 position = {0, 0}) {
        auto node = Create(name, parent ? parent : canvas->object);
        auto rect = node->Add<RectTransform>();
        rect->SetSizeDelta(size);
        rect->SetAnchoredPosition(position);
        node->Add<Graphic>();
        return node;
    }
    void SendTouch(TouchPhase phase, Vector2 point, int finger = 0) {
        Input::Touch(finger, phase, point);
        runtime.Step();
    }
    void Tap(Vector2 point, int finger = 0) {
        SendTouch(TouchPhase::Began, point, finger);
        SendTouch(TouchPhase::Ended, point, finger);
    }

    Runtime runtime;
    Ref<Canvas> canvas;
};

TEST_F(TouchTest, TheCanvasFitsTheDesignOnEveryScreen) {
    struct {
        int width, height;
        Vector2 canvasSize;
    } cases[] = {{2160, 1080, {2160, 1080}},
                 {1920, 1080, {2160, 1215}},
                 {2400, 1080, {2400, 1080}},
                 {1280, 720, {2160, 1215}}};
    for (const auto& [width, height, expectedSize] : cases) {
        Screen::Resized(width, height);
        runtime.Step();
        EXPECT_NEAR(canvas->Rectangle()->Width(), expectedSize.x, 0.001f) << width;
        EXPECT_NEAR(canvas->Rectangle()->Height(), expectedSize.y, 0.001f) << width;
        EXPECT_EQ(canvas->ScreenToCanvas({width / 2, height / 2}), Vector2(0, 0));
    }
}

TEST_F(TouchTest, EventsOfAFingerComeInOrder) {
    Node("background", nullptr, {2160, 1080});
    auto node = Node("a", nullptr, {200, 200});
    node->Add<EventRecorder>();
    Tap({0, 0});
    EXPECT_EQ(EventRecorder::events, "a:enter a:down a:up a:click a:exit ");

    EventRecorder::events.clear();
    SendTouch(TouchPhase::Began, {0, 0});
    SendTouch(TouchPhase::Moved, {29, 0});
    EXPECT_EQ(EventRecorder::events, "a:enter a:down ");
    SendTouch(TouchPhase::Moved, {30, 0});
    SendTouch(TouchPhase::Ended, {30, 0});
    EXPECT_EQ(EventRecorder::events, "a:enter a:down a:begin a:drag a:up a:click a:end a:exit ");

    // Released elsewhere: no click.
    EventRecorder::events.clear();
    SendTouch(TouchPhase::Began, {0, 0});
    SendTouch(TouchPhase::Ended, {500, 0});
    EXPECT_EQ(EventRecorder::events, "a:enter a:down a:exit a:begin a:drag a:up a:end ");
}

TEST_F(TouchTest, TheTopmostGraphicTakesTheTouch) {
    auto lowerNode = Node("below", nullptr, {400, 400});
    lowerNode->Add<EventRecorder>();
    auto cover = Node("veil", nullptr, {2160, 1080});
    auto graphic = cover->Get<Graphic>();
    graphic->color.a = 0;
    Tap({0, 0});
    EXPECT_EQ(EventRecorder::events, ""); // transparent graphics catch touches, too

    graphic->catchesTouches = false;
    Tap({0, 0});
    EXPECT_NE(EventRecorder::events, "");

    EventRecorder::events.clear();
    graphic->catchesTouches = true;
    auto group = cover->Add<CanvasGroup>();
    group->blocksTouches = false;
    Tap({0, 0});
    EXPECT_NE(EventRecorder::events, "");

    // Touches pass through the hole, but not beside it.
    EventRecorder::events.clear();
    group->blocksTouches = true;
    cover->Add<Hole>();
    Tap({60, 0});
    EXPECT_EQ(EventRecorder::events, "");
    Tap({0, 0});
    EXPECT_NE(EventRecorder::events, "");
}

TEST_F(TouchTest, MasksLimitTouchesBelowThem) {
    auto outer = Node("outer", nullptr, {100, 100});
    outer->Get<Graphic>()->catchesTouches = false;
    outer->Add<RectMask>();
    auto inner = Node("inner", outer, {600, 600});
    inner->Add<EventRecorder>();
    Tap({80, 0});
    EXPECT_EQ(EventRecorder::events, "");
    Tap({40, 0});
    EXPECT_NE(EventRecorder::events, "");
}

TEST_F(TouchTest, ScrollingOverAButtonGivesNoClick) {
    auto list = Node("list", nullptr, {400, 400});
    auto area = list->Add<ScrollArea>();
    auto content = Node("content", list, {400, 1000});
    area->content = content->Get<RectTransform>();
    auto button = Node("button", content, {400, 400})->Add<Button>();
    std::string buttonEvents;
    button->onPress.Add([&] { buttonEvents += "press "; });
    button->onRelease.Add([&] { buttonEvents += "release "; });
    button->onClick.Add([&] { buttonEvents += "click "; });

    runtime.Step();
    float oldPosition = area->content->AnchoredPosition().y;
    SendTouch(TouchPhase::Began, {0, 0});
    SendTouch(TouchPhase::Moved, {0, 40});
    EXPECT_EQ(buttonEvents, "press release ");
    SendTouch(TouchPhase::Moved, {0, 60});
    SendTouch(TouchPhase::Ended, {0, 60});
    EXPECT_EQ(buttonEvents, "press release ");
    EXPECT_GE(area->content->AnchoredPosition().y, oldPosition + 20);

    buttonEvents.clear();
    area->Stop();
    EventSystem::Current().dragThreshold = 1; // as in a hunt
    SendTouch(TouchPhase::Began, {0, 0});
    SendTouch(TouchPhase::Moved, {3, 4}); // less than `kClickTolerance`
    SendTouch(TouchPhase::Ended, {1, 2});
    EXPECT_EQ(buttonEvents, "press release click ");

    buttonEvents.clear();
    area->SetVelocity({0, 900});
    Tap({0, 0});
    EXPECT_EQ(buttonEvents, ""); // the tap only stopped the list
    EXPECT_EQ(area->Velocity(), Vector2(0));
    Tap({0, 0});
    EXPECT_EQ(buttonEvents, "press release click ");
}

TEST_F(TouchTest, FurtherFingersCountOnlyWithMultiTouch) {
    Node("a", nullptr, {100, 100}, {-200, 0})->Add<EventRecorder>();
    Node("b", nullptr, {100, 100}, {200, 0})->Add<EventRecorder>();
    Input::SetMultiTouch(false);
    SendTouch(TouchPhase::Began, {-200, 0}, 1);
    SendTouch(TouchPhase::Began, {200, 0}, 2);
    SendTouch(TouchPhase::Ended, {200, 0}, 2);
    EXPECT_EQ(EventRecorder::events, "a:enter a:down ");
    SendTouch(TouchPhase::Ended, {-200, 0}, 1);
    Input::SetMultiTouch(true);
    EventRecorder::events.clear();
    SendTouch(TouchPhase::Began, {-200, 0}, 1);
    SendTouch(TouchPhase::Began, {200, 0}, 2);
    EXPECT_EQ(EventRecorder::events, "a:enter a:down b:enter b:down ");
}

TEST_F(TouchTest, AFingerIsLostWithTheWindow) {
    auto button = Node("button", nullptr, {100, 100})->Add<Button>();
    std::string buttonEvents;
    button->onCancel.Add([&] { buttonEvents += "cancel "; });
    button->onClick.Add([&] { buttonEvents += "click "; });
    SendTouch(TouchPhase::Began, {0, 0});
    Input::Touch(0, TouchPhase::Ended, {0, 0}); // some devices report the release first
    Input::CancelFingers();
    runtime.Step();
    SendTouch(TouchPhase::Began, {0, 0});
    Input::CancelFingers();
    runtime.Step();
    SendTouch(TouchPhase::Ended, {0, 0}); // other devices report the release afterwards
    EXPECT_EQ(buttonEvents, "cancel cancel ");
    Tap({0, 0});
    EXPECT_EQ(buttonEvents, "cancel cancel click ");
}

TEST_F(TouchTest, AGreyButtonDoesNothing) {
    auto button = Node("button", nullptr, {100, 100})->Add<Button>();
    int clickCount = 0;
    button->onClick.Add([&] { ++clickCount; });
    button->interactable = false;
    Tap({0, 0});
    EXPECT_EQ(clickCount, 0);
}

// Once a mouse button is pressed, X sends no more events of fingers.
TEST_F(TouchTest, AFingerWithoutAReleaseDoesNotBlockOthers) {
    int clickCount = 0;
    Node("button", nullptr, {2160, 1080})->Add<Button>()->onClick.Add([&] { ++clickCount; });
    auto sendEvent = [&](SDL_Event event) {
        Input::Handle(event);
        runtime.Step();
    };
    auto sendFinger = [&](uint32_t type, SDL_FingerID id) {
        sendEvent({.tfinger = {.type = type, .fingerId = id, .x = 0.5f, .y = 0.5f}});
    };
    auto sendMouse = [&](uint32_t type) {
        sendEvent({.button = {.type = type, .button = SDL_BUTTON_LEFT, .x = 9, .y = 9}});
    };
    Input::SetMultiTouch(false);
    sendFinger(SDL_FINGERDOWN, 50);
    for (uint32_t type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) sendMouse(type);
    EXPECT_EQ(clickCount, 1);
    for (uint32_t type : {SDL_FINGERDOWN, SDL_FINGERUP}) sendFinger(type, 51);
    EXPECT_EQ(clickCount, 2);
    Input::SetMultiTouch(true);
}

TEST_F(TouchTest, AWindowThatClosesUnderTheFingerLeavesNothingBehind) {
    auto window = Node("window", nullptr, {400, 400});
    auto button = Node("button", window, {100, 100})->Add<Button>();
    int cancelCount = 0, clickCount = 0;
    button->onCancel.Add([&] { ++cancelCount; });
    button->onClick.Add([&] { ++clickCount; });
    button->onPress.Add([&] { Destroy(window); });
    Tap({0, 0});
    EXPECT_EQ(cancelCount, 1);
    EXPECT_EQ(clickCount, 0);
}

TEST_F(TouchTest, ADoubleClickDoesNotPressTheButtonThatItReveals) {
    auto hiddenButton = Node("later", nullptr, {100, 100}), frontButton = Node("now", nullptr, {100, 100});
    std::string clickedNames;
    hiddenButton->Add<Button>()->onClick.Add([&] { clickedNames += "later "; });
    frontButton->Add<Button>()->onClick.Add([&] {
        clickedNames += "now ";
        if (clickedNames == "now now ") Destroy(frontButton);
    });
    for (int click = 0; click < 2; ++click) Tap({0, 0}, click); // first the mouse, then a finger
    runtime.Step(0.3f);                                         // until the next button appears
    Tap({40, -40}, 2); // a double tap rarely hits the same point twice
    EXPECT_EQ(clickedNames, "now now ");
    Tap({0, 0}, 1); // by now the player sees the new button
    EXPECT_EQ(clickedNames, "now now later ");
}

TEST_F(TouchTest, AFingerPressesAgainOnceTheWindowInFrontIsGone) {
    auto area = Node("area", nullptr, {2160, 1080});
    area->Add<EventRecorder>();
    auto button = Node("button", nullptr, {100, 100}, {500, 0})->Add<Button>();
    int clickCount = 0;
    button->onClick.Add([&] { ++clickCount; });
    auto cover = Node("veil", nullptr, {600, 600});
    SendTouch(TouchPhase::Began, {0, 0}, 1);
    SendTouch(TouchPhase::Began, {500, 0}, 2);
    SendTouch(TouchPhase::Moved, {480, 0}, 2);
    cover->SetActive(false);
    EXPECT_EQ(EventRecorder::events, "");
    EventSystem::Current().PressAgain(*area);
    EXPECT_EQ(EventRecorder::events, "area:enter area:down ");
    SendTouch(TouchPhase::Ended, {0, 0}, 1);
    EXPECT_EQ(EventRecorder::events, "area:enter area:down area:up area:click area:exit ");
    SendTouch(TouchPhase::Ended, {500, 0}, 2); // the second finger still holds the button
    EXPECT_EQ(clickCount, 1);
}

} // namespace
