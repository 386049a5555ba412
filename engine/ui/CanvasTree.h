// The active nodes of a canvas as a flat list in drawing order, with the components that matter to drawing,
// touches and layout. Rebuilt only after the hierarchy has changed.
#pragma once

#include <vector>

#include "engine/ui/RectTransform.h"

namespace engine {

class CanvasGroup;
class Control;
class Graphic;
class LayoutElement;
class LayoutGroup;
class LayoutSource;
class RectMask;
class SizeFitter;
class SpriteMask;
class TouchFilter;

struct CanvasNode {
    SceneObject* object;
    RectTransform* rect; // null for a node without one
    int parentIndex;     // -1 for the first node
    int branchEnd = 0;   // index after the last node below it

    Graphic* graphic = nullptr;
    CanvasGroup* group = nullptr;
    Control* control = nullptr;
    RectMask* rectMask = nullptr;
    SpriteMask* spriteMask = nullptr;
    LayoutGroup* layout = nullptr;
    SizeFitter* sizeFitter = nullptr;
    LayoutElement* layoutElement = nullptr;
    LayoutSource* layoutSource = nullptr; // the graphic, if it has a preferred size
    bool hasTouchFilter = false;          // apart from the graphic
};

class CanvasTree {
  public:
    // Returns the active nodes from `root` downwards. Don't use the list any more after calling code of the
    // game, which may have changed the hierarchy.
    const std::vector<CanvasNode>& Nodes(const SceneObject& root);
    uint32_t Version() const { return gatheredTreeVersion_; }

    static void Gather(SceneObject& root, std::vector<CanvasNode>& nodes);

  private:
    std::vector<CanvasNode> nodes_;
    uint32_t gatheredTreeVersion_ = ~0u;
};

} // namespace engine
