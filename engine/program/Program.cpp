#include "engine/program/Program.h"

#include <algorithm>
#include <chrono>
#include <csignal>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

#include <SDL_events.h>

#include "engine/base/Random.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/render/Display.h"
#include "engine/render/DisplayLoss.h"
#include "engine/services/Application.h"
#include "engine/services/Memory.h"
#include "engine/services/Screen.h"

namespace engine {

namespace {

constexpr double kFrameSeconds = 1.0 / 60; // in simulated time
constexpr int kFirstPictureMegabytes = 96; // allocated by the first drawn frame; see `PrepareMemory`
volatile std::sig_atomic_t hasReceivedSignal = 0;

// Returns the seconds since the machine started. Unlike `std::chrono::steady_clock`, this includes the time
// in which the machine slept.
double SecondsSinceBoot() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

void SleepUntil(double wakeTime) {
    double secondsLeft = wakeTime - SecondsSinceBoot();
    if (secondsLeft > 0) std::this_thread::sleep_for(std::chrono::duration<double>(secondsLeft));
}

} // namespace

Program::Program(const Options& options)
    : options_(options), startTime_(SecondsSinceBoot()), lastFrameTime_(startTime_) {
    if (!options.offscreen) PrepareMemory(kFirstPictureMegabytes);
    Screen::Resized(options.width, options.height);
    Random::Seed(options.seed ? *options.seed : std::random_device{}());
    Time::simulated = options.speed != 1;
    if (options.speed != 1) {
        double unixStartTime = Time::UnixNow();
        Time::SetUnixClock([unixStartTime] { return unixStartTime + Time::realTime; });
    }
    if (!options.offscreen)
        Display::Open({.width = options.width,
                       .height = options.height,
                       .grows = options.grows,
                       .title = options.title,
                       .icon = options.icon});
}

Program::~Program() {
    Display::Close();
    Time::SetUnixClock({});
}

void Program::EndOnSignals() {
    for (int signal : {SIGINT, SIGTERM, SIGHUP}) {
        struct sigaction action{};
        action.sa_handler = [](int) { hasReceivedSignal = 1; };
        // Restores the default, so that a second signal kills a game that hangs.
        action.sa_flags = static_cast<int>(SA_RESETHAND);
        sigaction(signal, &action, nullptr);
    }
}

bool Program::Run() {
    while (!runtime.Quitting() && !hasReceivedSignal && !DisplayIsLost()) Frame();
    World::Current().TellQuit();
    return scriptError_.empty();
}

void Program::Frame() {
    // Waits first, so that input from the meantime counts in this frame.
    const double frameSeconds = WaitForFrame();
    if (Display* display = Display::Current()) {
        display->TakeEvents([this](const SDL_Event& event) { HandleEvent(event); });
        SyncMouseButton();
        SDL_ShowCursor(std::exchange(Input::hidesPointer, false) ? SDL_DISABLE : SDL_ENABLE);
        Screen::Resized(display->Width(), display->Height());
    }
    runtime.Step(frameSeconds);
}

double Program::WaitForFrame() {
    if (Time::simulated) {
        if (options_.speed > 0) SleepUntil(startTime_ + (Time::realTime + kFrameSeconds) / options_.speed);
        return kFrameSeconds;
    }
    // The display sets the frame rate. This only waits if the display doesn't (without vsync), or if fewer
    // frames are wanted than it shows.
    if (int framesPerSecond = Application::FrameRate(); framesPerSecond > 0)
        SleepUntil(lastFrameTime_ + 0.9 / framesPerSecond);
    if (!options_.offscreen && !Display::Draws()) SleepUntil(lastFrameTime_ + 0.1);
    // If the process was suspended or stalled, the game counts one long frame. The rest goes to
    // `Time::missed`.
    constexpr double kMaxFrameSeconds = 1.0 / 3;
    const double now = SecondsSinceBoot(), elapsedSeconds = now - std::exchange(lastFrameTime_, now),
                 frameSeconds = std::min(elapsedSeconds, kMaxFrameSeconds);
    Time::missed += elapsedSeconds - frameSeconds;
    return frameSeconds;
}

void Program::HandleEvent(const SDL_Event& event) {
    if (event.type == SDL_QUIT) return runtime.Quit();
    if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F11) {
        Display& display = *Display::Current();
        return display.SetFullscreen(!display.Fullscreen());
    }
    if (event.type == SDL_WINDOWEVENT) {
        // While the window is invisible, the game runs on with ten frames per second and without drawing.
        const auto eventType = event.window.event;
        if (eventType == SDL_WINDOWEVENT_HIDDEN || eventType == SDL_WINDOWEVENT_MINIMIZED)
            Display::Current()->resting = true;
        if (eventType == SDL_WINDOWEVENT_SHOWN || eventType == SDL_WINDOWEVENT_RESTORED ||
            eventType == SDL_WINDOWEVENT_EXPOSED)
            Display::Current()->resting = false;
        if (eventType == SDL_WINDOWEVENT_SIZE_CHANGED)
            Input::CancelFingers(); // their positions no longer fit
        if (eventType == SDL_WINDOWEVENT_FOCUS_LOST) Input::CancelFingers();
        if (eventType == SDL_WINDOWEVENT_FOCUS_GAINED || eventType == SDL_WINDOWEVENT_FOCUS_LOST) {
            const bool hasFocus = eventType == SDL_WINDOWEVENT_FOCUS_GAINED;
            Screen::TellFocus(hasFocus);
            Application::TellFocus(hasFocus);
        }
        return;
    }
    Input::Handle(event);
}

// Finds presses and releases of the mouse that SDL misses. If the player switches to another window with the
// button held, SDL doesn't notice the release, and then ignores the next press.
void Program::SyncMouseButton() {
    SDL_Event pressEvent{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT}};
    const bool isButtonDownInSdl =
        SDL_GetMouseState(&pressEvent.button.x, &pressEvent.button.y) & SDL_BUTTON_LMASK;
    SDL_Window* focusedWindow = SDL_GetKeyboardFocus();
    if (!isButtonDownInSdl || !focusedWindow) {
        // Forgets the release while the window has no focus. Otherwise, a click that only brings the window
        // to the front would be reported as a press.
        hasMissedRelease_ = false;
    } else if (!(SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK)) {
        // Waits for a second frame, because in the first one the release event may still be on its way.
        for (const Finger& finger : Input::Fingers())
            if (hasMissedRelease_ && finger.id == Input::kMouse)
                Input::Touch(finger.id, TouchPhase::Cancelled, finger.position, PointSpace::Screen);
        hasMissedRelease_ = true;
    } else if (hasMissedRelease_ && focusedWindow == SDL_GetMouseFocus()) {
        pressEvent.button.windowID = SDL_GetWindowID(focusedWindow);
        Input::Handle(pressEvent);
        hasMissedRelease_ = false;
    }
}

// ---- Scripts ----

void Program::Play(Script script) {
    Routines::Current().StartFree(RunScript(std::move(script)));
}

Routine Program::RunScript(Script script) {
    try {
        co_await script.Play(*this);
    } catch (const std::exception& error) {
        scriptError_ = error.what();
        runtime.Quit();
    }
    if (options_.offscreen) runtime.Quit();
}

Routine Program::TakePicture(std::string name) {
    if (!Display::Current()) {
        PrepareMemory(kFirstPictureMegabytes);
        Display::Open({.width = options_.width, .height = options_.height, .offscreen = true});
    }
    Display::Current()->resting = false;
    co_await NextFrame();
    co_await EndOfFrame();
    std::filesystem::path pictureFile = std::filesystem::path(options_.pictures) / (name + ".png");
    std::error_code error;
    std::filesystem::create_directories(pictureFile.parent_path(),
                                        error); // if this fails, so does opening the file
    std::ofstream pictureStream(pictureFile, std::ios::binary);
    if (!(pictureStream << Display::Current()->Read().Png() << std::flush)) {
        if (pictureStream.is_open())
            std::filesystem::remove(pictureFile, error); // deletes an incomplete picture
        throw ScriptError(pictureFile.string() + " can't be written");
    }
    pictureFiles_.push_back(pictureFile.string());
    Display::Current()->resting = options_.offscreen;
}

} // namespace engine
