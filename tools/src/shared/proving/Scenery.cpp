// The arrival as far as its cut scene has come. What is to be broken is broken by a shot.
#include "engine/scene/World.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/scenery/AnimatorObject.h"
#include "game/world/ChapterController.h"
#include "tools/src/shared/proving/Steps.h"

using namespace engine;
using namespace game;

namespace proving {

namespace {

Routine Watch(Program&, const Script::Step& step) {
    co_await Arrive(step);
    Mission* mission = ChapterController::Instance().FindMission(kMission);
    if (!mission) throw ScriptError(step.where + ": the proving package isn't open");
    MissionBattle::Instance().EnterBattle(*mission);
    co_await Script::Patiently(step, [&step] {
        Ref<AnimatorObject> scene = FindFirst<AnimatorObject>();
        return scene && scene->timeline->Time() >= step.numbers[0] ? "" : "the cut scene doesn't come so far";
    });
}

[[maybe_unused]] const bool known = Script::Register("cut-scene", 1, Watch);

} // namespace

} // namespace proving
