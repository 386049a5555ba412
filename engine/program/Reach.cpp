#include "engine/program/Reach.h"

#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"

namespace engine {

std::vector<Ref<SceneObject>> VisibleObjects(std::string_view nameOrPath) {
    std::string_view nodeName =
        nameOrPath.substr(nameOrPath.rfind('/') + 1); // the whole text if it has no "/"
    std::string pathEnd = "/" + std::string(nameOrPath);
    std::vector<Ref<SceneObject>> matchingNodes;
    auto collectMatches = [&](auto&& self, SceneObject& node) -> void {
        if (!node.ActiveInScene()) return;
        if (node.name == nodeName && ("/" + node.Path()).ends_with(pathEnd)) matchingNodes.push_back(&node);
        for (SceneObject* child : node.Children()) self(self, *child);
    };
    for (const auto& scene : World::Current().Scenes())
        for (SceneObject* root : scene->Roots()) collectMatches(collectMatches, *root);
    return matchingNodes;
}

std::string Reach(const SceneObject& node, Vector2& point) {
    const RectTransform* rect = RectOf(&node);
    Ref<Canvas> canvas = node.NearestAbove<Canvas>();
    if (!rect || !canvas) return "it is no part of the UI";
    point = Vector2(node.transform->TransformPoint(Vector3(rect->LocalRect().Centre(), 0)));
    Ref<Graphic> hitGraphic = EventSystem::Hit(canvas->CanvasToScreen(point));
    if (!hitGraphic) return "a finger can't reach it";
    // The touch may hit a child of the node, or the button that the node is a label of.
    if (hitGraphic->object->IsBelow(node) || node.IsBelow(*hitGraphic->object)) return {};
    return hitGraphic->object->Path() + " covers it";
}

std::string Reach(std::string_view nameOrPath, Vector2& point) {
    std::string reason = "nothing of that name is shown";
    for (const Ref<SceneObject>& node : VisibleObjects(nameOrPath))
        if (reason = Reach(*node, point); reason.empty()) break;
    return reason;
}

} // namespace engine
