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
    bool controls = axis == 0 ? controlsWidth : controlsHeight,
         expands = axis == 0 ? expandsWidth : expandsHeight;
    LayoutSizes sizes;
    if (controls) {
        sizes = Layout::RequestedSizes(item, axis);
        if (expands) sizes.flexible = std::max(sizes.flexible, 1.0f);
    } else {
        sizes.minimum = sizes.preferred = item.Size()[axis];
        sizes.flexible = expands ? 1.0f : 0.0f;
    }
    return sizes;
}

LayoutSizes LineGroup::Sizes(int axis) {
    LayoutSizes sum{0, 0, 0};
    std::vector<RectTransform*> items = Items();
    for (RectTransform* item : items) {
        LayoutSizes each = RequestedSizes(*item, axis);
        if (axis == Along()) {
            sum.minimum += each.minimum;
            sum.preferred += each.preferred;
            sum.flexible += each.flexible;
        } else {
            sum.minimum = std::max(sum.minimum, each.minimum);
            sum.preferred = std::max(sum.preferred, each.preferred);
            sum.flexible = std::max(sum.flexible, each.flexible);
        }
    }
    float around = Paddings(axis);
    if (axis == Along() && !items.empty()) around += spacing * static_cast<float>(items.size() - 1);
    sum.minimum += around;
    sum.preferred += around;
    return sum;
}

void LineGroup::Arrange(int axis) {
    std::vector<RectTransform*> items = Items();
    if (items.empty()) return;
    bool controls = axis == 0 ? controlsWidth : controlsHeight;
    float room = RectOf(object)->Size()[axis] - Paddings(axis);

    if (axis != Along()) {
        for (RectTransform* item : items) {
            LayoutSizes asked = RequestedSizes(*item, axis);
            float length =
                controls ? std::clamp(room, asked.minimum,
                                      std::max(asked.minimum, asked.flexible > 0 ? room : asked.preferred))
                         : asked.preferred;
            Put(*item, axis, Before(axis) + (room - length) * Share(axis), length);
        }
        return;
    }

    std::vector<LayoutSizes> asked;
    float minimum = 0, preferred = 0, flexible = 0;
    for (RectTransform* item : items) {
        asked.push_back(RequestedSizes(*item, axis));
        minimum += asked.back().minimum;
        preferred += asked.back().preferred;
        flexible += asked.back().flexible;
    }
    room -= spacing * static_cast<float>(items.size() - 1);
    // With too little room, all items shrink by the same share of the difference between their preferred and
    // their minimum size. Spare room is divided by their flexible sizes.
    float shrunk = preferred > minimum ? std::clamp((room - minimum) / (preferred - minimum), 0.0f, 1.0f) : 1;
    float spare = std::max(room - preferred, 0.0f);
    float used = minimum + (preferred - minimum) * shrunk;
    float at = Before(axis) + (flexible > 0 ? 0 : (room - used) * Share(axis));
    for (size_t i = 0; i < items.size(); ++i) {
        size_t index = reversed ? items.size() - 1 - i : i;
        const LayoutSizes& wish = asked[index];
        float length = wish.minimum + (wish.preferred - wish.minimum) * shrunk;
        float share = flexible > 0 ? spare * wish.flexible / flexible : 0;
        if (controls) {
            length += share;
            Put(*items[index], axis, at, length);
        } else { // keeps its size, and is aligned within its share of the room
            Put(*items[index], axis, at + share * Share(axis), length);
            length += share;
        }
        at += length + spacing;
    }
}

void LineGroup::AddTo(Stamp& stamp) const {
    LayoutGroup::AddTo(stamp);
    stamp.Add(spacing);
    stamp.Add(uint64_t{controlsWidth} | controlsHeight << 1 | expandsWidth << 2 | expandsHeight << 3 |
              reversed << 4);
}

} // namespace engine
