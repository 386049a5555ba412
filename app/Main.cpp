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

std::unique_ptr<Program> Begin(LaunchOptions& launch) {
    if (!launch.run.offscreen) try {
            return std::make_unique<Program>(launch.run);
        } catch (const std::runtime_error& error) {
            std::printf("%s. Playing off screen.\n", error.what());
            launch.run.offscreen = true;
            if (launch.run.speed == 1) launch.run.speed = 0;
        }
    return std::make_unique<Program>(launch.run);
}

} // namespace

int main(int count, char** arguments) try {
    LaunchOptions launch;
    int status = 0;
    if (!launch.Read(count, arguments, status)) return status;
    Application::EnterProjectRoot({&launch.data, &launch.run.pictures, &launch.script, &launch.record});
    game::ClaimDataFolder(launch.data);
    if (launch.log) Settings::Set("log", "all");

    Program::EndOnSignals();
    std::unique_ptr<Program> program = Begin(launch);
    if (!launch.record.empty())
        Sounds::Current().SetOutput(std::make_unique<SoundRecorder>(launch.record));
    else if (!launch.run.offscreen && launch.run.speed == 1) {
        setenv("ALSOFT_CONF", "app/openal.conf", 0);
        Sounds::Current().SetOutput(std::make_unique<SoundDevice>());
    }

    if (!Assets::OpenAll(Application::PackagedFolder())) return 1;
    desktop::Desk desk;
    if (!game::StartGame()) return 1;
    // A slow machine may draw a coarser scene. Scripts don't allow this, because their pictures are compared
    // with others.
    Painter::Current().AdaptQuality(launch.script.empty() && !launch.run.offscreen && launch.run.speed == 1);
    if (!launch.script.empty())
        program->Play(Script::Read(launch.script));
    else if (launch.run.offscreen)
        program->Play(Script::Read("app/tour.txt"));

    bool done = program->Run();
    for (const std::string& picture : program->Pictures()) std::printf("%s\n", picture.c_str());
    if (!done) std::fprintf(stderr, "%s\n", program->Fault().c_str());
    return done ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
