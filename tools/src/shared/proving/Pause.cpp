// Script steps that pause a battle of any kind for a while, or restart it: a single-player battle from its
// current node, a duel from its beginning.
#include "game/battle/BattlePlayerCtrl.h"
#include "game/campaign/battle/MissionBattle.h"
#include "tools/src/shared/proving/Steps.h"

using namespace engine;
using namespace game;

namespace proving {

namespace {

Routine PauseBattle(Program&, const Script::Step& step) {
    BattleControllerBase& battle = Battle();
    if (!battle.clock) throw ScriptError(step.where + ": there is no battle");
    battle.Pause();
    co_await RealSeconds(static_cast<float>(step.numbers[0]));
    battle.Continue();
}

Routine RestartBattle(Program&, const Script::Step& step) {
    BattleControllerBase& battle = Battle();
    if (!battle.clock) throw ScriptError(step.where + ": there is no battle");
    battle.Restart();
    co_await Script::KeepTrying(step, [&battle] {
        const MissionBattle& missionBattle = MissionBattle::Instance();
        const auto* hunter = battle.player;
        const bool isNodeSetUp = !missionBattle.Node() || missionBattle.CurBattleTaskInfo();
        return isNodeSetUp && hunter && hunter->canBeControl ? "" : "the battle doesn't restart";
    });
}

[[maybe_unused]] const bool arePauseStepsRegistered =
    Script::Register("rest", 1, PauseBattle) &&
    Script::Register("restart", Script::kNoArguments, RestartBattle);

} // namespace

} // namespace proving
