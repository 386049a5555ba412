#include "game/campaign/battle/BattleFireCtrl.h"

#include "game/campaign/aim/DragAim.h"
#include "game/campaign/aim/DragCtrl.h"

namespace game {

void BattleFireCtrl::RegisterPlayerScroll() {
    if (auto* dragAim = BattleController::Instance().GetCtrl<DragAim>())
        RegisterScroll([dragAim](Vector3 drag) { dragAim->RotateRole(drag); },
                       [dragAim](Vector2 delta) { dragAim->OnScrollDragUp(delta); });
}

void BattleFireCtrl::OnNextEvent(const NodeInfo*, const NodeInfo&) {
    if (auto* dragCtrl = BattleController::Instance().GetCtrl<DragCtrl>())
        dragCtrl->RegisterScroll(
            [this](Vector3 drag) {
                if (scrollDragEvent) scrollDragEvent(drag);
            },
            [this](Vector2 delta) {
                if (scrollDragUpEvent) scrollDragUpEvent(delta);
            });
    SwitchMutePlayerFire(isFireForbidden_);
}

} // namespace game
