// Touches, keys and mouse wheel in the current frame. On a desktop, the left mouse button acts as a finger
// and Escape as the back key.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

union SDL_Event;

namespace engine {

enum class TouchPhase { Began, Moved, Still, Ended, Cancelled };
// `Screen`: pixels from the lower left corner. `Canvas`: canvas units from the centre.
enum class PointSpace { Screen, Canvas };

struct Finger {
    int id = 0;
    TouchPhase phase = TouchPhase::Began;
    Vector2 position{0}; // pixels from the lower left corner
    Vector2 delta{0};    // since the last frame
};

// A single event of a finger. A frame can have several: a quick tap may begin and end within one frame.
struct TouchEvent {
    int id;
    TouchPhase phase;
    Vector2 position;
};

struct WheelEvent {
    Vector2 notches, position;
};

// A key that was pressed or released, or text that was typed.
struct KeyEvent {
    std::string name; // "back", "return", "left", "a" …
    bool down = true;
    bool control = false, shift = false;
    std::string text = {};
    bool repeats = false; // sent again because the key is held down
};

class Input {
  public:
    static constexpr int kMouse = 0; // the finger ID of the mouse
    // Scripts use finger IDs from this one on. The player's fingers have lower ones.
    static constexpr int kFirstScriptFinger = 100;

    // ---- Read by the game ----
    static const std::vector<Finger>& Fingers(); // on the screen, or lifted in this frame
    static bool KeyDown(std::string_view name);  // pressed in this frame; ignores repeats
    static bool KeyUp(std::string_view name);
    static void SetMultiTouch(bool isEnabled); // if off, only one finger at a time counts
    // Hides the mouse pointer for one frame. Set it in every frame in which the pointer should be hidden.
    static inline bool hidesPointer = false;

    // The events of this frame, in order of arrival.
    static const std::vector<TouchEvent>& TouchEvents();
    static const std::vector<KeyEvent>& KeyEvents();
    static const std::vector<WheelEvent>& WheelEvents();

    // ---- Input from outside; takes effect in the next frame ----
    // Takes an SDL event. Returns false if it isn't an event of a finger, the mouse or the keyboard.
    static bool Handle(const SDL_Event& event);
    // Simulated input, for scripts and tests.
    static void Touch(int id, TouchPhase phase, Vector2 point, PointSpace space = PointSpace::Canvas);
    static void Wheel(Vector2 notches, Vector2 point, PointSpace space = PointSpace::Canvas);
    static void Key(std::string_view name, bool isDown, bool control = false, bool shift = false);
    static void Press(std::string_view key, bool control = false, bool shift = false); // down and up
    static void Type(std::string_view text);

    // Tells input methods where the text cursor is, in pixels. They show their suggestions beside it.
    static void SetCaretRect(Rect caret);

    // Cancels all fingers, including those released since the last frame. Call it when the window loses the
    // focus or changes its size.
    static void CancelFingers();

    // Sets the conversion from canvas to screen points. Called by the UI.
    static void SetCanvas(std::function<Vector2(Vector2)> toScreen);

    static void Reset(); // forgets all fingers and keys
};

} // namespace engine
