#include "app/LaunchOptions.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>

#include <CLI/CLI.hpp>

bool LaunchOptions::Read(int count, char** arguments, int& status) {
    const char* home = std::getenv("HOME");
    const char* share = std::getenv("XDG_DATA_HOME");
    data = share && *share ? share : std::string(home ? home : ".") + "/.local/share";
    data += "/pellory-vale";

    CLI::App app("Pellory Vale: a hunting duel", "play");
    app.set_help_flag("--help", "Show this and end");
    app.footer("F11 fills the screen, and gives it back");
    std::string size = "1280x720";
    double speed = -1;
    uint64_t seed = 0;
    app.add_option("--data", data, "Folder of the player's files")->type_name("DIR")->capture_default_str();
    auto* sized =
        app.add_option("--size", size,
                       "Size of the window or picture; if not given, a window is larger on a finer screen")
            ->type_name("WxH")
            ->capture_default_str();
    auto* seeded = app.add_option("--seed", seed, "The same seed gives the same chances")->type_name("N");
    auto* timed =
        app.add_option("--speed", speed,
                       "Times real time; 0: as fast as it goes, as usual without a window. Only 1 is heard")
            ->type_name("X");
    app.add_flag("--offscreen", run.offscreen, "No window: pictures only");
    app.add_option("--shots", run.pictures, "Folder for pictures")->type_name("DIR")->capture_default_str();
    app.add_option("--record", record,
                   "Write what is heard to this file instead of playing it; also without a window")
        ->type_name("FILE.wav");
    app.add_option("--script", script, "Steps to play without hands: see engine/program/Script.h")
        ->type_name("FILE")
        ->check(CLI::ExistingFile);
    app.add_flag("--log", log, "Tell what the game does");
    try {
        app.parse(count, arguments);
        char rest = 0;
        if (std::sscanf(size.c_str(), "%dx%d%c", &run.width, &run.height, &rest) != 2 || run.width < 16 ||
            run.height < 16 || run.width > 8192 || run.height > 8192)
            throw CLI::ValidationError("--size", "is no size such as 1280x720: " + size);
        if (timed->count() && !(speed >= 0 && std::isfinite(speed)))
            throw CLI::ValidationError("--speed", "is a number from 0 on");
    } catch (const CLI::ParseError& error) {
        status = app.exit(error);
        return false;
    }
    if (seeded->count()) run.seed = seed;
    run.grows =
        !sized->count() &&
        script.empty(); // a script's pictures need a fixed size, because they are compared with others
    if (speed >= 0)
        run.speed = speed;
    else if (run.offscreen)
        run.speed = 0;
    run.title = "Pellory Vale";
    run.icon = "app/icon.png";
    return true;
}
