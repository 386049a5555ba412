#include "engine/input/Input.h"

#include <algorithm>
#include <cctype>

#include <SDL_events.h>
#include <SDL_rect.h>

#include "engine/frame/Runtime.h"
#include "engine/services/Screen.h"

namespace engine {

namespace {

constexpr int kNoFinger = -1;

struct State {
    std::vector<Finger> fingers;
    std::vector<TouchEvent> touches, nextTouches;
    std::vector<KeyEvent> keys, nextKeys;
    std::vector<WheelEvent> wheel, nextWheel;
    std::function<Vector2(Vector2)> canvasToScreen;
    bool multiTouch = true;
    int onlyFinger = kNoFinger;              // without multi-touch, all others are ignored
    std::vector<SDL_FingerID> deviceFingers; // a finger's index plus one is its ID in `Finger`
};
State state;

// Makes the input that arrived since the last frame visible to the game.
struct InputFrame {
    explicit InputFrame(Runtime& runtime) {
        runtime.Each(Phase::Input, [] { TakeNewInput(); });
    }
    ~InputFrame() { Input::Reset(); }

    static void TakeNewInput() {
        std::erase_if(state.fingers, [](const Finger& finger) { return finger.phase >= TouchPhase::Ended; });
        for (Finger& finger : state.fingers) {
            finger.phase = TouchPhase::Still;
            finger.delta = Vector2(0);
        }
        state.touches.clear();
        for (const TouchEvent& event : std::exchange(state.nextTouches, {})) ApplyTouch(event);

        state.keys = std::exchange(state.nextKeys, {});
        state.wheel = std::exchange(state.nextWheel, {});
    }

    static void ApplyTouch(const TouchEvent& event) {
        if (!state.multiTouch) {
            if (event.phase == TouchPhase::Began && state.onlyFinger == kNoFinger)
                state.onlyFinger = event.id;
            // Ignores all fingers but `onlyFinger`. Events for lifted or cancelled fingers still pass,
            // because `SetMultiTouch` sends them to cancel the other fingers.
            if (event.phase >= TouchPhase::Ended) {
                if (event.id == state.onlyFinger) state.onlyFinger = kNoFinger;
            } else if (event.id != state.onlyFinger) {
                return;
            }
        }
        auto heldFinger = std::ranges::find_if(state.fingers, [&](const Finger& finger) {
            return finger.id == event.id && finger.phase < TouchPhase::Ended;
        });
        if (event.phase == TouchPhase::Began) {
            if (heldFinger != state.fingers.end()) return;
            state.fingers.push_back({event.id, event.phase, event.position});
        } else {
            if (heldFinger == state.fingers.end()) return;
            heldFinger->delta += event.position - heldFinger->position;
            heldFinger->position = event.position;
            // A new finger stays `Began` for the whole frame even if it has moved, unless it was lifted.
            if (heldFinger->phase != TouchPhase::Began || event.phase >= TouchPhase::Ended)
                heldFinger->phase = event.phase;
        }
        state.touches.push_back(event);
    }
};

void EnsureInputFrame() {
    if (Runtime::Exists()) Runtime::Current().Part<InputFrame>();
}

Vector2 ScreenPoint(Vector2 point, PointSpace space) {
    return space == PointSpace::Canvas && state.canvasToScreen ? state.canvasToScreen(point) : point;
}

int FingerId(SDL_FingerID deviceFinger, bool isLifted) {
    auto& deviceFingers = state.deviceFingers;
    auto entry = std::ranges::find(deviceFingers, deviceFinger);
    // Reuses the entry of a lifted finger.
    if (entry == deviceFingers.end()) entry = std::ranges::find(deviceFingers, SDL_FingerID{kNoFinger});
    if (entry == deviceFingers.end()) entry = deviceFingers.insert(entry, deviceFinger);
    *entry = isLifted ? SDL_FingerID{kNoFinger} : deviceFinger;
    return static_cast<int>(entry - deviceFingers.begin()) + 1;
}

// Cancels all fingers on the touchscreen. Once a mouse button is pressed, the X server sends no more events
// of these fingers, not even when they are lifted.
void CancelDeviceFingers() {
    for (SDL_FingerID deviceFinger : std::vector(state.deviceFingers)) {
        if (deviceFinger == SDL_FingerID{kNoFinger}) continue;
        TouchEvent cancelEvent{FingerId(deviceFinger, true), TouchPhase::Cancelled, {}};
        for (const Finger& finger : state.fingers)
            if (finger.id == cancelEvent.id) cancelEvent.position = finger.position;
        state.nextTouches.push_back(cancelEvent);
    }
}

std::string KeyName(const SDL_Keysym& key) {
    if (key.sym == SDLK_ESCAPE || key.sym == SDLK_AC_BACK) return "back";
    // With a Greek or Cyrillic layout, shortcuts use the key that has the Latin letter on other keyboards,
    // such as V to paste.
    const bool isForeignLayout = key.sym > 0xFF && !(key.sym & SDLK_SCANCODE_MASK);
    if (isForeignLayout && key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z)
        return {static_cast<char>('a' + key.scancode - SDL_SCANCODE_A)};
    std::string name = SDL_GetKeyName(key.sym);
    for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return name;
}

// Converts a mouse position to screen pixels. SDL gives it in window units, which may be larger.
Vector2 WindowToScreen(int x, int y, uint32_t windowId) {
    int width = Screen::Width(), height = Screen::Height();
    if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
    Vector2 fraction{static_cast<float>(x) / static_cast<float>(std::max(width, 1)),
                     1 - static_cast<float>(y) / static_cast<float>(std::max(height, 1))};
    return fraction * Vector2(Screen::Width(), Screen::Height());
}

bool HasKeyEvent(std::string_view name, bool down) {
    return std::ranges::any_of(state.keys, [&](const KeyEvent& key) {
        return key.name == name && key.down == down && !key.repeats;
    });
}

} // namespace

const std::vector<Finger>& Input::Fingers() {
    return state.fingers;
}
bool Input::KeyDown(std::string_view name) {
    return HasKeyEvent(name, true);
}
bool Input::KeyUp(std::string_view name) {
    return HasKeyEvent(name, false);
}

void Input::SetMultiTouch(bool isEnabled) {
    state.multiTouch = isEnabled;
    state.onlyFinger = kNoFinger;
    if (isEnabled) return;
    for (const Finger& finger : state.fingers) {
        if (finger.phase >= TouchPhase::Ended) continue;
        if (state.onlyFinger == kNoFinger)
            state.onlyFinger = finger.id;
        else // cancelled, because it will be ignored from now on
            state.nextTouches.push_back({finger.id, TouchPhase::Cancelled, finger.position});
    }
}

const std::vector<TouchEvent>& Input::TouchEvents() {
    return state.touches;
}
const std::vector<KeyEvent>& Input::KeyEvents() {
    return state.keys;
}
const std::vector<WheelEvent>& Input::WheelEvents() {
    return state.wheel;
}

bool Input::Handle(const SDL_Event& event) {
    switch (event.type) {
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
        Vector2 point =
            Vector2(event.tfinger.x, 1 - event.tfinger.y) * Vector2(Screen::Width(), Screen::Height());
        TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                           : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                                        : TouchPhase::Moved;
        Touch(FingerId(event.tfinger.fingerId, event.type == SDL_FINGERUP), phase, point, PointSpace::Screen);
        return true;
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.type == SDL_MOUSEBUTTONDOWN) CancelDeviceFingers();
        if (event.button.button == SDL_BUTTON_LEFT)
            Touch(kMouse, event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::Began : TouchPhase::Ended,
                  WindowToScreen(event.button.x, event.button.y, event.button.windowID), PointSpace::Screen);
        return true;
    case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK)
            Touch(kMouse, TouchPhase::Moved,
                  WindowToScreen(event.motion.x, event.motion.y, event.motion.windowID), PointSpace::Screen);
        return true;
    case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        Wheel({event.wheel.preciseX, event.wheel.preciseY}, WindowToScreen(x, y, event.wheel.windowID),
              PointSpace::Screen);
        return true;
    }
    case SDL_KEYDOWN:
    case SDL_KEYUP: {
        uint16_t modifiers = event.key.keysym.mod;
        Key(KeyName(event.key.keysym), event.type == SDL_KEYDOWN, modifiers & (KMOD_CTRL | KMOD_GUI),
            modifiers & KMOD_SHIFT);
        state.nextKeys.back().repeats = event.key.repeat;
        return true;
    }
    case SDL_TEXTINPUT: {
        // Ignores the text of a key that was pressed with Ctrl, because that is a shortcut.
        const auto& keys = state.nextKeys;
        if (keys.empty() || !keys.back().down || !keys.back().control) Type(event.text.text);
        return true;
    }
    default: return false;
    }
}

void Input::Touch(int id, TouchPhase phase, Vector2 point, PointSpace space) {
    EnsureInputFrame();
    state.nextTouches.push_back({id, phase, ScreenPoint(point, space)});
}

void Input::CancelFingers() {
    std::vector<TouchEvent> cancelEvents;
    for (const Finger& finger : state.fingers)
        cancelEvents.push_back({finger.id, TouchPhase::Cancelled, finger.position});
    for (TouchEvent& event : state.nextTouches) {
        if (event.phase == TouchPhase::Ended) event.phase = TouchPhase::Cancelled;
        cancelEvents.push_back({event.id, TouchPhase::Cancelled, event.position});
    }
    state.nextTouches.insert(state.nextTouches.end(), cancelEvents.begin(), cancelEvents.end());
}

void Input::Wheel(Vector2 notches, Vector2 point, PointSpace space) {
    EnsureInputFrame();
    state.nextWheel.push_back({notches, ScreenPoint(point, space)});
}

void Input::Key(std::string_view name, bool down, bool control, bool shift) {
    EnsureInputFrame();
    state.nextKeys.push_back({std::string(name), down, control, shift});
}

void Input::Press(std::string_view key, bool control, bool shift) {
    Key(key, true, control, shift);
    Key(key, false, control, shift);
}

void Input::Type(std::string_view text) {
    EnsureInputFrame();
    state.nextKeys.push_back({{}, true, false, false, std::string(text)});
}

void Input::SetCaretRect(Rect caret) {
    SDL_Window* window = SDL_GetKeyboardFocus();
    if (!window) return;
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    const Vector2 screenSize{Screen::Width(), Screen::Height()},
        unitsPerPixel = Vector2(width, height) / screenSize;
    const Vector2 corner = Vector2(caret.x, screenSize.y - caret.Max().y) * unitsPerPixel,
                  size = caret.Size() * unitsPerPixel;
    const SDL_Rect windowRect{static_cast<int>(corner.x), static_cast<int>(corner.y),
                              static_cast<int>(size.x), static_cast<int>(size.y)};
    static SDL_Rect lastRect{};
    if (SDL_RectEquals(&windowRect, &lastRect)) return;
    lastRect = windowRect;
    SDL_SetTextInputRect(&windowRect);
}

void Input::SetCanvas(std::function<Vector2(Vector2)> toScreen) {
    EnsureInputFrame();
    state.canvasToScreen = std::move(toScreen);
}

void Input::Reset() {
    auto canvasToScreen = std::move(state.canvasToScreen);
    bool multiTouch = state.multiTouch;
    state = {};
    state.canvasToScreen = std::move(canvasToScreen);
    state.multiTouch = multiTouch;
}

} // namespace engine
