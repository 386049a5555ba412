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
    std::vector<TouchEvent> touchEvents, nextTouchEvents;
    std::vector<KeyEvent> keyEvents, nextKeyEvents;
    std::vector<WheelEvent> wheelEvents, nextWheelEvents;
    std::function<Vector2(Vector2)> canvasToScreen;
    bool isMultiTouchEnabled = true;
    int onlyFingerId = kNoFinger;              // without multi-touch, all others are ignored
    std::vector<SDL_FingerID> deviceFingerIds; // a finger's index plus one is its ID in `Finger`
};
State inputState;

// Makes the input that arrived since the last frame visible to the game.
struct InputFrame {
    explicit InputFrame(Runtime& runtime) {
        runtime.Each(Phase::Input, [] { TakeNewInput(); });
    }
    ~InputFrame() { Input::Reset(); }

    static void TakeNewInput() {
        std::erase_if(inputState.fingers,
                      [](const Finger& finger) { return finger.phase >= TouchPhase::Ended; });
        for (Finger& finger : inputState.fingers) {
            finger.phase = TouchPhase::Still;
            finger.delta = Vector2(0);
        }
        inputState.touchEvents.clear();
        for (const TouchEvent& event : std::exchange(inputState.nextTouchEvents, {})) ApplyTouch(event);

        inputState.keyEvents = std::exchange(inputState.nextKeyEvents, {});
        inputState.wheelEvents = std::exchange(inputState.nextWheelEvents, {});
    }

    static void ApplyTouch(const TouchEvent& event) {
        if (!inputState.isMultiTouchEnabled) {
            if (event.phase == TouchPhase::Began && inputState.onlyFingerId == kNoFinger)
                inputState.onlyFingerId = event.id;
            // Ignores all fingers but `onlyFingerId`. Events for lifted or cancelled fingers still pass,
            // because `SetMultiTouch` sends them to cancel the other fingers.
            if (event.phase >= TouchPhase::Ended) {
                if (event.id == inputState.onlyFingerId) inputState.onlyFingerId = kNoFinger;
            } else if (event.id != inputState.onlyFingerId) {
                return;
            }
        }
        auto heldFinger = std::ranges::find_if(inputState.fingers, [&](const Finger& finger) {
            return finger.id == event.id && finger.phase < TouchPhase::Ended;
        });
        if (event.phase == TouchPhase::Began) {
            if (heldFinger != inputState.fingers.end()) return;
            inputState.fingers.push_back({event.id, event.phase, event.position});
        } else {
            if (heldFinger == inputState.fingers.end()) return;
            heldFinger->delta += event.position - heldFinger->position;
            heldFinger->position = event.position;
            // A new finger stays `Began` for the whole frame even if it has moved, unless it was lifted.
            if (heldFinger->phase != TouchPhase::Began || event.phase >= TouchPhase::Ended)
                heldFinger->phase = event.phase;
        }
        inputState.touchEvents.push_back(event);
    }
};

void EnsureInputUpdates() {
    if (Runtime::Exists()) Runtime::Current().Part<InputFrame>();
}

Vector2 ToScreenPoint(Vector2 point, PointSpace space) {
    return space == PointSpace::Canvas && inputState.canvasToScreen ? inputState.canvasToScreen(point)
                                                                    : point;
}

int AssignFingerId(SDL_FingerID deviceFingerId, bool isLifted) {
    auto& deviceFingerIds = inputState.deviceFingerIds;
    auto fingerSlot = std::ranges::find(deviceFingerIds, deviceFingerId);
    // Reuses the slot of a lifted finger.
    if (fingerSlot == deviceFingerIds.end())
        fingerSlot = std::ranges::find(deviceFingerIds, SDL_FingerID{kNoFinger});
    if (fingerSlot == deviceFingerIds.end()) fingerSlot = deviceFingerIds.insert(fingerSlot, deviceFingerId);
    *fingerSlot = isLifted ? SDL_FingerID{kNoFinger} : deviceFingerId;
    return static_cast<int>(fingerSlot - deviceFingerIds.begin()) + 1;
}

// Cancels all fingers on the touchscreen. Once a mouse button is pressed, the X server sends no more events
// of these fingers, not even when they are lifted.
void CancelDeviceFingers() {
    for (SDL_FingerID deviceFingerId : std::vector(inputState.deviceFingerIds)) {
        if (deviceFingerId == SDL_FingerID{kNoFinger}) continue;
        TouchEvent cancelEvent{AssignFingerId(deviceFingerId, true), TouchPhase::Cancelled, {}};
        for (const Finger& finger : inputState.fingers)
            if (finger.id == cancelEvent.id) cancelEvent.position = finger.position;
        inputState.nextTouchEvents.push_back(cancelEvent);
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
    int windowWidth = Screen::Width(), windowHeight = Screen::Height();
    if (SDL_Window* window = SDL_GetWindowFromID(windowId))
        SDL_GetWindowSize(window, &windowWidth, &windowHeight);
    Vector2 windowFraction{static_cast<float>(x) / static_cast<float>(std::max(windowWidth, 1)),
                           1 - static_cast<float>(y) / static_cast<float>(std::max(windowHeight, 1))};
    return windowFraction * Vector2(Screen::Width(), Screen::Height());
}

bool HasKeyEvent(std::string_view name, bool isDown) {
    return std::ranges::any_of(inputState.keyEvents, [&](const KeyEvent& key) {
        return key.name == name && key.down == isDown && !key.repeats;
    });
}

} // namespace

const std::vector<Finger>& Input::Fingers() {
    return inputState.fingers;
}
bool Input::KeyDown(std::string_view name) {
    return HasKeyEvent(name, true);
}
bool Input::KeyUp(std::string_view name) {
    return HasKeyEvent(name, false);
}

void Input::SetMultiTouch(bool isEnabled) {
    inputState.isMultiTouchEnabled = isEnabled;
    inputState.onlyFingerId = kNoFinger;
    if (isEnabled) return;
    for (const Finger& finger : inputState.fingers) {
        if (finger.phase >= TouchPhase::Ended) continue;
        if (inputState.onlyFingerId == kNoFinger)
            inputState.onlyFingerId = finger.id;
        else // cancelled, because it will be ignored from now on
            inputState.nextTouchEvents.push_back({finger.id, TouchPhase::Cancelled, finger.position});
    }
}

const std::vector<TouchEvent>& Input::TouchEvents() {
    return inputState.touchEvents;
}
const std::vector<KeyEvent>& Input::KeyEvents() {
    return inputState.keyEvents;
}
const std::vector<WheelEvent>& Input::WheelEvents() {
    return inputState.wheelEvents;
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
        Touch(AssignFingerId(event.tfinger.fingerId, event.type == SDL_FINGERUP), phase, point,
              PointSpace::Screen);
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
        inputState.nextKeyEvents.back().repeats = event.key.repeat;
        return true;
    }
    case SDL_TEXTINPUT: {
        // Ignores the text of a key that was pressed with Ctrl, because that is a shortcut.
        const auto& newKeyEvents = inputState.nextKeyEvents;
        if (newKeyEvents.empty() || !newKeyEvents.back().down || !newKeyEvents.back().control)
            Type(event.text.text);
        return true;
    }
    default: return false;
    }
}

void Input::Touch(int id, TouchPhase phase, Vector2 point, PointSpace space) {
    EnsureInputUpdates();
    inputState.nextTouchEvents.push_back({id, phase, ToScreenPoint(point, space)});
}

void Input::CancelFingers() {
    std::vector<TouchEvent> cancelEvents;
    for (const Finger& finger : inputState.fingers)
        cancelEvents.push_back({finger.id, TouchPhase::Cancelled, finger.position});
    for (TouchEvent& event : inputState.nextTouchEvents) {
        if (event.phase == TouchPhase::Ended) event.phase = TouchPhase::Cancelled;
        cancelEvents.push_back({event.id, TouchPhase::Cancelled, event.position});
    }
    inputState.nextTouchEvents.insert(inputState.nextTouchEvents.end(), cancelEvents.begin(),
                                      cancelEvents.end());
}

void Input::Wheel(Vector2 notches, Vector2 point, PointSpace space) {
    EnsureInputUpdates();
    inputState.nextWheelEvents.push_back({notches, ToScreenPoint(point, space)});
}

void Input::Key(std::string_view name, bool isDown, bool control, bool shift) {
    EnsureInputUpdates();
    inputState.nextKeyEvents.push_back({std::string(name), isDown, control, shift});
}

void Input::Press(std::string_view key, bool control, bool shift) {
    Key(key, true, control, shift);
    Key(key, false, control, shift);
}

void Input::Type(std::string_view text) {
    EnsureInputUpdates();
    inputState.nextKeyEvents.push_back({{}, true, false, false, std::string(text)});
}

void Input::SetCaretRect(Rect caret) {
    SDL_Window* window = SDL_GetKeyboardFocus();
    if (!window) return;
    int windowWidth = 0, windowHeight = 0;
    SDL_GetWindowSize(window, &windowWidth, &windowHeight);
    const Vector2 screenSize{Screen::Width(), Screen::Height()},
        windowUnitsPerPixel = Vector2(windowWidth, windowHeight) / screenSize;
    const Vector2 caretCorner = Vector2(caret.x, screenSize.y - caret.Max().y) * windowUnitsPerPixel,
                  caretSize = caret.Size() * windowUnitsPerPixel;
    const SDL_Rect caretInWindow{static_cast<int>(caretCorner.x), static_cast<int>(caretCorner.y),
                                 static_cast<int>(caretSize.x), static_cast<int>(caretSize.y)};
    static SDL_Rect lastCaretInWindow{};
    if (SDL_RectEquals(&caretInWindow, &lastCaretInWindow)) return;
    lastCaretInWindow = caretInWindow;
    SDL_SetTextInputRect(&caretInWindow);
}

void Input::SetCanvas(std::function<Vector2(Vector2)> toScreen) {
    EnsureInputUpdates();
    inputState.canvasToScreen = std::move(toScreen);
}

void Input::Reset() {
    auto canvasToScreen = std::move(inputState.canvasToScreen);
    bool isMultiTouchEnabled = inputState.isMultiTouchEnabled;
    inputState = {};
    inputState.canvasToScreen = std::move(canvasToScreen);
    inputState.isMultiTouchEnabled = isMultiTouchEnabled;
}

} // namespace engine
