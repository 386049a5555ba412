#include "engine/ui/layout/LayoutGroup.h"

#include "engine/scene/SceneObject.h"

namespace engine {

std::vector<RectTransform*> LayoutGroup::Items() const {
    std::vector<RectTransform*> items;
    for (const SceneObject* child : object->Children()) {
        RectTransform* rect = child->ActiveSelf() ? RectOf(child) : nullptr;
        if (!rect) continue;
        auto element = child->Get<LayoutElement>();
        if (!element || !element->ignored || !element->Enabled()) items.push_back(rect);
    }
    return items;
}

void LayoutGroup::AddTo(ChangeHash& hash) const {
    hash.Add(padding);
    hash.Add(static_cast<uint64_t>(alignment));
}

float LayoutGroup::AlignmentFraction(int axis) const {
    int alignmentIndex = static_cast<int>(alignment);
    return static_cast<float>(axis == 0 ? alignmentIndex % 3 : alignmentIndex / 3) * 0.5f;
}

void LayoutGroup::PlaceItem(RectTransform& item, int axis, float start, float length) const {
    Vector2 anchorMin = item.AnchorMin(), anchorMax = item.AnchorMax(), size = item.Size(),
            position = item.AnchoredPosition();
    if (length < 0) length = size[axis];
    anchorMin[axis] = anchorMax[axis] = axis == 0 ? 0 : 1;
    item.SetAnchors(anchorMin, anchorMax);
    Vector2 sizeDelta = item.SizeDelta();
    sizeDelta[axis] = length;
    item.SetSizeDelta(sizeDelta);
    float pivot = item.Pivot()[axis];
    position[axis] = axis == 0 ? start + length * pivot : -start - length * (1 - pivot);
    item.SetAnchoredPosition(position);
}

} // namespace engine
