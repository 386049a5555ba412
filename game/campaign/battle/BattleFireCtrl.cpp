#include "game/campaign/battle/BattleFireCtrl.h"

#include "game/campaign/aim/DragAim.h"
#include "game/campaign/aim/DragCtrl.h"

namespace game {

void BattleFireCtrl::RegisterPlayerScroll() {
    if (auto* aim = BattleController::Instance().GetCtrl<DragAim>())
        RegisterScroll([aim](Vector3 drag) { aim->RotateRole(drag); },
                       [aim](Vector2 at) { aim->OnScrollDragUp(at); });
}

void BattleFireCtrl::OnNextEvent(const NodeInfo*, const NodeInfo&) {
    if (auto* field = BattleController::Instance().GetCtrl<DragCtrl>())
        field->RegisterScroll(
            [this](Vector3 drag) {
                if (scrollDragEvent) scrollDragEvent(drag);
            },
            [this](Vector2 at) {
                if (scrollDragUpEvent) scrollDragUpEvent(at);
            });
    SwitchMutePlayerFire(mutePlayerFire_);
}

} // namespace game
