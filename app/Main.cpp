#include <cstdio>
#include <exception>
#include <memory>

#include <stdlib.h>

#include "app/LaunchOptions.h"
#include "desktop/Desk.h"
#include "engine/assets/Assets.h"
#include "engine/audio/SoundDevice.h"
#include "engine/audio/SoundRecorder.h"
#include "engine/audio/Sounds.h"
#include "engine/render/Painter.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "game/start/StartUp.h"

using namespace engine;

namespace {

std::unique_ptr<Program> CreateProgram(LaunchOptions& options) {
    if (!options.run.offscreen) try {
            return std::make_unique<Program>(options.run);
        } catch (const std::runtime_error& error) {
            std::printf("%s. Playing off screen.\n", error.what());
            options.run.offscreen = true;
            if (options.run.speed == 1) options.run.speed = 0;
        }
    return std::make_unique<Program>(options.run);
}

} // namespace

int main(int argumentCount, char** arguments) try {
    LaunchOptions options;
    int exitStatus = 0;
    if (!options.Read(argumentCount, arguments, exitStatus)) return exitStatus;
    Application::EnterProjectRoot(
        {&options.dataFolder, &options.run.pictures, &options.scriptFile, &options.soundFile});
    game::ClaimDataFolder(options.dataFolder);
    if (options.log) Settings::Set("log", "all");

    Program::EndOnSignals();
    std::unique_ptr<Program> program = CreateProgram(options);
    if (!options.soundFile.empty())
        Sounds::Current().SetOutput(std::make_unique<SoundRecorder>(options.soundFile));
    else if (!options.run.offscreen && options.run.speed == 1) {
        setenv("ALSOFT_CONF", "app/openal.conf", 0);
        Sounds::Current().SetOutput(std::make_unique<SoundDevice>());
    }

    if (!Assets::OpenAll(Application::PackagedFolder())) return 1;
    desktop::Desk desk;
    if (!game::StartGame()) return 1;
    // A slow machine may draw a coarser scene. Scripts don't allow this, because their pictures are compared
    // with others.
    Painter::Current().AdaptQuality(options.scriptFile.empty() && !options.run.offscreen &&
                                    options.run.speed == 1);
    if (!options.scriptFile.empty())
        program->Play(Script::Read(options.scriptFile));
    else if (options.run.offscreen)
        program->Play(Script::Read("app/tour.txt"));

    bool isSuccessful = program->Run();
    for (const std::string& picture : program->Pictures()) std::printf("%s\n", picture.c_str());
    if (!isSuccessful) std::fprintf(stderr, "%s\n", program->Fault().c_str());
    return isSuccessful ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
