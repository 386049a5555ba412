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
    app.set_help_flag("--help", "Show this help and exit");
    app.footer("F11 toggles full screen");
    std::string size = "1280x720";
    double speed = -1;
    uint64_t seed = 0;
    app.add_option("--data", data, "Folder of the player's files")->type_name("DIR")->capture_default_str();
    auto* sized = app.add_option("--size", size,
                                 "Size of the window or the pictures. By default, windows are larger on "
                                 "high-resolution screens")
                      ->type_name("WxH")
                      ->capture_default_str();
    auto* seeded =
        app.add_option("--seed", seed, "The same seed gives the same random numbers")->type_name("N");
    auto* timed =
        app.add_option(
               "--speed", speed,
               "Speed of the game. 0 = as fast as possible, the default without a window. Only 1 has sound")
            ->type_name("X");
    app.add_flag("--offscreen", run.offscreen, "Open no window, only save pictures");
    app.add_option("--shots", run.pictures, "Folder for pictures")->type_name("DIR")->capture_default_str();
    app.add_option("--record", record,
                   "Write the sound to this file instead of playing it; also works without a window")
        ->type_name("FILE.wav");
    app.add_option("--script", script, "Script that plays the game; see engine/program/Script.h")
        ->type_name("FILE")
        ->check(CLI::ExistingFile);
    app.add_flag("--log", log, "Log what the game does");
    try {
        app.parse(count, arguments);
        char rest = 0;
        if (std::sscanf(size.c_str(), "%dx%d%c", &run.width, &run.height, &rest) != 2 || run.width < 16 ||
            run.height < 16 || run.width > 8192 || run.height > 8192)
            throw CLI::ValidationError("--size", "must be a size such as 1280x720, not " + size);
        if (timed->count() && !(speed >= 0 && std::isfinite(speed)))
            throw CLI::ValidationError("--speed", "must be 0 or higher");
    } catch (const CLI::ParseError& error) {
        status = app.exit(error);
        return false;
    }
    if (seeded->count()) run.seed = seed;
    // A script's pictures need a fixed size, because they are compared with others.
    run.grows = !sized->count() && script.empty();
    if (speed >= 0)
        run.speed = speed;
    else if (run.offscreen)
        run.speed = 0;
    run.title = "Pellory Vale";
    run.icon = "app/icon.png";
    return true;
}
