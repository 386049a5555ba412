#include "app/LaunchOptions.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>

#include <CLI/CLI.hpp>

bool LaunchOptions::Read(int argumentCount, char** arguments, int& exitStatus) {
    const char* home = std::getenv("HOME");
    const char* dataHome = std::getenv("XDG_DATA_HOME");
    dataFolder = dataHome && *dataHome ? dataHome : std::string(home ? home : ".") + "/.local/share";
    dataFolder += "/pellory-vale";

    CLI::App app("Pellory Vale: a hunting duel", "play");
    app.set_help_flag("--help", "Show this help and exit");
    app.footer("F11 toggles full screen");
    std::string windowSize = "1280x720";
    double speed = -1;
    uint64_t seed = 0;
    app.add_option("--data", dataFolder, "Folder of the player's files")
        ->type_name("DIR")
        ->capture_default_str();
    auto* sizeOption = app.add_option("--size", windowSize,
                                      "Size of the window or the pictures. By default, windows are larger on "
                                      "high-resolution screens")
                           ->type_name("WxH")
                           ->capture_default_str();
    auto* seedOption =
        app.add_option("--seed", seed, "The same seed gives the same random numbers")->type_name("N");
    auto* speedOption =
        app.add_option(
               "--speed", speed,
               "Speed of the game. 0 = as fast as possible, the default without a window. Only 1 has sound")
            ->type_name("X");
    app.add_flag("--offscreen", run.offscreen, "Open no window, only save pictures");
    app.add_option("--shots", run.pictures, "Folder for pictures")->type_name("DIR")->capture_default_str();
    app.add_option("--record", soundFile,
                   "Write the sound to this file instead of playing it; also works without a window")
        ->type_name("FILE.wav");
    app.add_option("--script", scriptFile, "Script that plays the game; see engine/program/Script.h")
        ->type_name("FILE")
        ->check(CLI::ExistingFile);
    app.add_flag("--log", log, "Log what the game does");
    try {
        app.parse(argumentCount, arguments);
        char extraCharacter = 0;
        if (std::sscanf(windowSize.c_str(), "%dx%d%c", &run.width, &run.height, &extraCharacter) != 2 ||
            run.width < 16 || run.height < 16 || run.width > 8192 || run.height > 8192)
            throw CLI::ValidationError("--size", "must be a size such as 1280x720, not " + windowSize);
        if (speedOption->count() && !(speed >= 0 && std::isfinite(speed)))
            throw CLI::ValidationError("--speed", "must be 0 or higher");
    } catch (const CLI::ParseError& error) {
        exitStatus = app.exit(error);
        return false;
    }
    if (seedOption->count()) run.seed = seed;
    // A script's pictures need a fixed size, because they are compared with others.
    run.grows = !sizeOption->count() && scriptFile.empty();
    if (speed >= 0)
        run.speed = speed;
    else if (run.offscreen)
        run.speed = 0;
    run.title = "Pellory Vale";
    run.icon = "app/icon.png";
    return true;
}
