// Finds what each finger touches and tells the handlers of PointerEvent.h about it.
#pragma once

#include <functional>
#include <vector>

#include "engine/ui/PointerEvent.h"

namespace engine {

class Graphic;
class InputField;
struct FingerState;

class EventSystem {
  public:
    EventSystem();
    ~EventSystem();
    static EventSystem& Current();

    float dragThreshold = 30; // pixels from the press to where a drag begins
    bool enabled = true;      // off: fingers reach nothing

    // The topmost graphic that catches a touch there (pixels from the lower left); none when nothing does.
    Ref<Graphic> Hit(Vector2 screen) const;

    // Ends all presses without a click, as when a window takes over.
    void CancelAll();

    // Who gets the typed text.
    Ref<InputField> Focus() const;
    void SetFocus(Ref<InputField> field);

    void Run(); // once a frame, with the touches that Input has gathered

  private:
    std::vector<FingerState> fingers_;
    Ref<InputField> focus_;
};

} // namespace engine
