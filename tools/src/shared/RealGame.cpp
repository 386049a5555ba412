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

constexpr const char* kProving = "build/proving";

// Called before the program is created, because that may already need the player's folder.
const Program::Options& Prepare(const RealGame::Options& options, std::optional<TemporaryFolder>& temporary) {
    // Offers and seasons depend on the date, so each new player starts on the same Tuesday.
    if (options.folder.empty() && options.run.speed != 1) Time::SetUnixClock([] { return 1'797'336'000.0; });
    Application::SetDataFolder(options.folder.empty() ? temporary.emplace().path : options.folder);
    Application::SetPackagedFolder(options.proving ? kProving : options.package);
    Settings::Set("network", options.desk ? "auto" : "none");
    return options.run;
}

Routine Follow(Program& program, Script script, std::string& fault) {
    try {
        co_await script.Play(program);
    } catch (const ScriptError& error) {
        fault = error.what();
    }
}

} // namespace

RealGame::RealGame(const Options& options) : program(Prepare(options, temporary_)) {
    const bool isPacked = Assets::OpenAll(options.package) && (!options.proving || AddPackage(kProving));
    if (!isPacked) throw std::runtime_error("there is no package: run tools/pack first");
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

bool RealGame::Until(const std::function<bool()>& met, double seconds) {
    // The game's clock runs faster than real time here, so its `seconds` may be over while a file is still
    // being loaded. In that case, the game continues at normal speed until five real seconds after the call.
    const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(5);
    for (int frames = static_cast<int>(seconds * 60); !met(); --frames) {
        if (frames <= 0) {
            if (std::chrono::steady_clock::now() > patience) return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
        }
        program.runtime.Step();
    }
    return true;
}

void RealGame::Play(const std::string& steps) {
    std::string fault;
    const RoutineHandle played =
        Routines::Current().StartFree(Follow(program, Script::Parse(steps, "steps"), fault));
    while (played.Running() && !program.runtime.Quitting()) program.runtime.Step();
    if (!fault.empty()) throw ScriptError(fault);
}
