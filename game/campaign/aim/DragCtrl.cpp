#include "game/campaign/aim/DragCtrl.h"

#include "game/campaign/aim/DragAim.h"

namespace game {

void DragCtrl::RegisterScroll(OnDrag drag, OnUp up) {
    scrollDragEvent = std::move(drag);
    scrollDragUpEvent = std::move(up);
}

void DragCtrl::ScrollDrag(Vector3 drag) const {
    if (CanOperate && scrollDragEvent) scrollDragEvent(drag);
}
void DragCtrl::ScrollDragUp(Vector2 at) const {
    if (CanOperate && scrollDragUpEvent) scrollDragUpEvent(at);
}

void DragCtrl::OnNextEvent(const NodeInfo*, const NodeInfo&) {
    auto* aim = BattleController::Instance().GetCtrl<DragAim>();
    if (!aim) return;
    aim->SwitchCanBeControl(false);
    RegisterScroll([aim](Vector3 drag) { aim->RotateRole(drag); },
                   [aim](Vector2 at) { aim->OnScrollDragUp(at); });
}

void DragCtrl::OnExit(OutGameStation station) {
    UnRegisterScroll();
    BattleHuntUICtrl::OnExit(station);
}

} // namespace game
