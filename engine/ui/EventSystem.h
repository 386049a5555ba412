// Finds the node under each finger and calls its handlers (PointerEvent.h).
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

    // How far a finger has to move before a drag begins, in pixels. For nodes that can be clicked it is at
    // least `kClickTolerance`, because fingers are never quite still.
    static constexpr float kClickTolerance = 30;
    float dragThreshold = kClickTolerance;
    bool enabled = true; // if false, new touches are ignored

    // Returns the topmost graphic that catches a touch at this point, or null. In pixels from the lower left
    // corner.
    static Ref<Graphic> Hit(Vector2 screenPoint);

    // Presses the node with all fingers that already rest on it, e.g. after a window in front of it has
    // closed. Skips fingers that hold another visible node or touched down earlier than given (in real time).
    void PressAgain(const SceneObject& node, double earliestPressTime = -1);

    // The field that receives typed text, or null.
    Ref<InputField> Focus() const { return focusedField_; }
    void SetFocus(Ref<InputField> field) { focusedField_ = field; }

  private:
    struct Finger {
        PointerEvent event;
        // The nodes that the finger has entered, would click if it were lifted now, and could drag.
        Ref<SceneObject> enteredNode, clickableNode, draggableNode;
    };
    void HandleInput();
    void HandleTouch(const TouchEvent& touch);
    void HandlePress(Finger& finger);
    void SkipSecondClickOnNewNode(Finger& finger);
    void RememberClick(const Finger& finger);
    void HandleMove(Finger& finger);
    void HandleRelease(Finger& finger);
    void HandleCancel(Finger& finger);
    void SetTarget(Finger& finger, Ref<SceneObject> target);
    void HandleWheel(const WheelEvent& wheel);
    void HandleKey(const KeyEvent& key);

    std::vector<Finger> fingers_;
    struct Click {
        Ref<SceneObject> node;  // the clicked node, which may be gone by now
        Rect doubleClickArea{}; // where a second click counts as a double click, on the canvas
        double time = -1;
    };
    Click lastClick_; // the player's; clicks of scripts don't count
    Ref<InputField> focusedField_;
};

} // namespace engine
