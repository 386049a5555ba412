#include "tools/src/shared/proving/Steps.h"

#include "game/battle/BattleHuntController.h"
#include "game/campaign/battle/CommandExhibitionUI.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/battle/WaysIn.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/duel/hunter/Hunter.h"
#include "game/ui/windows/UIController.h"
#include "game/world/ChapterController.h"
#include "tools/src/shared/MainScreen.h"
#include "tools/src/shared/RealGame.h"

using namespace engine;
using namespace game;

namespace proving {

Routine EndBattleAndTutorial(const Script::Step& step) {
    MissionBattle& battle = MissionBattle::Instance();
    battle.ExitBattle(OutGameStation::Break); // from an earlier step
    co_await Script::KeepTrying(step,
                                [&battle] { return battle.Node() ? "the last battle doesn't end" : ""; });
    auto whyNotAtRest = [] { return RealGame::IsAtRest() ? "" : "the game doesn't come to rest"; };
    co_await Script::KeepTrying(step, whyNotAtRest);
    if (CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd) co_return;
    ToMainScreen();
    co_await NextFrame();
    co_await Script::KeepTrying(step, whyNotAtRest);
}

namespace {

void PrepareDuel() {
    Hunt().InitHuntingGround(Row<HuntingGround>(1));
    Hunt().SetHunterRobot();
    Hunt().IsPlayerRound = true;
}

Routine WaitUntilHunterCanAim(const Script::Step& step) {
    co_await Script::KeepTrying(step, Hunter::WhyItCantAim);
}

Routine StartDuel(Program&, const Script::Step& step) {
    co_await EndBattleAndTutorial(step);
    PrepareDuel();
    if (Hunt().HunterRobot) Hunt().HunterRobot->AimsWithoutRecording = true;
    EnterBattle();
    co_await WaitUntilHunterCanAim(step);
}

Routine StartDuelOnGround(Program&, const Script::Step& step) {
    co_await EndBattleAndTutorial(step);
    const auto ground = Row<HuntingGround>(static_cast<int>(step.numbers[0]));
    if (!ground) throw ScriptError(step.where + ": there is no such ground");
    PrepareDuel();
    EnterBattle(*ground);
    co_await WaitUntilHunterCanAim(step);
}

Routine OpenMissionBriefing(Program&, const Script::Step& step) {
    co_await EndBattleAndTutorial(step);
    ChapterController& chapters = ChapterController::Instance();
    Mission* mission = chapters.FindMission(kProvingMissionID);
    if (!mission) throw ScriptError(step.where + ": the proving package isn't open");
    chapters.SelectChapter(mission->chapter.chapterID, true);
    chapters.SelectMode(mission->modeType);
    chapters.SelectMission(mission);
    SwitchToCommandExhibitionUI();
    co_await Script::KeepTrying(step, [] {
        const UIModel* window = UIController::Instance().currentUI();
        return window && window->winName() == WinName::CommandExhibitionUI && RealGame::IsAtRest()
                   ? ""
                   : "the window doesn't open";
    });
}

[[maybe_unused]] const bool areDuelStepsRegistered =
    Script::Register("duel", Script::kNoArguments, StartDuel) &&
    Script::Register("ground", 1, StartDuelOnGround) &&
    Script::Register("orders", Script::kNoArguments, OpenMissionBriefing);

} // namespace

} // namespace proving
