#include "game/ui/widgets/UIScrollBase.h"

#include <algorithm>

namespace game {

REGISTER_COMPONENT(UIScrollBase)

// Runs a copy of the list, because a handler may clear it.
template <class Handlers, class... Values>
void UIScrollBase::RunHandlers(const Handlers& handlers, Values... values) {
    const Handlers copy = handlers;
    for (const auto& handler : copy) Guarded("a drag's handler", this, [&] { handler(values...); });
}

bool UIScrollBase::IsOwnFinger(const PointerEvent& event) const {
    return std::ranges::find(pointerIds, event.finger) != pointerIds.end();
}

void UIScrollBase::OnPointerDown(PointerEvent& event) {
    if (!IsOwnFinger(event)) pointerIds.push_back(event.finger);
    RunHandlers(onDragPrepare, event.position);
    OnPointDown.Raise(event);
}

void UIScrollBase::OnDrag(PointerEvent& event) {
    if (IsOwnFinger(event)) RunHandlers(onDrag, event.position, event.delta, 0.0f);
    OnDragAction.Raise(event);
}

void UIScrollBase::OnEndDrag(PointerEvent& event) {
    if (std::erase(pointerIds, event.finger)) RunHandlers(onDragUp, event.position, event.delta);
}

// Keeps the ID of a finger that ends a drag here, because `OnEndDrag` is called next and needs the ID.
void UIScrollBase::OnPointerUp(PointerEvent& event) {
    if (!event.dragging || event.dragged.Get() != object) std::erase(pointerIds, event.finger);
    OnPointUp.Raise(event);
}

} // namespace game
