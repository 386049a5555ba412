// tools/proving: starts the game of a player who has finished the tutorial, with the content that isn't
// shipped.
#include <cstdio>
#include <exception>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include <CLI/CLI.hpp>

#include "engine/audio/SoundDevice.h"
#include "engine/audio/Sounds.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "tools/src/shared/RealGame.h"

int main(int count, char** arguments) try {
    RealGame::Options options{.desk = true, .proving = true, .waits = false, .run = {}};
    options.run.title = "Pellory Vale, proving";
    options.run.pictures = "build/proving-pictures";
    std::vector<std::string> steps;
    std::string scriptFile;
    CLI::App app("Starts battles and opens windows that players can't reach", "tools/proving");
    app.footer("Examples:\n"
               "  tools/proving \"battle 1\"\n"
               "  tools/proving \"open HunterSetting\" \"shot settings\" --offscreen\n"
               "engine/program/Script.h and tools/src/shared/proving/Steps.h list the steps.");
    app.add_option("steps", steps, "Script steps to play, one in each argument");
    app.add_option("--script", scriptFile, "Play the steps of this file instead")
        ->transform(engine::Application::AbsolutePath)
        ->check(CLI::ExistingFile);
    std::pair windowSize(options.run.width, options.run.height);
    app.add_option("--size", windowSize, "Width and height of the window or pictures, in pixels")
        ->check(CLI::Range(16, 8192))
        ->capture_default_str();
    app.add_flag("--offscreen", options.run.offscreen, "Open no window, only save pictures");
    app.add_option("--shots", options.run.pictures, "Folder for the pictures of \"shot\" steps")
        ->transform(engine::Application::AbsolutePath)
        ->capture_default_str();
    bool isLogging = false;
    app.add_flag("--log", isLogging, "Print the game's whole log, not only errors");
    CLI11_PARSE(app, count, arguments);
    engine::Application::EnterProjectRoot({});
    std::tie(options.run.width, options.run.height) = windowSize;
    if (options.run.offscreen) options.run.speed = 0;

    engine::Settings::Set("developer", "1");
    if (isLogging) engine::Settings::Set("log", "all");
    engine::Program::EndOnSignals();
    RealGame game(options);
    if (!options.run.offscreen) engine::Sounds::Current().SetOutput(std::make_unique<engine::SoundDevice>());
    std::string scriptText = "open HunterMainUI\n";
    for (const std::string& step : steps) scriptText += step + "\n";
    game.program.Play(scriptFile.empty() ? engine::Script::Parse(scriptText, "steps")
                                         : engine::Script::Read(scriptFile));
    const bool hasSucceeded = game.program.Run();
    for (const std::string& picture : game.program.Pictures()) std::printf("%s\n", picture.c_str());
    if (!hasSucceeded) std::fprintf(stderr, "%s\n", game.program.Fault().c_str());
    return hasSucceeded ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
