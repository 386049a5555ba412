#include "engine/ui/layout/LineGroup.h"

#include <algorithm>

#include "engine/ui/layout/HorizontalGroup.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/layout/VerticalGroup.h"

namespace engine {

REGISTER_COMPONENT(HorizontalGroup)
REGISTER_COMPONENT(VerticalGroup)

// Returns the sizes that an item asks for. An item that the group doesn't control asks for its current size.
LayoutSizes LineGroup::RequestedSizes(RectTransform& item, int axis) const {
    bool controlsSize = axis == 0 ? controlsWidth : controlsHeight,
         expandsSize = axis == 0 ? expandsWidth : expandsHeight;
    LayoutSizes requestedSizes;
    if (controlsSize) {
        requestedSizes = Layout::RequestedSizes(item, axis);
        if (expandsSize) requestedSizes.flexible = std::max(requestedSizes.flexible, 1.0f);
    } else {
        requestedSizes.minimum = requestedSizes.preferred = item.Size()[axis];
        requestedSizes.flexible = expandsSize ? 1.0f : 0.0f;
    }
    return requestedSizes;
}

LayoutSizes LineGroup::Sizes(int axis) {
    LayoutSizes groupSizes{0, 0, 0};
    std::vector<RectTransform*> items = Items();
    for (RectTransform* item : items) {
        LayoutSizes itemSizes = RequestedSizes(*item, axis);
        if (axis == LineAxis()) {
            groupSizes.minimum += itemSizes.minimum;
            groupSizes.preferred += itemSizes.preferred;
            groupSizes.flexible += itemSizes.flexible;
        } else {
            groupSizes.minimum = std::max(groupSizes.minimum, itemSizes.minimum);
            groupSizes.preferred = std::max(groupSizes.preferred, itemSizes.preferred);
            groupSizes.flexible = std::max(groupSizes.flexible, itemSizes.flexible);
        }
    }
    float paddingAndSpacing = PaddingSum(axis);
    if (axis == LineAxis() && !items.empty())
        paddingAndSpacing += spacing * static_cast<float>(items.size() - 1);
    groupSizes.minimum += paddingAndSpacing;
    groupSizes.preferred += paddingAndSpacing;
    return groupSizes;
}

void LineGroup::Arrange(int axis) {
    std::vector<RectTransform*> items = Items();
    if (items.empty()) return;
    bool controlsSize = axis == 0 ? controlsWidth : controlsHeight;
    float availableLength = RectOf(object)->Size()[axis] - PaddingSum(axis);

    if (axis != LineAxis()) {
        for (RectTransform* item : items) {
            LayoutSizes requestedSizes = RequestedSizes(*item, axis);
            float length = controlsSize
                               ? std::clamp(availableLength, requestedSizes.minimum,
                                            std::max(requestedSizes.minimum, requestedSizes.flexible > 0
                                                                                 ? availableLength
                                                                                 : requestedSizes.preferred))
                               : requestedSizes.preferred;
            PlaceItem(*item, axis, StartPadding(axis) + (availableLength - length) * AlignmentFraction(axis),
                      length);
        }
        return;
    }

    std::vector<LayoutSizes> requestedSizes;
    float minimumSum = 0, preferredSum = 0, flexibleSum = 0;
    for (RectTransform* item : items) {
        requestedSizes.push_back(RequestedSizes(*item, axis));
        minimumSum += requestedSizes.back().minimum;
        preferredSum += requestedSizes.back().preferred;
        flexibleSum += requestedSizes.back().flexible;
    }
    availableLength -= spacing * static_cast<float>(items.size() - 1);
    // With too little room, all items shrink by the same share of the difference between their preferred and
    // their minimum size. Spare room is divided by their flexible sizes.
    float preferredFraction =
        preferredSum > minimumSum
            ? std::clamp((availableLength - minimumSum) / (preferredSum - minimumSum), 0.0f, 1.0f)
            : 1;
    float spareLength = std::max(availableLength - preferredSum, 0.0f);
    float usedLength = minimumSum + (preferredSum - minimumSum) * preferredFraction;
    float itemStart =
        StartPadding(axis) + (flexibleSum > 0 ? 0 : (availableLength - usedLength) * AlignmentFraction(axis));
    for (size_t i = 0; i < items.size(); ++i) {
        size_t itemIndex = reversed ? items.size() - 1 - i : i;
        const LayoutSizes& itemSizes = requestedSizes[itemIndex];
        float length = itemSizes.minimum + (itemSizes.preferred - itemSizes.minimum) * preferredFraction;
        float spareShare = flexibleSum > 0 ? spareLength * itemSizes.flexible / flexibleSum : 0;
        if (controlsSize) {
            length += spareShare;
            PlaceItem(*items[itemIndex], axis, itemStart, length);
        } else { // keeps its size, and is aligned within its share of the room
            PlaceItem(*items[itemIndex], axis, itemStart + spareShare * AlignmentFraction(axis), length);
            length += spareShare;
        }
        itemStart += length + spacing;
    }
}

void LineGroup::AddTo(ChangeHash& hash) const {
    LayoutGroup::AddTo(hash);
    hash.Add(spacing);
    hash.Add(uint64_t{controlsWidth} | controlsHeight << 1 | expandsWidth << 2 | expandsHeight << 3 |
             reversed << 4);
}

} // namespace engine
