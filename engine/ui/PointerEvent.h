// What a finger did, and who can hear of it. Each kind of event goes to the nearest node from the touched
// graphic upwards that handles it. For a tap the order is enter, down, up, click, exit; a drag ends between
// click and exit.
#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace engine {

class RectTransform;
class SceneObject;

struct PointerEvent {
    int finger = 0;
    Vector2 position{0}; // pixels from the screen's lower left corner
    Vector2 pressPosition{0};
    Vector2 delta{0};  // since the last event
    Vector2 scroll{0}; // notches of the mouse wheel
    bool dragging = false;
    bool stopped = false;     // a running list: the press does no more, unless it drags
    double pressTime = 0;     // real time of the press
    Ref<SceneObject> target;  // the topmost graphic's node under the finger now
    Ref<SceneObject> pressed; // who took the press
    Ref<SceneObject> dragged; // who took the drag

    // The same point in canvas units from the centre, which is also where it is in the world.
    Vector2 OnCanvas() const;
    Vector2 In(const RectTransform& node) const; // and in a node's own coordinates
};

#define ENGINE_POINTER_HANDLER(KIND)                                                                         \
    class KIND##Handler {                                                                                    \
      public:                                                                                                \
        virtual ~KIND##Handler() = default;                                                                  \
        virtual void On##KIND(PointerEvent& event) = 0;                                                      \
    };
ENGINE_POINTER_HANDLER(PointerEnter)
ENGINE_POINTER_HANDLER(PointerExit)
ENGINE_POINTER_HANDLER(PointerDown)
ENGINE_POINTER_HANDLER(PointerUp)
ENGINE_POINTER_HANDLER(PointerClick)
ENGINE_POINTER_HANDLER(BeginDrag)
ENGINE_POINTER_HANDLER(EndDrag)
ENGINE_POINTER_HANDLER(Scroll)
#undef ENGINE_POINTER_HANDLER

class DragHandler {
  public:
    virtual ~DragHandler() = default;
    virtual void OnDrag(PointerEvent& event) = 0;
    // A finger went down where it could begin a drag.
    virtual void OnDragPossible(PointerEvent&) {}
    // Whether the drag that is about to begin is its own; else it may be one for the next handler above.
    virtual bool WantsDrag(const PointerEvent&) { return true; }
};

// The system took the finger away (a call came in): the press is off, without a click.
class CancelHandler {
  public:
    virtual ~CancelHandler() = default;
    virtual void OnCancel() = 0;
};

} // namespace engine
