// Tests what the display server does to a window: a new size, lost focus, or the end of the session.
#include "engine/program/Program.h"

#include <csignal>
#include <cstring>
#include <filesystem>

#include <SDL_events.h>
#include <SDL_video.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/input/Input.h"
#include "engine/render/Display.h"
#include "engine/services/Application.h"
#include "engine/services/Preferences.h"
#include "engine/services/Screen.h"

using namespace engine;

namespace {

// A virtual X server (Xvfb).
struct FakeDisplay {
    pid_t serverProcess = -1;
    std::string name; // empty if Xvfb is missing

    explicit FakeDisplay(const char* screenMode = "640x480x24") {
        int pipeEnds[2];
        if (pipe(pipeEnds) != 0) return;
        serverProcess = fork();
        if (serverProcess == 0) {
            freopen("/dev/null", "w", stderr);
            execlp("Xvfb", "Xvfb", "-displayfd", std::to_string(pipeEnds[1]).c_str(), "-screen", "0",
                   screenMode, "-nolisten", "tcp", nullptr);
            _exit(1);
        }
        close(pipeEnds[1]);
        char digits[16]{};
        if (read(pipeEnds[0], digits, sizeof digits - 1) > 0) name = ":" + std::to_string(std::atoi(digits));
        close(pipeEnds[0]);
    }
    void End() {
        if (serverProcess <= 0) return;
        kill(serverProcess, SIGKILL);
        waitpid(std::exchange(serverProcess, -1), nullptr, 0);
    }
    ~FakeDisplay() { End(); }

    void Use() const {
        setenv("DISPLAY", name.c_str(), 1);
        unsetenv("WAYLAND_DISPLAY");
    }
};

// Runs `test` with a new window on its own display, and returns its result. Uses a child process, because SDL
// must not have used another display before.
bool WorksInWindow(const char* screenMode, const Program::Options& options, bool (*test)(Program& program)) {
    FakeDisplay display(screenMode);
    if (display.name.empty()) {
        ADD_FAILURE() << "Xvfb is missing: tools/setup installs it";
        return false;
    }
    const pid_t gameProcess = fork();
    if (gameProcess == 0) {
        display.Use();
        Program program(options);
        for (int frame = 0; frame < 5; ++frame) program.Frame(); // until the window is open
        _exit(test(program) ? 0 : 1);
    }
    int status = 0;
    waitpid(gameProcess, &status, 0);
    return WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

// Moves and clicks the mouse through the X server of the display (XTEST), because SDL can't do that.
class Mouse {
  public:
    Mouse() {
        sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
        std::snprintf(address.sun_path, sizeof address.sun_path, "/tmp/.X11-unix/X%s",
                      std::getenv("DISPLAY") + 1);
        serverSocket_ = socket(AF_UNIX, SOCK_STREAM, 0);
        connect(serverSocket_, reinterpret_cast<sockaddr*>(&address), sizeof address);
        SendRequest({'l', 0, 11, 0, 0, 0, 0, 0, 0, 0, 0, 0});
        const std::string header = ReceiveBytes(8);
        ReceiveBytes(4 * (static_cast<uint8_t>(header[6]) + 256 * static_cast<uint8_t>(header[7])));
        SendRequest({98, 0, 4, 0, 5, 0, 0, 0, 'X', 'T', 'E', 'S', 'T', 0, 0, 0});
        testExtension_ = ReceiveBytes(32)[9];
    }
    ~Mouse() { close(serverSocket_); }

    void Hold(bool isPressed) { FakeInput(isPressed ? 4 : 5, 1, 0, 0); }
    void MoveTo(short x, short y) { FakeInput(6, 0, x, y); }
    void TakeFocusAway() { SendRequest({42, 0, 3, 0, 0, 0, 0, 0, 0, 0, 0, 0}); }

  private:
    void FakeInput(char eventType, char button, short x, short y) {
        std::string request(36, 0);
        request[0] = testExtension_, request[1] = 2, request[2] = 9, request[4] = eventType,
        request[5] = button;
        std::memcpy(&request[24], &x, 2), std::memcpy(&request[26], &y, 2);
        SendRequest(request);
    }
    void SendRequest(const std::string& request) { send(serverSocket_, request.data(), request.size(), 0); }
    std::string ReceiveBytes(size_t size) {
        std::string received(size, 0);
        recv(serverSocket_, received.data(), size, MSG_WAITALL);
        return received;
    }
    int serverSocket_;
    char testExtension_;
};

bool HappensSoon(Program& program, bool (*condition)()) {
    for (int frame = 0; frame < 200 && !condition(); ++frame) program.Frame();
    return condition();
}
bool IsInFront() {
    return SDL_GetKeyboardFocus() == Display::Current()->Window();
}
bool IsBehind() {
    return !IsInFront();
}
bool IsMouseHeld() {
    return !Input::Fingers().empty();
}
bool IsMouseReleased() {
    return !IsMouseHeld();
}

// A player is called away while aiming. The first press after coming back must count.
TEST(Window, NoticesAPressAfterAReleaseInAnotherWindow) {
    EXPECT_TRUE(WorksInWindow("640x480x24", {.width = 320, .height = 240}, [](Program& program) {
        SDL_Window* window = Display::Current()->Window();
        Mouse mouse;
        mouse.MoveTo(320, 240);
        SDL_SetWindowInputFocus(window);
        if (!HappensSoon(program, IsInFront)) return false;
        mouse.Hold(true);
        if (!HappensSoon(program, IsMouseHeld)) return false;
        mouse.TakeFocusAway();
        if (!HappensSoon(program, [] { return IsBehind() && IsMouseReleased(); })) return false;
        mouse.MoveTo(5, 5);
        mouse.Hold(false);
        mouse.MoveTo(320, 240);
        SDL_SetWindowInputFocus(window);
        if (!HappensSoon(program, IsInFront)) return false;
        for (int frame = 0; frame < 5; ++frame) program.Frame();
        mouse.Hold(true);
        return HappensSoon(program, IsMouseHeld);
    }));
}

// A click activates the window and drags a list, but the button is released outside. The list must not keep
// following the mouse, and the next click must count.
TEST(Window, NoticesAReleaseInAnotherWindowAfterThePressThatActivatedIt) {
    EXPECT_TRUE(WorksInWindow("640x480x24", {.width = 320, .height = 240}, [](Program& program) {
        SDL_Window* window = Display::Current()->Window();
        Mouse mouse;
        mouse.MoveTo(320, 240);
        mouse.TakeFocusAway();
        if (!HappensSoon(program, IsBehind)) return false;
        mouse.Hold(true);
        if (!HappensSoon(program, IsMouseHeld)) return false;
        SDL_SetWindowInputFocus(window);
        if (!HappensSoon(program, IsInFront) || IsMouseReleased()) return false;
        mouse.MoveTo(5, 5);
        mouse.Hold(false);
        return HappensSoon(program, IsMouseReleased);
    }));
}

// If the player presses F11 while aiming, the crosshair must not jump, or the shot would miss.
TEST(Window, CancelsTouchesWhenItsSizeChanges) {
    EXPECT_TRUE(WorksInWindow("640x480x24", {.width = 320, .height = 240}, [](Program& program) {
        Input::Touch(1, TouchPhase::Began, {0, 0});
        program.Frame();
        program.Frame();
        const bool isHeld = Input::Fingers().size() == 1;
        Display::Current()->Resize(400, 240);
        for (int frame = 0; frame < 100 && !Input::Fingers().empty(); ++frame) program.Frame();
        return isHeld && Input::Fingers().empty();
    }));
}

// On a display with twice the resolution, texts must not be half as large.
TEST(Window, GrowsWithTheScreen) {
    EXPECT_TRUE(WorksInWindow("2880x1800x24", {.width = 320, .height = 240, .grows = true}, [](Program&) {
        return Display::Current()->Width() == 480 && Display::Current()->Height() == 360;
    }));
}

// While the game is open behind other windows, the computer must still be able to lock its screen, or it
// would run until the battery is empty.
TEST(Window, KeepsTheScreenLitOnlyWhileItIsInFront) {
    EXPECT_TRUE(WorksInWindow("640x480x24", {.width = 320, .height = 240}, [](Program& program) {
        Screen::SetSleepTimeout(-1);
        auto mayGoDark = [&](SDL_WindowEventID focusEvent) {
            SDL_Event event{.window = {.type = SDL_WINDOWEVENT, .event = static_cast<Uint8>(focusEvent)}};
            SDL_PushEvent(&event);
            program.Frame();
            return SDL_IsScreenSaverEnabled() == SDL_TRUE;
        };
        return mayGoDark(SDL_WINDOWEVENT_FOCUS_LOST) && !mayGoDark(SDL_WINDOWEVENT_FOCUS_GAINED);
    }));
}

TEST(DisplayLoss, EndsTheRunWithEverythingSaved) {
    FakeDisplay display;
    ASSERT_FALSE(display.name.empty()) << "Xvfb is missing: tools/setup installs it";
    const std::string dataFolder = Application::DataFolder();
    int readyPipe[2];
    ASSERT_EQ(pipe(readyPipe), 0);
    const pid_t gameProcess = fork();
    if (gameProcess == 0) {
        display.Use();
        Application::SetDataFolder(dataFolder);
        bool hasSucceeded = false;
        {
            Program program({.width = 320, .height = 240});
            program.Frame();
            // Saved within the next second, or at the end of the run.
            Preferences().SetText("evening", "long");
            if (write(readyPipe[1], "r", 1) != 1) _exit(2);
            hasSucceeded = program.Run();
        }
        _exit(hasSucceeded ? 0 : 1);
    }
    close(readyPipe[1]);
    char readyByte = 0;
    ASSERT_EQ(read(readyPipe[0], &readyByte, 1), 1);
    display.End();
    int status = 0;
    waitpid(gameProcess, &status, 0);
    EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 0) << status;
    Runtime runtime;
    EXPECT_EQ(Preferences().Text("evening"), "long");
}

} // namespace
