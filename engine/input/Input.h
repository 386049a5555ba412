// Fingers and keys of this frame. On a desktop the left mouse button is a finger and Escape the back key.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

union SDL_Event;

namespace engine {

enum class TouchPhase { Began, Moved, Still, Ended, Cancelled };
// Pixels from the lower left corner, or units from the canvas' centre.
enum class PointSpace { Screen, Canvas };

struct Finger {
    int id = 0;
    TouchPhase phase = TouchPhase::Began;
    Vector2 position{0}; // pixels from the lower left corner
    Vector2 delta{0};    // since the last frame
};

// One thing that happened to a finger, in order of arrival: a quick tap may begin and end within a frame.
struct TouchEvent {
    int id;
    TouchPhase phase;
    Vector2 position;
};

struct WheelEvent {
    Vector2 notches, position;
};

// A key, or text that was typed.
struct KeyEvent {
    std::string name; // "back", "return", "left", "a" …
    bool down = true;
    bool control = false, shift = false;
    std::string text = {};
    bool repeats = false; // it has been down since an earlier event
};

class Input {
  public:
    static constexpr int kMouse = 0;    // the finger that the mouse stands in for
    static constexpr int kMadeUp = 100; // from here on: those of scripts, beside a player who looks on

    // ---- Read by the game ----
    static const std::vector<Finger>& Fingers(); // on the screen, and those that left it in this frame
    static bool KeyDown(std::string_view name);  // went down in this frame, and wasn't held until then
    static bool KeyUp(std::string_view name);
    static void SetMultiTouch(bool on); // off: other fingers count for nothing while one is down
    // The mouse's arrow, in the next frame: whoever wants it gone says so in each.
    static inline bool hidesArrow = false;

    // What happened in this frame, in order.
    static const std::vector<TouchEvent>& TouchEvents();
    static const std::vector<KeyEvent>& KeyEvents();
    static const std::vector<WheelEvent>& WheelEvents();

    // ---- Fed from outside; all of it arrives with the next frame ----
    // Whether the event was one of fingers, mouse or keys.
    static bool Handle(const SDL_Event& event);
    // Made-up ones, for scripts and tests.
    static void Touch(int id, TouchPhase phase, Vector2 point, PointSpace space = PointSpace::Canvas);
    static void Wheel(Vector2 notches, Vector2 point, PointSpace space = PointSpace::Canvas);
    static void Key(std::string_view name, bool down, bool control = false, bool shift = false);
    static void Press(std::string_view key, bool control = false, bool shift = false); // down and up
    static void Type(std::string_view text);

    // Where somebody writes, in pixels: input methods show beside it what they offer.
    static void TellCaret(Rect caret);

    // The window is no longer in front, or has another shape: all fingers are cancelled, also one whose
    // release came with it.
    static void LoseFingers();

    // From canvas to screen points: set by the UI.
    static void SetCanvas(std::function<Vector2(Vector2)> toScreen);

    static void Reset(); // forgets all fingers and keys
};

} // namespace engine
