// Fingers and keys of this frame. On a desktop the left mouse button is a finger and Escape the back key.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

union SDL_Event;

namespace engine {

enum class TouchPhase { Began, Moved, Still, Ended, Cancelled };
enum class PointSpace { Screen, Canvas }; // pixels from the lower left corner, or units from the canvas' centre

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

struct KeyEvent {
    std::string name; // "back", "return", "a", "left" …; empty for typed text
    std::string text;
    bool down = true, repeated = false, control = false, shift = false;
};

class Input {
  public:
    // ---- Read by the game ----
    static const std::vector<Finger>& Fingers(); // fingers on the screen, and those that left it in this frame
    static bool KeyDown(std::string_view name); // went down in this frame
    static bool KeyUp(std::string_view name);
    static bool KeyHeld(std::string_view name);
    static bool MultiTouch();
    static void SetMultiTouch(bool on); // off: further fingers count for nothing while one is down

    // ---- Fed from outside ----
    // Whether the event was one of fingers, mouse or keys.
    static bool Handle(const SDL_Event& event);
    // A made-up finger, for scripts and tests. It arrives with the next frame.
    static void Touch(int id, TouchPhase phase, Vector2 point, PointSpace space = PointSpace::Canvas);
    static void Key(std::string_view name, bool down);
    static void Tap(std::string_view key); // down now, up in the frame after
    static void Type(std::string_view text);
    static void Wheel(Vector2 notches, Vector2 screenPoint);

    // ---- The frame's ----
    static void BeginFrame();
    static const std::vector<TouchEvent>& Events();
    static const std::vector<KeyEvent>& Keys();
    static Vector2 WheelNotches(Vector2& screenPoint);
    static void Reset(); // forgets all fingers and keys
};

} // namespace engine
