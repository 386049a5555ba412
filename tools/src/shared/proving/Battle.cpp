// Script steps that start the proving mission as a single-player battle, and shoot in it.
#include "engine/render/Camera.h"
#include "engine/scene/World.h"
#include "game/battle/BattleHuntController.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/scenery/AnimatorObject.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/world/ChapterController.h"
#include "tools/src/shared/proving/Range.h"
#include "tools/src/shared/proving/Steps.h"

using namespace engine;
using namespace game;

namespace proving {

namespace {

Routine StartBattle(Program&, const Script::Step& step) {
    co_await EndBattleAndTutorial(step);
    Mission* mission = ChapterController::Instance().FindMission(kProvingMissionID);
    if (!mission) throw ScriptError(step.where + ": the proving package isn't open");
    MissionBattle& battle = MissionBattle::Instance();
    battle.EnterBattle(*mission, 0, static_cast<int>(step.numbers[0]));
    co_await Script::KeepTrying(
        step, [&battle] { return battle.CurBattleTaskInfo() ? "" : "the node isn't set up"; });
}

// Shoots at the first can that still stands.
Routine ShootCan(Program&, const Script::Step& step) {
    Ref<Can> can = FindFirst<Can>();
    co_await FireAt(step, can ? Ref(can->transform) : nullptr);
}

[[maybe_unused]] const bool areBattleStepsRegistered =
    Script::Register("battle", 1, StartBattle) &&
    Script::Register("shoot-can", Script::kNoArguments, ShootCan);

} // namespace

Routine FireAt(const Script::Step& step, Ref<Transform> target) {
    Ref<Role> hunter = Player::player->role;
    if (!hunter || !hunter->gun || !target) throw ScriptError(step.where + ": there is nothing to shoot");
    hunter->gun->OpenScope(12);
    // The hunter or the target may disappear meanwhile, or a cut scene may begin after the last shot.
    const auto isInterrupted = [hunter, target] {
        return !hunter || !hunter->gun || !target || FindFirst<AnimatorObject>();
    };
    co_await Script::KeepTrying(step, [hunter, isInterrupted] {
        return isInterrupted() || hunter->ContainBuff(BuffID::GunAim) ? "" : "the scope doesn't open";
    });
    co_await RealSeconds(0.5f);
    if (isInterrupted()) co_return;
    const Camera& camera = *hunter->camera->environCamera->camera;
    Hunt().BulletStartPos = Vector2(camera.WorldToScreen(target->Position()));
    hunter->gun->Fire(Hunt().BulletStartPos);
}

} // namespace proving
