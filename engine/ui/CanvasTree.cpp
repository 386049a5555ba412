#include "engine/ui/CanvasTree.h"

#include <unordered_map>

#include "engine/scene/SceneObject.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/SpriteMask.h"
#include "engine/ui/controls/Control.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "engine/ui/layout/SizeFitter.h"

namespace engine {

namespace {

enum Kind : uint8_t {
    None,
    IsGraphic,
    IsGroup,
    IsControl,
    IsRectMask,
    IsSpriteMask,
    IsLayout,
    IsFitter,
    IsElement,
    IsFilter
};

// Returns what kind of component it is. Keeps the answer for each class, because the casts are slow.
Kind KindOf(Component& component) {
    static std::unordered_map<const ComponentType*, Kind> known;
    auto [place, isNew] = known.try_emplace(&component.ClassInfo(), None);
    if (!isNew) return place->second;
    auto is = [&]<class T>(T*) { return dynamic_cast<T*>(&component) != nullptr; };
    Kind kind = is((Graphic*)nullptr)         ? IsGraphic
                : is((CanvasGroup*)nullptr)   ? IsGroup
                : is((Control*)nullptr)       ? IsControl
                : is((RectMask*)nullptr)      ? IsRectMask
                : is((SpriteMask*)nullptr)    ? IsSpriteMask
                : is((LayoutGroup*)nullptr)   ? IsLayout
                : is((SizeFitter*)nullptr)    ? IsFitter
                : is((LayoutElement*)nullptr) ? IsElement
                : is((TouchFilter*)nullptr)   ? IsFilter
                                              : None;
    return place->second = kind;
}

void Add(SceneObject& object, int parent, std::vector<CanvasNode>& nodes) {
    auto place = nodes.size();
    CanvasNode node{&object, RectOf(&object), parent};
    for (const auto& component : object.Components()) {
        switch (KindOf(*component)) {
        case None: break;
        case IsGraphic:
            node.graphic = static_cast<Graphic*>(component.get());
            node.source = dynamic_cast<LayoutSource*>(component.get());
            break;
        case IsGroup: node.group = static_cast<CanvasGroup*>(component.get()); break;
        case IsControl: node.control = static_cast<Control*>(component.get()); break;
        case IsRectMask: node.rectMask = static_cast<RectMask*>(component.get()); break;
        case IsSpriteMask: node.spriteMask = static_cast<SpriteMask*>(component.get()); break;
        case IsLayout: node.layout = static_cast<LayoutGroup*>(component.get()); break;
        case IsFitter: node.fitter = static_cast<SizeFitter*>(component.get()); break;
        case IsElement: node.element = static_cast<LayoutElement*>(component.get()); break;
        case IsFilter: node.filters = true; break;
        }
    }
    nodes.push_back(node);
    for (SceneObject* child : object.Children())
        if (child->ActiveSelf()) Add(*child, static_cast<int>(place), nodes);
    nodes[place].end = static_cast<int>(nodes.size());
}

} // namespace

void CanvasTree::Gather(SceneObject& root, std::vector<CanvasNode>& nodes) {
    nodes.clear();
    Add(root, -1, nodes);
}

const std::vector<CanvasNode>& CanvasTree::Nodes(const SceneObject& root) {
    if (version_ != root.TreeVersion()) {
        Gather(const_cast<SceneObject&>(root), nodes_);
        version_ = root.TreeVersion();
    }
    return nodes_;
}

} // namespace engine
