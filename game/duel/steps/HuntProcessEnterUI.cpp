// Shows the animals of the match and who begins. New players read how to shoot instead.
#include "game/core/WinName.h"
#include "game/duel/steps/Steps.h"
#include "game/gun/Role.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/Player.h"
#include "game/ui/windows/UIController.h"

namespace game {

Routine HuntProcessEnterUI(HuntMatch& match, const NodeInfo&, E_RunPlace turnPosition) {
    if (!IsFirstTurn(turnPosition)) co_return;
    match.TurnOrderDecision.Reset();
    UIController::Instance().PopupWin(IsTutorial() ? WinName::HunterGuideInBattle
                                                   : WinName::HuntUI_GameTipsPanel);
    co_await match.TurnOrderDecision;
    Player::player->role->camera->playerCamera->camera->SetEnabled(true);
}

} // namespace game
