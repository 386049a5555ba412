#include "game/battle/BattleHuntUICtrl.h"

#include "engine/ui/EventSystem.h"
#include "game/battle/Kept.h"
#include "game/core/WinName.h"
#include "game/ui/windows/UIController.h"

namespace game {

namespace {
constexpr float kAimDragThreshold = 1; // pixels until a touch counts as a drag
}

void BattleHuntUICtrl::BattlePrepare() {
    UIController::Instance().SwichUIGameStation(GameStation::Battle);
    IsShieldChat = kRivalMaySpeak;
}

void BattleHuntUICtrl::OnRestart(const LevelInfo&) {
    UIController::Instance().CloseAllShownWin(false);
    EventSystem::Current().dragThreshold = kAimDragThreshold;
}

void BattleHuntUICtrl::OnExit(OutGameStation) {
    EventSystem::Current().dragThreshold = EventSystem::kClickTolerance;
    UIController::Instance().UnLoadUI(WinName::HudUI); // the next battle makes a new one
}

} // namespace game
