#include "game/ui/widgets/UIDrage.h"

#include "engine/scene/SceneObject.h"
#include "game/ui/screen/RootCanvas.h"

namespace game {

REGISTER_COMPONENT(UIDrage)
REGISTER_COMPONENT(UIDrage1)
REGISTER_COMPONENT(DragPos)

void UIDrage::OnBeginDrag(PointerEvent& event) {
    m_offset = m_isPrecision ? Vector2(transform->Position()) - event.OnCanvas() : Vector2(0);
    onTaken.Raise(*this);
    SetDragRange();
    SetDraggedPosition(event);
}

void UIDrage::OnEndDrag(PointerEvent& event) {
    SetDraggedPosition(event);
    onDropped.Raise(*this);
}

std::pair<Vector2, Vector2> UIDrage::PositionLimits(const RectTransform& rect, Vector2 size) {
    const Vector2 canvasSize = RootCanvas::Instance()->CurrentCanvas->Size(),
                  halfRange = (canvasSize - size) / 2.0f,
                  centre = canvasSize * (Vector2(0.5f) - rect.AnchorMin());
    return {centre - halfRange, centre + halfRange};
}

// Only sets limits on axes where the node is anchored to an edge or to the middle. Others keep theirs.
void UIDrage::SetDragRange() {
    const RectTransform& rect = *RectOf(object);
    const Vector2 anchor = rect.AnchorMin();
    // Uses the vertical scale, because the horizontal one is negative if the control is mirrored.
    Vector2 controlSize = object->Child("select")->Get<RectTransform>()->Size() * transform->LocalScale().y;
    const auto [minPosition, maxPosition] = PositionLimits(rect, controlSize);
    for (int axis : {0, 1}) {
        if (anchor[axis] != 0 && anchor[axis] != 0.5f && anchor[axis] != 1) continue;
        minPosition_[axis] = minPosition[axis];
        maxPosition_[axis] = maxPosition[axis];
    }
}

void UIDrage1::SetDragRange() {
    maxPosition_ = (RootCanvas::Instance()->CurrentCanvas->Size() - Vector2(1006, 528)) / 2.0f;
    minPosition_ = Vector2(0, 70) - maxPosition_;
}

void UIDrage::SetDraggedPosition(const PointerEvent& event) {
    transform->SetPosition(Vector3(event.OnCanvas() + m_offset, transform->Position().z));
    RectTransform& rect = *RectOf(object);
    rect.SetAnchoredPosition(glm::clamp(rect.AnchoredPosition(), minPosition_, maxPosition_));
    onMoved.Raise(*this);
}

} // namespace game
