// Finds what each finger touches and tells the handlers of PointerEvent.h about it.
#pragma once

#include <vector>

#include "engine/ui/PointerEvent.h"

namespace engine {

class Canvas;
class Graphic;
class InputField;
class Runtime;
struct KeyEvent;
struct TouchEvent;
struct WheelEvent;

class EventSystem {
  public:
    explicit EventSystem(Runtime& runtime);
    static EventSystem& Current();

    // Pixels from the press to where a drag begins. Thumbs tremble: what can be clicked gets at least these.
    static constexpr float kTrembling = 30;
    float dragThreshold = kTrembling;
    bool enabled = true; // off: new touches reach nothing

    // The topmost graphic that catches a touch there (pixels from the lower left); none when nothing does.
    static Ref<Graphic> Hit(Vector2 screen);

    // Fingers that rest on that node, and hold nothing else that can still be seen, press it anew: whatever
    // lay before it has gone. Only those that came down after `since`, in real time.
    void PressAgain(const SceneObject& node, double since = -1);

    // Who gets the typed text.
    Ref<InputField> Focus() const { return focus_; }
    void SetFocus(Ref<InputField> field) { focus_ = field; }

  private:
    struct Finger {
        PointerEvent event;
        // Who heard of its coming, would be clicked, could be dragged.
        Ref<SceneObject> entered, clicks, drags;
    };
    void Run();
    void Follow(const TouchEvent& touch);
    void Press(Finger& finger);
    void SkipSecondClick(Finger& finger);
    void NoteClick(const Finger& finger);
    void Move(Finger& finger);
    void Release(Finger& finger);
    void Cancel(Finger& finger);
    void Enter(Finger& finger, Ref<SceneObject> target);
    void Turn(const WheelEvent& wheel);
    void Type(const KeyEvent& key);

    std::vector<Finger> fingers_;
    struct Click {
        Ref<SceneObject> node; // which it may have closed
        Rect place{};          // on the canvas, where a second one would go
        double time = -1;
    };
    Click lastClick_; // of a hand, not of a script
    Ref<InputField> focus_;
};

} // namespace engine
