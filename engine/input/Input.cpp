#include "engine/input/Input.h"

#include <algorithm>
#include <cctype>

#include <SDL_events.h>
#include <SDL_rect.h>

#include "engine/frame/Runtime.h"
#include "engine/services/Screen.h"

namespace engine {

namespace {

constexpr int kNone = -1;

struct State {
    std::vector<Finger> fingers;
    std::vector<TouchEvent> touches, nextTouches;
    std::vector<KeyEvent> keys, nextKeys;
    std::vector<WheelEvent> wheel, nextWheel;
    std::function<Vector2(Vector2)> toScreen;
    bool multiTouch = true;
    int only = kNone;                        // without multi-touch: the only finger that isn't ignored
    std::vector<SDL_FingerID> deviceFingers; // a finger's index plus one is its ID in `Finger`
};
State state;

// Makes the input that arrived since the last frame visible to the game.
struct InputFrame {
    explicit InputFrame(Runtime& runtime) {
        runtime.Each(Phase::Input, [] { Take(); });
    }
    ~InputFrame() { Input::Reset(); }

    static void Take() {
        std::erase_if(state.fingers, [](const Finger& finger) { return finger.phase >= TouchPhase::Ended; });
        for (Finger& finger : state.fingers) {
            finger.phase = TouchPhase::Still;
            finger.delta = Vector2(0);
        }
        state.touches.clear();
        for (const TouchEvent& event : std::exchange(state.nextTouches, {})) Follow(event);

        state.keys = std::exchange(state.nextKeys, {});
        state.wheel = std::exchange(state.nextWheel, {});
    }

    static void Follow(const TouchEvent& event) {
        if (!state.multiTouch) {
            if (event.phase == TouchPhase::Began && state.only == kNone) state.only = event.id;
            // Ignores all fingers but `only`. Events for lifted or cancelled fingers still pass, because
            // `SetMultiTouch` sends them to cancel the other fingers.
            if (event.phase >= TouchPhase::Ended) {
                if (event.id == state.only) state.only = kNone;
            } else if (event.id != state.only) {
                return;
            }
        }
        auto known = std::ranges::find_if(state.fingers, [&](const Finger& finger) {
            return finger.id == event.id && finger.phase < TouchPhase::Ended;
        });
        if (event.phase == TouchPhase::Began) {
            if (known != state.fingers.end()) return;
            state.fingers.push_back({event.id, event.phase, event.position});
        } else {
            if (known == state.fingers.end()) return;
            known->delta += event.position - known->position;
            known->position = event.position;
            // A new finger stays `Began` for the whole frame even if it has moved, unless it was lifted.
            if (known->phase != TouchPhase::Began || event.phase >= TouchPhase::Ended)
                known->phase = event.phase;
        }
        state.touches.push_back(event);
    }
};

void Join() {
    if (Runtime::Exists()) Runtime::Current().Part<InputFrame>();
}

Vector2 OnScreen(Vector2 point, PointSpace space) {
    return space == PointSpace::Canvas && state.toScreen ? state.toScreen(point) : point;
}

int FingerOf(SDL_FingerID device, bool lifted) {
    auto& known = state.deviceFingers;
    auto place = std::ranges::find(known, device);
    // Reuses the entry of a lifted finger.
    if (place == known.end()) place = std::ranges::find(known, SDL_FingerID{kNone});
    if (place == known.end()) place = known.insert(place, device);
    *place = lifted ? SDL_FingerID{kNone} : device;
    return static_cast<int>(place - known.begin()) + 1;
}

// Cancels all fingers on the touchscreen. Once a mouse button is pressed, the X server sends no more events
// of these fingers, not even when they are lifted.
void CancelDeviceFingers() {
    for (SDL_FingerID device : std::vector(state.deviceFingers)) {
        if (device == SDL_FingerID{kNone}) continue;
        TouchEvent lost{FingerOf(device, true), TouchPhase::Cancelled, {}};
        for (const Finger& finger : state.fingers)
            if (finger.id == lost.id) lost.position = finger.position;
        state.nextTouches.push_back(lost);
    }
}

std::string KeyName(const SDL_Keysym& key) {
    if (key.sym == SDLK_ESCAPE || key.sym == SDLK_AC_BACK) return "back";
    // With a Greek or Cyrillic layout, shortcuts use the key that has the Latin letter on other keyboards,
    // such as V to paste.
    const bool isForeign = key.sym > 0xFF && !(key.sym & SDLK_SCANCODE_MASK);
    if (isForeign && key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z)
        return {static_cast<char>('a' + key.scancode - SDL_SCANCODE_A)};
    std::string name = SDL_GetKeyName(key.sym);
    for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return name;
}

// Converts a mouse position to screen pixels. SDL gives it in window units, which may be larger.
Vector2 FromWindow(int x, int y, uint32_t windowId) {
    int width = Screen::Width(), height = Screen::Height();
    if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
    Vector2 share{static_cast<float>(x) / static_cast<float>(std::max(width, 1)),
                  1 - static_cast<float>(y) / static_cast<float>(std::max(height, 1))};
    return share * Vector2(Screen::Width(), Screen::Height());
}

bool HasKey(std::string_view name, bool down) {
    return std::ranges::any_of(state.keys, [&](const KeyEvent& key) {
        return key.name == name && key.down == down && !key.repeats;
    });
}

} // namespace

const std::vector<Finger>& Input::Fingers() {
    return state.fingers;
}
bool Input::KeyDown(std::string_view name) {
    return HasKey(name, true);
}
bool Input::KeyUp(std::string_view name) {
    return HasKey(name, false);
}

void Input::SetMultiTouch(bool on) {
    state.multiTouch = on;
    state.only = kNone;
    if (on) return;
    for (const Finger& finger : state.fingers) {
        if (finger.phase >= TouchPhase::Ended) continue;
        if (state.only == kNone)
            state.only = finger.id;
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
        Touch(FingerOf(event.tfinger.fingerId, event.type == SDL_FINGERUP), phase, point, PointSpace::Screen);
        return true;
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.type == SDL_MOUSEBUTTONDOWN) CancelDeviceFingers();
        if (event.button.button == SDL_BUTTON_LEFT)
            Touch(kMouse, event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::Began : TouchPhase::Ended,
                  FromWindow(event.button.x, event.button.y, event.button.windowID), PointSpace::Screen);
        return true;
    case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK)
            Touch(kMouse, TouchPhase::Moved,
                  FromWindow(event.motion.x, event.motion.y, event.motion.windowID), PointSpace::Screen);
        return true;
    case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        Wheel({event.wheel.preciseX, event.wheel.preciseY}, FromWindow(x, y, event.wheel.windowID),
              PointSpace::Screen);
        return true;
    }
    case SDL_KEYDOWN:
    case SDL_KEYUP: {
        uint16_t held = event.key.keysym.mod;
        Key(KeyName(event.key.keysym), event.type == SDL_KEYDOWN, held & (KMOD_CTRL | KMOD_GUI),
            held & KMOD_SHIFT);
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
    Join();
    state.nextTouches.push_back({id, phase, OnScreen(point, space)});
}

void Input::CancelFingers() {
    std::vector<TouchEvent> lost;
    for (const Finger& finger : state.fingers)
        lost.push_back({finger.id, TouchPhase::Cancelled, finger.position});
    for (TouchEvent& event : state.nextTouches) {
        if (event.phase == TouchPhase::Ended) event.phase = TouchPhase::Cancelled;
        lost.push_back({event.id, TouchPhase::Cancelled, event.position});
    }
    state.nextTouches.insert(state.nextTouches.end(), lost.begin(), lost.end());
}

void Input::Wheel(Vector2 notches, Vector2 point, PointSpace space) {
    Join();
    state.nextWheel.push_back({notches, OnScreen(point, space)});
}

void Input::Key(std::string_view name, bool down, bool control, bool shift) {
    Join();
    state.nextKeys.push_back({std::string(name), down, control, shift});
}

void Input::Press(std::string_view key, bool control, bool shift) {
    Key(key, true, control, shift);
    Key(key, false, control, shift);
}

void Input::Type(std::string_view text) {
    Join();
    state.nextKeys.push_back({{}, true, false, false, std::string(text)});
}

void Input::SetCaretRect(Rect caret) {
    SDL_Window* window = SDL_GetKeyboardFocus();
    if (!window) return;
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    const Vector2 screen{Screen::Width(), Screen::Height()}, unit = Vector2(width, height) / screen;
    const Vector2 corner = Vector2(caret.x, screen.y - caret.Max().y) * unit, size = caret.Size() * unit;
    const SDL_Rect place{static_cast<int>(corner.x), static_cast<int>(corner.y), static_cast<int>(size.x),
                         static_cast<int>(size.y)};
    static SDL_Rect last{};
    if (SDL_RectEquals(&place, &last)) return;
    last = place;
    SDL_SetTextInputRect(&place);
}

void Input::SetCanvas(std::function<Vector2(Vector2)> toScreen) {
    Join();
    state.toScreen = std::move(toScreen);
}

void Input::Reset() {
    auto canvas = std::move(state.toScreen);
    bool multiTouch = state.multiTouch;
    state = {};
    state.toScreen = std::move(canvas);
    state.multiTouch = multiTouch;
}

} // namespace engine
