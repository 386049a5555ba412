// Events of a finger on the UI, and their handlers. Each event goes to the nearest node that handles it, from
// the touched graphic upwards. The order for a tap is enter, down, up, click, exit; a drag ends between click
// and exit.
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
    bool stopped = false; // the press stopped a moving list: it does nothing else, unless it becomes a drag
    double pressTime = 0; // real time of the press
    Ref<SceneObject> target;  // node of the topmost graphic under the finger
    Ref<SceneObject> pressed; // node that received the press
    Ref<SceneObject> dragged; // node that receives the drag

    // Returns the position in canvas units from the centre, which is also the position in the world.
    Vector2 OnCanvas() const;
    Vector2 In(const RectTransform& node) const; // the position in the node's coordinates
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
    // Called when a finger touches down where it could begin a drag.
    virtual void OnDragPossible(PointerEvent&) {}
    // Returns whether to take the drag that is about to begin. If not, the next handler above is asked.
    virtual bool WantsDrag(const PointerEvent&) { return true; }
};

// Called when a touch is cancelled, e.g. because the window has lost the focus. The press ends without a
// click.
class CancelHandler {
  public:
    virtual ~CancelHandler() = default;
    virtual void OnCancel() = 0;
};

} // namespace engine
