// Script steps for the cut scene at the beginning of the proving mission, and for the weather.
#include <algorithm>

#include "engine/scene/World.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/scenery/AnimatorObject.h"
#include "game/core/FormatText.h"
#include "game/presentation/light/SkyCloud.h"
#include "game/world/ChapterController.h"
#include "tools/src/shared/proving/Steps.h"

using namespace engine;
using namespace game;

namespace proving {

namespace {

Routine PlayCutScene(Program&, const Script::Step& step) {
    co_await EndBattleAndTutorial(step);
    Mission* mission = ChapterController::Instance().FindMission(kProvingMissionID);
    if (!mission) throw ScriptError(step.where + ": the proving package isn't open");
    MissionBattle::Instance().EnterBattle(*mission);
    co_await Script::KeepTrying(step, [&step] {
        Ref<AnimatorObject> cutScene = FindFirst<AnimatorObject>();
        return cutScene && cutScene->timeline->Time() >= step.numbers[0]
                   ? ""
                   : "the cut scene doesn't come so far";
    });
}

Routine ChangeWeather(Program&, const Script::Step& step) {
    const Ref<WeatherSystem> weatherSystem = FindFirst<WeatherSystem>();
    const auto weathers = weatherSystem ? weatherSystem->weathers : std::vector<WeatherSystem::Kind>();
    const auto newWeather =
        std::ranges::find(weathers, step.name, [](const auto& each) { return ToText(each.weather); });
    if (newWeather == weathers.end()) throw ScriptError(step.where + ": there is no such weather");
    weatherSystem->ShowWeather(newWeather->weather);
    co_return;
}

[[maybe_unused]] const bool areSceneryStepsRegistered =
    Script::Register("cut-scene", 1, PlayCutScene) && Script::Register("weather", 0, ChangeWeather);

} // namespace

} // namespace proving
