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
    auto* dragAim = BattleController::Instance().GetCtrl<DragAim>();
    if (!dragAim) return;
    dragAim->SwitchCanBeControl(false);
    RegisterScroll([dragAim](Vector3 drag) { dragAim->RotateRole(drag); },
                   [dragAim](Vector2 delta) { dragAim->OnScrollDragUp(delta); });
}

void DragCtrl::OnExit(OutGameStation exitReason) {
    UnRegisterScroll();
    BattleHuntUICtrl::OnExit(exitReason);
}

} // namespace game
