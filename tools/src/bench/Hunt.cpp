// Measures each frame of a duel as it is played, up to the end of the player's first turn.
#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <stdexcept>
#include <vector>

#include <epoxy/egl.h>
#include <epoxy/gl.h>

#include "engine/frame/Time.h"
#include "engine/render/Display.h"
#include "engine/render/Painter.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/GamePlay.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/duel/hunter/Hunter.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/ui/windows/UIController.h"
#include "game/world/ChapterController.h"
#include "tools/src/bench/DataFolder.h"
#include "tools/src/bench/Figure.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

namespace {

// Sets the folder in which Mesa caches compiled shaders; null = the default. An empty folder gives the long
// frames of the first run on a machine. Mesa reads the setting when EGL starts, so this ends EGL.
void KeepShadersIn(const char* folder) {
    folder ? setenv("MESA_SHADER_CACHE_DIR", folder, 1) : unsetenv("MESA_SHADER_CACHE_DIR");
    eglTerminate(eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr));
}

// The milliseconds of each frame from the ground's appearance to the end of the player's first turn.
class Turn {
  public:
    static const std::vector<double>& Frames() {
        static const std::vector<double> frames = Turn().frames_;
        return frames;
    }

  private:
    Turn() {
        KeepShadersIn((folder_.path + "/shaders").c_str());
        Display::Open({.width = 1280, .height = 720, .offscreen = true});
        Time::simulated = false; // load files in the background, as in play
        Painter::Current().AdaptQuality(true);
        CultivateSystem::Instance().hunterGuideSystam->GuideEnd();
        Hunt().InitHuntingGround(Row<HuntingGround>(1));
        Hunt().SetHunterRobot();
        Hunt().IsPlayerRound = true;
        Hunt().EnterBattle(*ChapterController::Instance().FindMission(10101));
        Until([] { return BattleController::Instance().GameStation == GameStation::Battle; });
        Until([] { return !UIController::Instance().isLoading; });
        frames_.clear();
        Hunter hunter(HunterKind::Steady, 100);
        RoutineHandle hunting = Routines::Current().StartFree(hunter.TakeTurns());
        Until([] { return !Hunt().IsPlayerRound; });
        hunting.Stop();
    }
    ~Turn() {
        Time::simulated = true;
        Display::Close();
        KeepShadersIn(nullptr);
    }

    template <class F>
    void Until(F&& over) {
        for (int i = 0; !over(); ++i) {
            if (i > 20'000) throw std::runtime_error("the hunt doesn't go on");
            const auto start = std::chrono::steady_clock::now();
            game_.program.runtime.Step();
            glFinish();
            const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
            frames_.push_back(took.count());
        }
    }

    const DataFolder folder_;
    RealGame game_{{.folder = folder_.path, .run = {.offscreen = true, .speed = 0, .seed = 3}}};
    std::vector<double> frames_;
};

double Percentile(double part) {
    std::vector<double> frames = Turn::Frames();
    std::ranges::sort(frames);
    return frames[static_cast<size_t>(part * static_cast<double>(frames.size() - 1))];
}

// Runs these benchmarks before all others. Once a display was closed, the graphics library compiles some
// shaders only in the first frame on the next display. Players don't have that delay.
#define FIRST __attribute__((init_priority(101)))
FIRST const Figure usual("a frame of a hunt in play, 1280x720", 16, [] { return Percentile(0.5); });
FIRST const Figure slow("a frame of a hunt in play, the slowest hundredth", 25,
                        [] { return Percentile(0.99); });
FIRST const Figure slowest("a frame of a hunt in play, the slowest of all", 33, [] { return Percentile(1); });

} // namespace
