// tools/frames: plays a script with every frame drawn. Prints the frames that are long enough for a player to
// notice, and a summary for each window.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <exception>
#include <fstream>
#include <string>
#include <thread>
#include <vector>

#include <CLI/CLI.hpp>
#include <epoxy/gl.h>

#include "engine/frame/Time.h"
#include "engine/render/Display.h"
#include "engine/render/Painter.h"
#include "engine/services/Application.h"
#include "game/start/StartUp.h"
#include "game/ui/windows/UIController.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

namespace {

double NowInMilliseconds() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

std::string CurrentWindowName() {
    const UIController& windows = UIController::Instance();
    if (windows.isLoading) return "the loading screen";
    return windows.currentUI() ? ToText(windows.currentUI()->winName()) : "no window yet";
}

// Reads a script without its `shot` steps. Writing pictures takes longest, and players don't do it.
Script ReadScriptWithoutPictures(const std::string& file) {
    std::ifstream input(file);
    if (!input) throw ScriptError("there is no script " + file);
    std::string steps;
    for (std::string line; std::getline(input, line); steps += line + "\n")
        if (line.starts_with("shot ")) line.clear();
    return Script::Parse(steps, file);
}

struct WindowStatistics {
    std::string windowName;
    std::vector<double> frameTimes;

    void PrintAndClear() {
        if (frameTimes.empty()) return;
        std::ranges::sort(frameTimes);
        auto percentile = [&](double fraction) {
            return frameTimes[static_cast<size_t>(fraction * static_cast<double>(frameTimes.size() - 1))];
        };
        std::printf("%6zu frames: usually %5.1f ms, slowest hundredth %6.1f, slowest %6.1f   %s\n",
                    frameTimes.size(), percentile(0.5), percentile(0.99), frameTimes.back(),
                    windowName.c_str());
        frameTimes.clear();
    }
};

} // namespace

int main(int count, char** arguments) try {
    std::string dataFolder = "build/frames", scriptFile = "app/hunt.txt";
    double minMilliseconds = 33;
    Display::Options displayOptions{.width = 1280, .height = 720, .offscreen = true};
    CLI::App app("Plays a script and lists its slow frames", "tools/frames");
    app.add_option("script", scriptFile, "Script to play; see engine/program/Script.h")
        ->transform(Application::AbsolutePath)
        ->capture_default_str();
    app.add_option("--data", dataFolder, "Folder for the player's data, and for pictures")
        ->transform(Application::AbsolutePath)
        ->capture_default_str();
    app.add_option("--least", minMilliseconds, "List frames that take at least this many milliseconds")
        ->capture_default_str();
    app.add_option("--width", displayOptions.width, "Width of the drawn frames, in pixels")
        ->check(CLI::Range(16, 8192))
        ->capture_default_str();
    app.add_option("--height", displayOptions.height, "Height of the drawn frames, in pixels")
        ->check(CLI::Range(16, 8192))
        ->capture_default_str();
    bool isFullDetail = false;
    app.add_flag("--finest", isFullDetail,
                 "Draw at full detail, even if the machine is too slow for it in play");
    CLI11_PARSE(app, count, arguments);
    Application::EnterProjectRoot({});
    std::setvbuf(stdout, nullptr, _IOLBF, 0); // write each line at once, also into a pipe

    ClaimDataFolder(dataFolder);
    RealGame game({.folder = dataFolder,
                   .desk = true,
                   .waits = false,
                   .run = {.width = displayOptions.width,
                           .height = displayOptions.height,
                           .offscreen = true,
                           .speed = 0,
                           .seed = 3,
                           .pictures = dataFolder}});
    Program& program = game.program;
    Display& display = Display::Open(displayOptions);
    Painter::Current().AdaptQuality(!isFullDetail);
    Time::simulated = false; // load files in the background, as in play
    program.Play(ReadScriptWithoutPictures(scriptFile));

    double drawStart = 0; // when this frame began to draw
    program.runtime.Each(Phase::Layout, [&] { drawStart = NowInMilliseconds(); });
    int frameCount = 0;
    WindowStatistics windowStatistics;
    for (; !program.runtime.Quitting(); ++frameCount) {
        display.resting = false; // draw every frame; off screen, it would otherwise pause
        const std::string currentWindowName = CurrentWindowName();
        if (currentWindowName != windowStatistics.windowName) {
            windowStatistics.PrintAndClear();
            windowStatistics.windowName = currentWindowName;
        }
        const double frameStart = NowInMilliseconds();
        program.runtime.Step();
        glFinish();
        const double frameEnd = NowInMilliseconds();
        // Gives files time to load in the background. The script's steps would otherwise time out, because
        // they count the game's time, which runs faster here.
        if (frameEnd - frameStart < 1) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        windowStatistics.frameTimes.push_back(frameEnd - frameStart);
        if (frameEnd - frameStart >= minMilliseconds)
            std::printf("frame %6d %7.1f ms, drawing %7.1f   %s\n", frameCount, frameEnd - frameStart,
                        frameEnd - drawStart, currentWindowName.c_str());
    }
    windowStatistics.PrintAndClear();
    std::printf("%d frames\n", frameCount);
    if (!program.Fault().empty()) std::fprintf(stderr, "%s\n", program.Fault().c_str());
    return program.Fault().empty() ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
