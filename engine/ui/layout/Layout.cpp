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

void LayoutElement::AddTo(Stamp& stamp) const {
    stamp.Add(Vector4(minWidth, minHeight, preferredWidth, preferredHeight));
    stamp.Add(Vector2(flexibleWidth, flexibleHeight));
    stamp.Add(uint64_t{ignored});
}

namespace {

// Returns a stamp of everything that the layout of a canvas depends on.
Stamp StampOf(Canvas& canvas) {
    Stamp stamp;
    stamp.Add(uint64_t{canvas.TreeVersion()});
    stamp.Add(RectTransform::SizeWrites());
    const auto& nodes = canvas.Nodes();
    for (const CanvasNode& node : nodes) {
        bool isPlaced = node.parent >= 0 && nodes[static_cast<size_t>(node.parent)].layout;
        if (node.layout) node.layout->AddTo(stamp);
        if (node.fitter)
            stamp.Add(static_cast<uint64_t>(node.fitter->width) * 8 +
                      static_cast<uint64_t>(node.fitter->height));
        if (node.element) node.element->AddTo(stamp);
        if (node.source && (isPlaced || node.fitter))
            stamp.Add(Vector2(node.source->Sizes(0).preferred, node.source->Sizes(1).preferred));
    }
    return stamp;
}

void Fit(const CanvasNode& node, int axis) {
    if (!node.fitter || !node.fitter->Enabled() || !node.rect) return;
    enum Fit fit = axis == 0 ? node.fitter->width : node.fitter->height;
    if (fit == Fit::Free) return;
    LayoutSizes asked = Layout::RequestedSizes(*node.rect, axis);
    Vector2 size = node.rect->Size();
    size[axis] = fit == Fit::Minimum ? asked.minimum : std::max(asked.minimum, asked.preferred);
    node.rect->SetSize(size);
}

void Settle(const std::vector<CanvasNode>& nodes) {
    for (int axis = 0; axis < 2; ++axis) {
        for (auto node = nodes.rbegin(); node != nodes.rend(); ++node) Fit(*node, axis);
        for (const CanvasNode& node : nodes)
            if (node.layout && node.layout->Enabled() && node.rect)
                Guarded("layout", node.layout, [&] { node.layout->Arrange(axis); });
    }
}

} // namespace

Layout::Layout(Runtime& runtime) {
    runtime.Each(Phase::Layout, [this] { Run(); });
}

Layout& Layout::Current() {
    return Runtime::Current().Part<Layout>();
}

void Layout::Join(ScrollArea& area) {
    areas_.push_back(&area);
}
void Layout::Leave(ScrollArea& area) {
    std::erase_if(areas_, [&](const Ref<ScrollArea>& each) { return !each || each == &area; });
}

void Layout::Run() {
    for (Canvas* canvas : Canvas::All()) canvas->Fit();
    for (const Ref<ScrollArea>& area : std::vector(areas_))
        if (area) Guarded("scrolling", area.Get(), [&] { area->Advance(); });
    for (Canvas* canvas : Canvas::All())
        if (Stamp stamp = StampOf(*canvas); stamp != canvas->settled) {
            Settle(canvas->Nodes());
            canvas->settled = StampOf(*canvas);
        }
}

LayoutSizes Layout::RequestedSizes(const RectTransform& node, int axis) {
    LayoutSizes sizes{0, 0, 0};
    const LayoutElement* overrides = nullptr;
    for (const auto& component : node.object->Components()) {
        if (!component->Enabled()) continue;
        if (auto* source = dynamic_cast<LayoutSource*>(component.get())) {
            LayoutSizes wish = source->Sizes(axis);
            sizes.minimum = std::max(sizes.minimum, wish.minimum);
            sizes.preferred = std::max(sizes.preferred, wish.preferred);
            sizes.flexible = std::max(sizes.flexible, wish.flexible);
        } else if (auto* element = dynamic_cast<LayoutElement*>(component.get())) {
            overrides = element;
        }
    }
    if (overrides) {
        float minimum = axis == 0 ? overrides->minWidth : overrides->minHeight;
        float preferred = axis == 0 ? overrides->preferredWidth : overrides->preferredHeight;
        float flexible = axis == 0 ? overrides->flexibleWidth : overrides->flexibleHeight;
        if (minimum >= 0) sizes.minimum = minimum;
        if (preferred >= 0) sizes.preferred = preferred;
        if (flexible >= 0) sizes.flexible = flexible;
    }
    sizes.preferred = std::max(sizes.preferred, sizes.minimum);
    return sizes;
}

void RebuildNow(RectTransform& node) {
    std::vector<CanvasNode> nodes;
    CanvasTree::Gather(*node.object, nodes);
    Settle(nodes);
}

} // namespace engine
