// Ends a match: shows its result and returns to the main screen.
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/battle/HuntHud.h"
#include "game/battle/Settlement.h"
#include "game/core/EventCenter.h"
#include "game/core/WinName.h"
#include "game/duel/match/HuntMatch.h"
#include "game/player/HunterGuideSystam.h"
#include "game/ui/windows/UIController.h"

namespace game {

// ---- The result ----

void HuntMatch::OnTaskResult(const std::vector<HuntRoundInfo>& rounds) {
    turnSetupRoutine_.Stop();
    huntController_.TellAll(&IBattleCtrl::OnTaskResult, true);
    if (!IsTutorial()) SettleMatch(rounds);
    Run(DelayWinResult(rounds));
    // Raised last: the match is settled by now, and its result is on the screen.
    EventCenter::Dispatch(ConstKey::Event_BattleResult, true, static_cast<int>(CurLevelInfo->ID));
}

// Shows the result, and freezes the game behind it after three seconds. In the tutorial, the player has seen
// the result already, so this returns to the main screen at once.
Routine HuntMatch::DelayWinResult(const std::vector<HuntRoundInfo>& rounds) {
    auto hud = UIController::Instance().GetView<HuntHud>(WinName::HudUI);
    if (hud && !IsTutorial())
        hud->ShowBattleEndPanel(rounds, UIExitBattle);
    else
        UIExitBattle();
    co_await RealSeconds(3);
    huntController_.clock->FreezeEnvironment(0);
    huntController_.animals->FreezeAllAIPuppet();
}

// ---- The way back ----

void HuntMatch::UIExitBattle() {
    HuntMatch* match = Hunt().match_.get();
    if (match && !std::exchange(match->isLeaving_, true))
        StartOnRoot(Hunt().ReturnToMainScreen(match->CurLevelInfo, OutGameStation::Break));
}

} // namespace game
