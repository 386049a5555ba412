// Plays a script with every frame drawn, and tells which of them a player would have felt.
#include <chrono>
#include <cstdio>
#include <exception>
#include <fstream>
#include <string>

#include <CLI/CLI.hpp>
#include <epoxy/gl.h>

#include "engine/frame/Time.h"
#include "engine/render/Display.h"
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

// Its pictures take the longest, and no player writes any.
engine::Script WithoutPictures(const std::string& file) {
    std::ifstream in(file);
    if (!in) throw engine::ScriptError("no script " + file);
    std::string steps;
    for (std::string line; std::getline(in, line); steps += line + "\n")
        if (line.starts_with("shot ")) line.clear();
    return engine::Script::Parse(steps, file);
}

} // namespace

int main(int count, char** arguments) try {
    std::string data = "build/frames", script = "app/hunt.txt";
    double least = 33;
    CLI::App app("Which frames of a script take long", "tools/frames");
    app.add_option("script", script, "Steps to play: see engine/program/Script.h")->capture_default_str();
    app.add_option("--data", data, "Folder of the player's files")->capture_default_str();
    app.add_option("--least", least, "Milliseconds from which a frame is told")->capture_default_str();
    CLI11_PARSE(app, count, arguments);

    TakeDataFolder(data);
    RealGame game({.folder = data,
                   .desk = true,
                   .waits = false,
                   .run = {.offscreen = true, .speed = 0, .seed = 3, .pictures = data}});
    engine::Program& program = game.program;
    engine::Display& display = engine::Display::Open({.width = 1280, .height = 720, .offscreen = true});
    engine::Time::simulated = false; // files are read beside the game, as for a player
    program.Play(WithoutPictures(script));

    double drawing = 0; // since then
    program.runtime.Each(engine::Phase::Layout, [&] { drawing = Milliseconds(); });
    int frames = 0;
    for (; !program.runtime.Quitting(); ++frames) {
        display.resting = false; // a picture of the script puts it to rest
        const std::string before = Shown();
        const double start = Milliseconds();
        program.runtime.Step();
        glFinish();
        const double end = Milliseconds();
        if (end - start >= least)
            std::printf("frame %6d %7.1f ms, drawing %7.1f   %s\n", frames, end - start, end - drawing,
                        before.c_str());
    }
    std::printf("%d frames\n", frames);
    if (!program.Fault().empty()) std::fprintf(stderr, "%s\n", program.Fault().c_str());
    return program.Fault().empty() ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
