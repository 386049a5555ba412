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

constexpr double kFrame = 1.0 / 60; // seconds per frame in simulated time
constexpr int kFirstPicture = 96;   // megabytes that the first drawn frame allocates; see `PrepareMemory`
volatile std::sig_atomic_t signalled = 0;

// Returns the seconds since the machine started. Unlike `std::chrono::steady_clock`, this includes the time
// in which the machine slept.
double Now() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

void SleepUntil(double moment) {
    double left = moment - Now();
    if (left > 0) std::this_thread::sleep_for(std::chrono::duration<double>(left));
}

} // namespace

Program::Program(const Options& options) : options_(options), started_(Now()), last_(started_) {
    if (!options.offscreen) PrepareMemory(kFirstPicture);
    Screen::Resized(options.width, options.height);
    Random::Seed(options.seed ? *options.seed : std::random_device{}());
    Time::simulated = options.speed != 1;
    if (options.speed != 1) {
        double start = Time::UnixNow();
        Time::SetUnixClock([start] { return start + Time::realTime; });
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
        action.sa_handler = [](int) { signalled = 1; };
        // Restores the default, so that a second signal kills a game that hangs.
        action.sa_flags = static_cast<int>(SA_RESETHAND);
        sigaction(signal, &action, nullptr);
    }
}

bool Program::Run() {
    while (!runtime.Quitting() && !signalled && !DisplayIsLost()) Frame();
    World::Current().TellQuit();
    return fault_.empty();
}

void Program::Frame() {
    const double passed = WaitForFrame(); // waits first, so that input from the meantime counts in this frame
    if (Display* display = Display::Current()) {
        display->TakeEvents([this](const SDL_Event& event) { Take(event); });
        SyncMouseButton();
        SDL_ShowCursor(std::exchange(Input::hidesPointer, false) ? SDL_DISABLE : SDL_ENABLE);
        Screen::Resized(display->Width(), display->Height());
    }
    runtime.Step(passed);
}

double Program::WaitForFrame() {
    if (Time::simulated) {
        if (options_.speed > 0) SleepUntil(started_ + (Time::realTime + kFrame) / options_.speed);
        return kFrame;
    }
    // The display sets the frame rate. This only waits if the display doesn't (without vsync), or if fewer
    // frames are wanted than it shows.
    if (int rate = Application::FrameRate(); rate > 0) SleepUntil(last_ + 0.9 / rate);
    if (!options_.offscreen && !Display::Draws()) SleepUntil(last_ + 0.1);
    // If the process was suspended or stalled, the game counts one long frame. The rest goes to
    // `Time::missed`.
    constexpr double kLongestFrame = 1.0 / 3;
    const double now = Now(), passed = now - std::exchange(last_, now),
                 counted = std::min(passed, kLongestFrame);
    Time::missed += passed - counted;
    return counted;
}

void Program::Take(const SDL_Event& event) {
    if (event.type == SDL_QUIT) return runtime.Quit();
    if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F11) {
        Display& display = *Display::Current();
        return display.SetFullscreen(!display.Fullscreen());
    }
    if (event.type == SDL_WINDOWEVENT) {
        // While the window is invisible, the game runs on with ten frames per second and without drawing.
        const auto what = event.window.event;
        if (what == SDL_WINDOWEVENT_HIDDEN || what == SDL_WINDOWEVENT_MINIMIZED)
            Display::Current()->resting = true;
        if (what == SDL_WINDOWEVENT_SHOWN || what == SDL_WINDOWEVENT_RESTORED ||
            what == SDL_WINDOWEVENT_EXPOSED)
            Display::Current()->resting = false;
        if (what == SDL_WINDOWEVENT_SIZE_CHANGED) Input::CancelFingers(); // their positions no longer fit
        if (what == SDL_WINDOWEVENT_FOCUS_LOST) Input::CancelFingers();
        if (what == SDL_WINDOWEVENT_FOCUS_GAINED || what == SDL_WINDOWEVENT_FOCUS_LOST) {
            const bool focus = what == SDL_WINDOWEVENT_FOCUS_GAINED;
            Screen::TellFocus(focus);
            Application::TellFocus(focus);
        }
        return;
    }
    Input::Handle(event);
}

// Finds presses and releases of the mouse that SDL misses. If the player switches to another window with the
// button held, SDL doesn't notice the release, and then ignores the next press.
void Program::SyncMouseButton() {
    SDL_Event press{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT}};
    const bool believed = SDL_GetMouseState(&press.button.x, &press.button.y) & SDL_BUTTON_LMASK;
    SDL_Window* window = SDL_GetKeyboardFocus();
    if (!believed || !window) {
        // Forgets the release while the window has no focus. Otherwise, a click that only brings the window
        // to the front would be reported as a press.
        missedRelease_ = false;
    } else if (!(SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK)) {
        // Waits for a second frame, because in the first one the release event may still be on its way.
        for (const Finger& finger : Input::Fingers())
            if (missedRelease_ && finger.id == Input::kMouse)
                Input::Touch(finger.id, TouchPhase::Cancelled, finger.position, PointSpace::Screen);
        missedRelease_ = true;
    } else if (missedRelease_ && window == SDL_GetMouseFocus()) {
        press.button.windowID = SDL_GetWindowID(window);
        Input::Handle(press);
        missedRelease_ = false;
    }
}

// ---- Scripts ----

void Program::Play(Script script) {
    Routines::Current().StartFree(Follow(std::move(script)));
}

Routine Program::Follow(Script script) {
    try {
        co_await script.Play(*this);
    } catch (const std::exception& error) {
        fault_ = error.what();
        runtime.Quit();
    }
    if (options_.offscreen) runtime.Quit();
}

Routine Program::TakePicture(std::string name) {
    if (!Display::Current()) {
        PrepareMemory(kFirstPicture);
        Display::Open({.width = options_.width, .height = options_.height, .offscreen = true});
    }
    Display::Current()->resting = false;
    co_await NextFrame();
    co_await EndOfFrame();
    std::filesystem::path file = std::filesystem::path(options_.pictures) / (name + ".png");
    std::error_code error;
    std::filesystem::create_directories(file.parent_path(), error); // if this fails, so does opening the file
    std::ofstream out(file, std::ios::binary);
    if (!(out << Display::Current()->Read().Png() << std::flush)) {
        if (out.is_open()) std::filesystem::remove(file, error); // deletes an incomplete picture
        throw ScriptError(file.string() + " can't be written");
    }
    written_.push_back(file.string());
    Display::Current()->resting = options_.offscreen;
}

} // namespace engine
