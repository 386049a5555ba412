#include "game/ui/widgets/UIScrollBase.h"

#include <algorithm>

namespace game {

REGISTER_COMPONENT(UIScrollBase)

// Runs a copy of the list, because a handler may clear it.
template <class Chain, class... Values>
void UIScrollBase::Run(const Chain& chain, Values... values) {
    const Chain copy = chain;
    for (const auto& call : copy) Guarded("a drag's handler", this, [&] { call(values...); });
}

bool UIScrollBase::IsOwn(const PointerEvent& event) const {
    return std::ranges::find(pointerIds, event.finger) != pointerIds.end();
}

void UIScrollBase::OnPointerDown(PointerEvent& event) {
    if (!IsOwn(event)) pointerIds.push_back(event.finger);
    Run(onDragPrepare, event.position);
    OnPointDown.Raise(event);
}

void UIScrollBase::OnDrag(PointerEvent& event) {
    if (IsOwn(event)) Run(onDrag, event.position, event.delta, 0.0f);
    OnDragAction.Raise(event);
}

void UIScrollBase::OnEndDrag(PointerEvent& event) {
    if (std::erase(pointerIds, event.finger)) Run(onDragUp, event.position, event.delta);
}

// Keeps the ID of a finger that ends a drag here, because `OnEndDrag` is called next and needs the ID.
void UIScrollBase::OnPointerUp(PointerEvent& event) {
    if (!event.dragging || event.dragged.Get() != object) std::erase(pointerIds, event.finger);
    OnPointUp.Raise(event);
}

} // namespace game
