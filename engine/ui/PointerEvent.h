// What a finger did, and who can hear of it. Each kind of event goes to the nearest node from the touched graphic
// upwards that handles it. For a tap the order is enter, down, up, click, exit; a drag ends between click and exit.
#pragma once

#include "engine/scene/Ref.h"
#include "engine/base/Math.h"

namespace engine {

class Canvas;
class RectTransform;
class SceneObject;

struct PointerEvent {
    int finger = 0;
    Vector2 position{0};      // pixels from the screen's lower left corner
    Vector2 pressPosition{0};
    Vector2 delta{0};         // since the last event
    Vector2 scroll{0};        // notches of the mouse wheel
    bool dragging = false;
    double pressTime = 0;     // real time of the press
    Ref<SceneObject> target;  // the topmost graphic's node under the finger now
    Ref<SceneObject> pressed; // who took the press
    Ref<SceneObject> dragged; // who took the drag

    // The same point on the canvas (units from its centre), in a node's own coordinates and in the world.
    Vector2 OnCanvas() const;
    Vector2 In(const RectTransform& node) const;
    Vector2 CanvasDelta() const;

    const Canvas* canvas = nullptr;
};

#define ENGINE_POINTER_HANDLER(KIND)                                                                                  \
    class KIND##Handler {                                                                                             \
      public:                                                                                                         \
        virtual ~KIND##Handler() = default;                                                                           \
        virtual void On##KIND(PointerEvent& event) = 0;                                                               \
    };
ENGINE_POINTER_HANDLER(PointerEnter)
ENGINE_POINTER_HANDLER(PointerExit)
ENGINE_POINTER_HANDLER(PointerDown)
ENGINE_POINTER_HANDLER(PointerUp)
ENGINE_POINTER_HANDLER(PointerClick)
ENGINE_POINTER_HANDLER(BeginDrag)
ENGINE_POINTER_HANDLER(Drag)
ENGINE_POINTER_HANDLER(EndDrag)
ENGINE_POINTER_HANDLER(Scroll)
#undef ENGINE_POINTER_HANDLER

// The system took the finger away (a call came in): the press is off, without a click.
class CancelHandler {
  public:
    virtual ~CancelHandler() = default;
    virtual void OnCancel() = 0;
};

} // namespace engine
