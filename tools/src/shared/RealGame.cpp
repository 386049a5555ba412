#include "tools/src/shared/RealGame.h"

#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/assets/AddPackage.h"
#include "engine/assets/Assets.h"
#include "engine/frame/Time.h"
#include "engine/services/Application.h"
#include "engine/services/Preferences.h"
#include "engine/services/Settings.h"
#include "game/start/StartUp.h"
#include "game/ui/windows/UIController.h"

using namespace engine;

namespace {

constexpr const char* kProvingPackage = "build/proving";

// Sets clock, folders and network, and returns the program's own options. Called before the program is
// created, because that may already need the player's folder.
const Program::Options& ApplyOptions(const RealGame::Options& options,
                                     std::optional<TemporaryFolder>& temporaryFolder) {
    // Offers and seasons depend on the date, so each new player starts on the same Tuesday.
    if (options.folder.empty() && options.run.speed != 1) Time::SetUnixClock([] { return 1'797'336'000.0; });
    Application::SetDataFolder(options.folder.empty() ? temporaryFolder.emplace().path : options.folder);
    Application::SetPackagedFolder(options.proving ? kProvingPackage : options.package);
    Settings::Set("network", options.desk ? "auto" : "none");
    return options.run;
}

Routine PlayScript(Program& program, Script script, std::string& errorMessage) {
    try {
        co_await script.Play(program);
    } catch (const ScriptError& error) {
        errorMessage = error.what();
    }
}

} // namespace

RealGame::RealGame(const Options& options) : program(ApplyOptions(options, temporaryFolder_)) {
    const bool arePackagesOpen =
        Assets::OpenAll(options.package) && (!options.proving || AddPackage(kProvingPackage));
    if (!arePackagesOpen) throw std::runtime_error("there is no package: run tools/pack first");
    if (options.desk) desk = std::make_unique<desktop::Desk>();
    if (!game::StartGame() || (options.waits && !Until(IsAtRest, 600)))
        throw std::runtime_error("the game doesn't start");
}

RealGame::~RealGame() {
    desk.reset();
    Preferences().Flush();
    ProtectedPreferences().Flush();
}

bool RealGame::IsAtRest() {
    const game::UIController& windows = game::UIController::Instance();
    return windows.currentUI() && !windows.IsFreezeUI();
}

bool RealGame::Until(const std::function<bool()>& condition, double seconds) {
    // The game's clock runs faster than real time here, so its `seconds` may be over while a file is still
    // being loaded. In that case, the game continues at normal speed until five real seconds after the call.
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(5);
    for (int framesLeft = static_cast<int>(seconds * 60); !condition(); --framesLeft) {
        if (framesLeft <= 0) {
            if (std::chrono::steady_clock::now() > deadline) return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
        }
        program.runtime.Step();
    }
    return true;
}

void RealGame::Play(const std::string& steps) {
    std::string errorMessage;
    const RoutineHandle playback =
        Routines::Current().StartFree(PlayScript(program, Script::Parse(steps, "steps"), errorMessage));
    while (playback.Running() && !program.runtime.Quitting()) program.runtime.Step();
    if (!errorMessage.empty()) throw ScriptError(errorMessage);
}
