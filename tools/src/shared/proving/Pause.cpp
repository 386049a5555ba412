// A battle of any kind stands still for a while, or its node begins anew.
#include "game/battle/BattleController.h"
#include "game/campaign/battle/MissionBattle.h"
#include "tools/src/shared/proving/Steps.h"

using namespace engine;
using namespace game;

namespace proving {

namespace {

Routine Rest(Program&, const Script::Step& step) {
    BattleControllerBase* battle = BattleController::Instance().CurrentController;
    if (!battle) throw ScriptError(step.where + ": there is no battle");
    battle->TellAll(&IBattleCtrl::OnPause);
    co_await RealSeconds(static_cast<float>(step.numbers[0]));
    battle->TellAll(&IBattleCtrl::OnContinue);
}

Routine Restart(Program&, const Script::Step& step) {
    MissionBattle& battle = MissionBattle::Instance();
    if (!battle.Node()) throw ScriptError(step.where + ": there is no node");
    battle.Restart();
    co_await Script::Patiently(
        step, [&battle] { return battle.CurBattleTaskInfo() ? "" : "the node isn't set up"; });
}

[[maybe_unused]] const bool known =
    Script::Register("rest", 1, Rest) && Script::Register("restart", Script::kAlone, Restart);

} // namespace

} // namespace proving
