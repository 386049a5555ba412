#include "game/campaign/aim/DragCtrl.h"

#include "game/campaign/aim/DragAim.h"

namespace game {

void DragCtrl::RegisterScroll(OnDrag onDrag, OnUp onUp) {
    scrollDragEvent = std::move(onDrag);
    scrollDragUpEvent = std::move(onUp);
}

void DragCtrl::ScrollDrag(Vector3 drag) const {
    if (CanOperate && scrollDragEvent) scrollDragEvent(drag);
}
void DragCtrl::ScrollDragUp(Vector2 delta) const {
    if (CanOperate && scrollDragUpEvent) scrollDragUpEvent(delta);
}

void DragCtrl::OnNextEvent(const NodeInfo*, const NodeInfo&) {
    auto* aim = BattleController::Instance().GetCtrl<DragAim>();
    if (!aim) return;
    aim->SwitchCanBeControl(false);
    RegisterScroll([aim](Vector3 drag) { aim->RotateRole(drag); },
                   [aim](Vector2 delta) { aim->OnScrollDragUp(delta); });
}

void DragCtrl::OnExit(OutGameStation station) {
    UnRegisterScroll();
    BattleHuntUICtrl::OnExit(station);
}

} // namespace game
