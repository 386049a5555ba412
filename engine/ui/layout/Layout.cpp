#include "engine/ui/layout/Layout.h"

#include <algorithm>
#include <cstring>

#include "engine/base/Guard.h"
#include "engine/frame/Runtime.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/controls/ScrollArea.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "engine/ui/layout/SizeFitter.h"

namespace engine {

REGISTER_COMPONENT(LayoutElement)
REGISTER_COMPONENT(SizeFitter)

void LayoutElement::AddTo(ChangeHash& hash) const {
    hash.Add(Vector4(minWidth, minHeight, preferredWidth, preferredHeight));
    hash.Add(Vector2(flexibleWidth, flexibleHeight));
    hash.Add(uint64_t{ignored});
}

namespace {

// Returns a hash of everything that the layout of a canvas depends on.
ChangeHash LayoutHash(Canvas& canvas) {
    ChangeHash hash;
    hash.Add(uint64_t{canvas.TreeVersion()});
    hash.Add(RectTransform::SizeChangeCount());
    const auto& nodes = canvas.Nodes();
    for (const CanvasNode& node : nodes) {
        bool isInGroup = node.parentIndex >= 0 && nodes[static_cast<size_t>(node.parentIndex)].layout;
        if (node.layout) node.layout->AddTo(hash);
        if (node.sizeFitter)
            hash.Add(static_cast<uint64_t>(node.sizeFitter->width) * 8 +
                     static_cast<uint64_t>(node.sizeFitter->height));
        if (node.layoutElement) node.layoutElement->AddTo(hash);
        if (node.layoutSource && (isInGroup || node.sizeFitter))
            hash.Add(Vector2(node.layoutSource->Sizes(0).preferred, node.layoutSource->Sizes(1).preferred));
    }
    return hash;
}

void FitNode(const CanvasNode& node, int axis) {
    if (!node.sizeFitter || !node.sizeFitter->Enabled() || !node.rect) return;
    Fit fit = axis == 0 ? node.sizeFitter->width : node.sizeFitter->height;
    if (fit == Fit::Free) return;
    LayoutSizes requestedSizes = Layout::RequestedSizes(*node.rect, axis);
    Vector2 size = node.rect->Size();
    size[axis] = fit == Fit::Minimum ? requestedSizes.minimum
                                     : std::max(requestedSizes.minimum, requestedSizes.preferred);
    node.rect->SetSize(size);
}

void ApplyLayout(const std::vector<CanvasNode>& nodes) {
    for (int axis = 0; axis < 2; ++axis) {
        for (auto node = nodes.rbegin(); node != nodes.rend(); ++node) FitNode(*node, axis);
        for (const CanvasNode& node : nodes)
            if (node.layout && node.layout->Enabled() && node.rect)
                Guarded("layout", node.layout, [&] { node.layout->Arrange(axis); });
    }
}

} // namespace

Layout::Layout(Runtime& runtime) {
    runtime.Each(Phase::Layout, [this] { UpdateLayouts(); });
}

Layout& Layout::Current() {
    return Runtime::Current().Part<Layout>();
}

void Layout::AddScrollArea(ScrollArea& area) {
    scrollAreas_.push_back(&area);
}
void Layout::RemoveScrollArea(ScrollArea& area) {
    std::erase_if(scrollAreas_, [&](const Ref<ScrollArea>& each) { return !each || each == &area; });
}

void Layout::UpdateLayouts() {
    for (Canvas* canvas : Canvas::All()) canvas->Fit();
    for (const Ref<ScrollArea>& area : std::vector(scrollAreas_))
        if (area) Guarded("scrolling", area.Get(), [&] { area->Advance(); });
    for (Canvas* canvas : Canvas::All())
        if (ChangeHash hash = LayoutHash(*canvas); hash != canvas->lastLayoutHash) {
            ApplyLayout(canvas->Nodes());
            canvas->lastLayoutHash = LayoutHash(*canvas);
        }
}

LayoutSizes Layout::RequestedSizes(const RectTransform& node, int axis) {
    LayoutSizes requestedSizes{0, 0, 0};
    const LayoutElement* layoutElement = nullptr;
    for (const auto& component : node.object->Components()) {
        if (!component->Enabled()) continue;
        if (auto* source = dynamic_cast<LayoutSource*>(component.get())) {
            LayoutSizes sourceSizes = source->Sizes(axis);
            requestedSizes.minimum = std::max(requestedSizes.minimum, sourceSizes.minimum);
            requestedSizes.preferred = std::max(requestedSizes.preferred, sourceSizes.preferred);
            requestedSizes.flexible = std::max(requestedSizes.flexible, sourceSizes.flexible);
        } else if (auto* element = dynamic_cast<LayoutElement*>(component.get())) {
            layoutElement = element;
        }
    }
    if (layoutElement) {
        float minimum = axis == 0 ? layoutElement->minWidth : layoutElement->minHeight;
        float preferred = axis == 0 ? layoutElement->preferredWidth : layoutElement->preferredHeight;
        float flexible = axis == 0 ? layoutElement->flexibleWidth : layoutElement->flexibleHeight;
        if (minimum >= 0) requestedSizes.minimum = minimum;
        if (preferred >= 0) requestedSizes.preferred = preferred;
        if (flexible >= 0) requestedSizes.flexible = flexible;
    }
    requestedSizes.preferred = std::max(requestedSizes.preferred, requestedSizes.minimum);
    return requestedSizes;
}

void RebuildNow(RectTransform& node) {
    std::vector<CanvasNode> nodes;
    CanvasTree::Gather(*node.object, nodes);
    ApplyLayout(nodes);
}

} // namespace engine
