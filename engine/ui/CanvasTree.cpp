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
    static std::unordered_map<const ComponentType*, Kind> kindsByClass;
    auto [classAndKind, isNew] = kindsByClass.try_emplace(&component.ClassInfo(), None);
    if (!isNew) return classAndKind->second;
    auto isA = [&]<class T>(T*) { return dynamic_cast<T*>(&component) != nullptr; };
    Kind kind = isA((Graphic*)nullptr)         ? IsGraphic
                : isA((CanvasGroup*)nullptr)   ? IsGroup
                : isA((Control*)nullptr)       ? IsControl
                : isA((RectMask*)nullptr)      ? IsRectMask
                : isA((SpriteMask*)nullptr)    ? IsSpriteMask
                : isA((LayoutGroup*)nullptr)   ? IsLayout
                : isA((SizeFitter*)nullptr)    ? IsFitter
                : isA((LayoutElement*)nullptr) ? IsElement
                : isA((TouchFilter*)nullptr)   ? IsFilter
                                               : None;
    return classAndKind->second = kind;
}

void AddBranch(SceneObject& object, int parentIndex, std::vector<CanvasNode>& nodes) {
    auto nodeIndex = nodes.size();
    CanvasNode node{&object, RectOf(&object), parentIndex};
    for (const auto& component : object.Components()) {
        switch (KindOf(*component)) {
        case None: break;
        case IsGraphic:
            node.graphic = static_cast<Graphic*>(component.get());
            node.layoutSource = dynamic_cast<LayoutSource*>(component.get());
            break;
        case IsGroup: node.group = static_cast<CanvasGroup*>(component.get()); break;
        case IsControl: node.control = static_cast<Control*>(component.get()); break;
        case IsRectMask: node.rectMask = static_cast<RectMask*>(component.get()); break;
        case IsSpriteMask: node.spriteMask = static_cast<SpriteMask*>(component.get()); break;
        case IsLayout: node.layout = static_cast<LayoutGroup*>(component.get()); break;
        case IsFitter: node.sizeFitter = static_cast<SizeFitter*>(component.get()); break;
        case IsElement: node.layoutElement = static_cast<LayoutElement*>(component.get()); break;
        case IsFilter: node.hasTouchFilter = true; break;
        }
    }
    nodes.push_back(node);
    for (SceneObject* child : object.Children())
        if (child->ActiveSelf()) AddBranch(*child, static_cast<int>(nodeIndex), nodes);
    nodes[nodeIndex].branchEnd = static_cast<int>(nodes.size());
}

} // namespace

void CanvasTree::Gather(SceneObject& root, std::vector<CanvasNode>& nodes) {
    nodes.clear();
    AddBranch(root, -1, nodes);
}

const std::vector<CanvasNode>& CanvasTree::Nodes(const SceneObject& root) {
    if (gatheredTreeVersion_ != root.TreeVersion()) {
        Gather(const_cast<SceneObject&>(root), nodes_);
        gatheredTreeVersion_ = root.TreeVersion();
    }
    return nodes_;
}

} // namespace engine
