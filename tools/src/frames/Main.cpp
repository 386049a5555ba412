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

double Milliseconds() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

std::string Shown() {
    const UIController& windows = UIController::Instance();
    if (windows.isLoading) return "the loading screen";
    return windows.currentUI() ? ToText(windows.currentUI()->winName()) : "no window yet";
}

// Reads a script without its `shot` steps. Writing pictures takes longest, and players don't do it.
Script WithoutPictures(const std::string& file) {
    std::ifstream in(file);
    if (!in) throw ScriptError("there is no script " + file);
    std::string steps;
    for (std::string line; std::getline(in, line); steps += line + "\n")
        if (line.starts_with("shot ")) line.clear();
    return Script::Parse(steps, file);
}

struct WindowTime {
    std::string window;
    std::vector<double> frames;

    void Print() {
        if (frames.empty()) return;
        std::ranges::sort(frames);
        auto share = [&](double part) {
            return frames[static_cast<size_t>(part * static_cast<double>(frames.size() - 1))];
        };
        std::printf("%6zu frames: usually %5.1f ms, slowest hundredth %6.1f, slowest %6.1f   %s\n",
                    frames.size(), share(0.5), share(0.99), frames.back(), window.c_str());
        frames.clear();
    }
};

} // namespace

int main(int count, char** arguments) try {
    std::string data = "build/frames", script = "app/hunt.txt";
    double least = 33;
    Display::Options picture{.width = 1280, .height = 720, .offscreen = true};
    CLI::App app("Plays a script and lists its slow frames", "tools/frames");
    app.add_option("script", script, "Script to play; see engine/program/Script.h")
        ->transform(Application::AbsolutePath)
        ->capture_default_str();
    app.add_option("--data", data, "Folder for the player's data, and for pictures")
        ->transform(Application::AbsolutePath)
        ->capture_default_str();
    app.add_option("--least", least, "List frames that take at least this many milliseconds")
        ->capture_default_str();
    app.add_option("--width", picture.width, "Width of the drawn frames, in pixels")
        ->check(CLI::Range(16, 8192))
        ->capture_default_str();
    app.add_option("--height", picture.height, "Height of the drawn frames, in pixels")
        ->check(CLI::Range(16, 8192))
        ->capture_default_str();
    bool finest = false;
    app.add_flag("--finest", finest, "Draw at full detail, even if the machine is too slow for it in play");
    CLI11_PARSE(app, count, arguments);
    Application::EnterProjectRoot({});
    std::setvbuf(stdout, nullptr, _IOLBF, 0); // write each line at once, also into a pipe

    ClaimDataFolder(data);
    RealGame game({.folder = data,
                   .desk = true,
                   .waits = false,
                   .run = {.width = picture.width,
                           .height = picture.height,
                           .offscreen = true,
                           .speed = 0,
                           .seed = 3,
                           .pictures = data}});
    Program& program = game.program;
    Display& display = Display::Open(picture);
    Painter::Current().AdaptQuality(!finest);
    Time::simulated = false; // load files in the background, as in play
    program.Play(WithoutPictures(script));

    double drawing = 0; // when this frame began to draw
    program.runtime.Each(Phase::Layout, [&] { drawing = Milliseconds(); });
    int frames = 0;
    WindowTime window;
    for (; !program.runtime.Quitting(); ++frames) {
        display.resting = false; // draw every frame; off screen, it would otherwise pause
        const std::string before = Shown();
        if (before != window.window) {
            window.Print();
            window.window = before;
        }
        const double start = Milliseconds();
        program.runtime.Step();
        glFinish();
        const double end = Milliseconds();
        // Gives files time to load in the background. The script's steps would otherwise time out, because
        // they count the game's time, which runs faster here.
        if (end - start < 1) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        window.frames.push_back(end - start);
        if (end - start >= least)
            std::printf("frame %6d %7.1f ms, drawing %7.1f   %s\n", frames, end - start, end - drawing,
                        before.c_str());
    }
    window.Print();
    std::printf("%d frames\n", frames);
    if (!program.Fault().empty()) std::fprintf(stderr, "%s\n", program.Fault().c_str());
    return program.Fault().empty() ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
