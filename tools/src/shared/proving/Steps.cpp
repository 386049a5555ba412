#include "tools/src/shared/proving/Steps.h"

#include "game/battle/BattleHuntController.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/world/ChapterController.h"
#include "tools/src/shared/MainScreen.h"
#include "tools/src/shared/RealGame.h"

using namespace engine;
using namespace game;

namespace proving {

Routine Arrive(const Script::Step& step) {
    auto rests = [] { return RealGame::IsAtRest() ? "" : "the game doesn't come to rest"; };
    co_await Script::Patiently(step, rests);
    if (CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd) co_return;
    ToMainScreen();
    co_await NextFrame();
    co_await Script::Patiently(step, rests);
}

namespace {

Mission& FindMission(const Script::Step& step) {
    if (auto mission = ChapterController::Instance().FindMission(kMission)) return *mission;
    throw ScriptError(step.where + ": the proving package isn't open");
}

Routine Duel(Program&, const Script::Step& step) {
    co_await Arrive(step);
    Mission& mission = FindMission(step);
    Hunt().InitHuntingGround(Row<HuntingGround>(1));
    Hunt().SetHunterRobot();
    if (Hunt().HunterRobot) Hunt().HunterRobot->AimsHimself = true;
    Hunt().IsPlayerRound = true;
    Hunt().EnterBattle(mission);
}

[[maybe_unused]] const bool known = Script::Register("duel", Script::kAlone, Duel);

} // namespace

} // namespace proving
