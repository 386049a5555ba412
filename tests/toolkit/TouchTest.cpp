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
    void Note(const char* what) { events += object->name + ":" + what + " "; }
    void OnPointerEnter(PointerEvent&) override { Note("enter"); }
    void OnPointerExit(PointerEvent&) override { Note("exit"); }
    void OnPointerDown(PointerEvent&) override { Note("down"); }
    void OnPointerUp(PointerEvent&) override { Note("up"); }
    void OnPointerClick(PointerEvent&) override { Note("click"); }
    void OnBeginDrag(PointerEvent&) override { Note("begin"); }
    void OnDrag(PointerEvent&) override { Note("drag"); }
    void OnEndDrag(PointerEvent&) override { Note("end"); }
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
    Ref<SceneObject> Node(const char* name, Ref<SceneObject> parent, Vector2 size, Vector2 at = {0, 0}) {
        auto node = Create(name, parent ? parent : canvas->object);
        auto rect = node->Add<RectTransform>();
        rect->SetSizeDelta(size);
        rect->SetAnchoredPosition(at);
        node->Add<Graphic>();
        return node;
    }
    void Do(TouchPhase phase, Vector2 point, int finger = 0) {
        Input::Touch(finger, phase, point);
        runtime.Step();
    }
    void Tap(Vector2 point, int finger = 0) {
        Do(TouchPhase::Began, point, finger);
        Do(TouchPhase::Ended, point, finger);
    }

    Runtime runtime;
    Ref<Canvas> canvas;
};

TEST_F(TouchTest, TheCanvasFitsTheDesignOnEveryScreen) {
    struct {
        int width, height;
        Vector2 canvas;
    } cases[] = {{2160, 1080, {2160, 1080}},
                 {1920, 1080, {2160, 1215}},
                 {2400, 1080, {2400, 1080}},
                 {1280, 720, {2160, 1215}}};
    for (const auto& [width, height, expected] : cases) {
        Screen::Resized(width, height);
        runtime.Step();
        EXPECT_NEAR(canvas->Rectangle()->Width(), expected.x, 0.001f) << width;
        EXPECT_NEAR(canvas->Rectangle()->Height(), expected.y, 0.001f) << width;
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
    Do(TouchPhase::Began, {0, 0});
    Do(TouchPhase::Moved, {29, 0});
    EXPECT_EQ(EventRecorder::events, "a:enter a:down ");
    Do(TouchPhase::Moved, {30, 0});
    Do(TouchPhase::Ended, {30, 0});
    EXPECT_EQ(EventRecorder::events, "a:enter a:down a:begin a:drag a:up a:click a:end a:exit ");

    // Released elsewhere: no click.
    EventRecorder::events.clear();
    Do(TouchPhase::Began, {0, 0});
    Do(TouchPhase::Ended, {500, 0});
    EXPECT_EQ(EventRecorder::events, "a:enter a:down a:exit a:begin a:drag a:up a:end ");
}

TEST_F(TouchTest, TheTopmostGraphicTakesTheTouch) {
    auto below = Node("below", nullptr, {400, 400});
    below->Add<EventRecorder>();
    auto veil = Node("veil", nullptr, {2160, 1080});
    auto graphic = veil->Get<Graphic>();
    graphic->color.a = 0;
    Tap({0, 0});
    EXPECT_EQ(EventRecorder::events, ""); // transparent graphics catch touches, too

    graphic->catchesTouches = false;
    Tap({0, 0});
    EXPECT_NE(EventRecorder::events, "");

    EventRecorder::events.clear();
    graphic->catchesTouches = true;
    auto group = veil->Add<CanvasGroup>();
    group->blocksTouches = false;
    Tap({0, 0});
    EXPECT_NE(EventRecorder::events, "");

    // Touches pass through the hole, but not beside it.
    EventRecorder::events.clear();
    group->blocksTouches = true;
    veil->Add<Hole>();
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
    std::string heard;
    button->onPress.Add([&] { heard += "press "; });
    button->onRelease.Add([&] { heard += "release "; });
    button->onClick.Add([&] { heard += "click "; });

    runtime.Step();
    float before = area->content->AnchoredPosition().y;
    Do(TouchPhase::Began, {0, 0});
    Do(TouchPhase::Moved, {0, 40});
    EXPECT_EQ(heard, "press release ");
    Do(TouchPhase::Moved, {0, 60});
    Do(TouchPhase::Ended, {0, 60});
    EXPECT_EQ(heard, "press release ");
    EXPECT_GE(area->content->AnchoredPosition().y, before + 20);

    heard.clear();
    area->Stop();
    EventSystem::Current().dragThreshold = 1; // as in a hunt
    Do(TouchPhase::Began, {0, 0});
    Do(TouchPhase::Moved, {3, 4}); // less than `kClickTolerance`
    Do(TouchPhase::Ended, {1, 2});
    EXPECT_EQ(heard, "press release click ");

    heard.clear();
    area->SetVelocity({0, 900});
    Tap({0, 0});
    EXPECT_EQ(heard, ""); // the tap only stopped the list
    EXPECT_EQ(area->Velocity(), Vector2(0));
    Tap({0, 0});
    EXPECT_EQ(heard, "press release click ");
}

TEST_F(TouchTest, FurtherFingersCountOnlyWithMultiTouch) {
    Node("a", nullptr, {100, 100}, {-200, 0})->Add<EventRecorder>();
    Node("b", nullptr, {100, 100}, {200, 0})->Add<EventRecorder>();
    Input::SetMultiTouch(false);
    Do(TouchPhase::Began, {-200, 0}, 1);
    Do(TouchPhase::Began, {200, 0}, 2);
    Do(TouchPhase::Ended, {200, 0}, 2);
    EXPECT_EQ(EventRecorder::events, "a:enter a:down ");
    Do(TouchPhase::Ended, {-200, 0}, 1);
    Input::SetMultiTouch(true);
    EventRecorder::events.clear();
    Do(TouchPhase::Began, {-200, 0}, 1);
    Do(TouchPhase::Began, {200, 0}, 2);
    EXPECT_EQ(EventRecorder::events, "a:enter a:down b:enter b:down ");
}

TEST_F(TouchTest, AFingerIsLostWithTheWindow) {
    auto button = Node("button", nullptr, {100, 100})->Add<Button>();
    std::string heard;
    button->onCancel.Add([&] { heard += "cancel "; });
    button->onClick.Add([&] { heard += "click "; });
    Do(TouchPhase::Began, {0, 0});
    Input::Touch(0, TouchPhase::Ended, {0, 0}); // some devices report the release first
    Input::CancelFingers();
    runtime.Step();
    Do(TouchPhase::Began, {0, 0});
    Input::CancelFingers();
    runtime.Step();
    Do(TouchPhase::Ended, {0, 0}); // other devices report the release afterwards
    EXPECT_EQ(heard, "cancel cancel ");
    Tap({0, 0});
    EXPECT_EQ(heard, "cancel cancel click ");
}

TEST_F(TouchTest, AGreyButtonDoesNothing) {
    auto button = Node("button", nullptr, {100, 100})->Add<Button>();
    int clicks = 0;
    button->onClick.Add([&] { ++clicks; });
    button->interactable = false;
    Tap({0, 0});
    EXPECT_EQ(clicks, 0);
}

// Once a mouse button is pressed, X sends no more events of fingers.
TEST_F(TouchTest, AFingerWithoutAReleaseDoesNotBlockOthers) {
    int clicked = 0;
    Node("button", nullptr, {2160, 1080})->Add<Button>()->onClick.Add([&] { ++clicked; });
    auto tell = [&](SDL_Event event) {
        Input::Handle(event);
        runtime.Step();
    };
    auto finger = [&](uint32_t type, SDL_FingerID id) {
        tell({.tfinger = {.type = type, .fingerId = id, .x = 0.5f, .y = 0.5f}});
    };
    auto mouse = [&](uint32_t type) {
        tell({.button = {.type = type, .button = SDL_BUTTON_LEFT, .x = 9, .y = 9}});
    };
    Input::SetMultiTouch(false);
    finger(SDL_FINGERDOWN, 50);
    for (uint32_t type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) mouse(type);
    EXPECT_EQ(clicked, 1);
    for (uint32_t type : {SDL_FINGERDOWN, SDL_FINGERUP}) finger(type, 51);
    EXPECT_EQ(clicked, 2);
    Input::SetMultiTouch(true);
}

TEST_F(TouchTest, AWindowThatClosesUnderTheFingerLeavesNothingBehind) {
    auto window = Node("window", nullptr, {400, 400});
    auto button = Node("button", window, {100, 100})->Add<Button>();
    int cancelled = 0, clicked = 0;
    button->onCancel.Add([&] { ++cancelled; });
    button->onClick.Add([&] { ++clicked; });
    button->onPress.Add([&] { Destroy(window); });
    Tap({0, 0});
    EXPECT_EQ(cancelled, 1);
    EXPECT_EQ(clicked, 0);
}

TEST_F(TouchTest, ADoubleClickDoesNotPressTheButtonThatItReveals) {
    auto later = Node("later", nullptr, {100, 100}), now = Node("now", nullptr, {100, 100});
    std::string clicked;
    later->Add<Button>()->onClick.Add([&] { clicked += "later "; });
    now->Add<Button>()->onClick.Add([&] {
        clicked += "now ";
        if (clicked == "now now ") Destroy(now);
    });
    for (int click = 0; click < 2; ++click) Tap({0, 0}, click); // first the mouse, then a finger
    runtime.Step(0.3f);                                         // until the next button appears
    Tap({40, -40}, 2); // a double tap rarely hits the same point twice
    EXPECT_EQ(clicked, "now now ");
    Tap({0, 0}, 1); // by now the player sees the new button
    EXPECT_EQ(clicked, "now now later ");
}

TEST_F(TouchTest, AFingerPressesAgainOnceTheWindowInFrontIsGone) {
    auto area = Node("area", nullptr, {2160, 1080});
    area->Add<EventRecorder>();
    auto button = Node("button", nullptr, {100, 100}, {500, 0})->Add<Button>();
    int clicks = 0;
    button->onClick.Add([&] { ++clicks; });
    auto veil = Node("veil", nullptr, {600, 600});
    Do(TouchPhase::Began, {0, 0}, 1);
    Do(TouchPhase::Began, {500, 0}, 2);
    Do(TouchPhase::Moved, {480, 0}, 2);
    veil->SetActive(false);
    EXPECT_EQ(EventRecorder::events, "");
    EventSystem::Current().PressAgain(*area);
    EXPECT_EQ(EventRecorder::events, "area:enter area:down ");
    Do(TouchPhase::Ended, {0, 0}, 1);
    EXPECT_EQ(EventRecorder::events, "area:enter area:down area:up area:click area:exit ");
    Do(TouchPhase::Ended, {500, 0}, 2); // the second finger still holds the button
    EXPECT_EQ(clicks, 1);
}

} // namespace
