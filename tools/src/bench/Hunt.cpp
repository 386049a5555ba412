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
void SetShaderCache(const char* folder) {
    folder ? setenv("MESA_SHADER_CACHE_DIR", folder, 1) : unsetenv("MESA_SHADER_CACHE_DIR");
    eglTerminate(eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr));
}

// The milliseconds of each frame from the ground's appearance to the end of the player's first turn.
class Turn {
  public:
    static const std::vector<double>& FrameTimes() {
        static const std::vector<double> frameTimes = Turn().frameTimes_;
        return frameTimes;
    }

  private:
    Turn() {
        SetShaderCache((folder_.path + "/shaders").c_str());
        Display::Open({.width = 1280, .height = 720, .offscreen = true});
        Time::simulated = false; // load files in the background, as in play
        Painter::Current().AdaptQuality(true);
        CultivateSystem::Instance().hunterGuideSystam->GuideEnd();
        Hunt().InitHuntingGround(Row<HuntingGround>(1));
        Hunt().SetHunterRobot();
        Hunt().IsPlayerRound = true;
        Hunt().EnterBattle(*ChapterController::Instance().FindMission(10101));
        RunUntil([] { return BattleController::Instance().GameStation == GameStation::Battle; });
        RunUntil([] { return !UIController::Instance().isLoading; });
        frameTimes_.clear();
        Hunter hunter(HunterKind::Steady, 100);
        RoutineHandle huntRoutine = Routines::Current().StartFree(hunter.TakeTurns());
        RunUntil([] { return !Hunt().IsPlayerRound; });
        huntRoutine.Stop();
    }
    ~Turn() {
        Time::simulated = true;
        Display::Close();
        SetShaderCache(nullptr);
    }

    template <class F>
    void RunUntil(F&& isOver) {
        for (int i = 0; !isOver(); ++i) {
            if (i > 20'000) throw std::runtime_error("the hunt doesn't go on");
            const auto start = std::chrono::steady_clock::now();
            game_.program.runtime.Step();
            glFinish();
            const std::chrono::duration<double, std::milli> duration =
                std::chrono::steady_clock::now() - start;
            frameTimes_.push_back(duration.count());
        }
    }

    const DataFolder folder_;
    RealGame game_{{.folder = folder_.path, .run = {.offscreen = true, .speed = 0, .seed = 3}}};
    std::vector<double> frameTimes_;
};

double FrameTimePercentile(double fraction) {
    std::vector<double> frameTimes = Turn::FrameTimes();
    std::ranges::sort(frameTimes);
    return frameTimes[static_cast<size_t>(fraction * static_cast<double>(frameTimes.size() - 1))];
}

// Runs these benchmarks before all others. Once a display was closed, the graphics library compiles some
// shaders only in the first frame on the next display. Players don't have that delay.
#define FIRST __attribute__((init_priority(101)))
FIRST const Figure medianFrameFigure("a frame of a hunt in play, 1280x720", 16,
                                     [] { return FrameTimePercentile(0.5); });
FIRST const Figure slowFrameFigure("a frame of a hunt in play, the slowest hundredth", 25,
                                   [] { return FrameTimePercentile(0.99); });
FIRST const Figure slowestFrameFigure("a frame of a hunt in play, the slowest of all", 33,
                                      [] { return FrameTimePercentile(1); });

} // namespace
