#include "game/campaign/levels/ScenePlaces.h"

#include "engine/base/Log.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "game/core/FormatText.h"

namespace game {

REGISTER_COMPONENT(BattleScenePoint)
REGISTER_COMPONENT(BattleMoveItem)
REGISTER_COMPONENT(BattleMoveItems)

Ref<Transform> BattleScenePoint::Point(int scenePointIndex) const {
    if (scenePointIndex >= 1 && scenePointIndex <= static_cast<int>(points.size()))
        return points[static_cast<size_t>(scenePointIndex) - 1];
    Log::Error(FormatText("{0} has no point {1}", Label(), scenePointIndex));
    return nullptr;
}

void BattleMoveItems::SetItemsEnabled(bool isEnabled) {
    for (const Ref<BattleMoveItem>& item : points)
        if (item) item->SetEnabled(isEnabled);
}

namespace ScenePlaces {

namespace {

Ref<SceneObject> BattleControllerChild(const char* name) {
    Ref<SceneObject> battleController = Find("BattleController");
    return battleController ? battleController->Child(name) : nullptr;
}

template <class T>
Ref<T> ScenePointComponent() {
    Ref<SceneObject> scenePoint = BattleControllerChild("BattleScenePoint");
    return scenePoint ? scenePoint->Get<T>() : nullptr;
}

constexpr const char* kDestroyContentName = "BattleDestroyContent";

} // namespace

Ref<SceneObject> propsTransform() {
    return BattleControllerChild("Props");
}
Ref<SceneObject> animatorTransform() {
    return BattleControllerChild("Animator");
}
Ref<BattleScenePoint> battleScenePoint() {
    return ScenePointComponent<BattleScenePoint>();
}
Ref<BattleMoveItems> battleMoveItems() {
    return ScenePointComponent<BattleMoveItems>();
}

Ref<SceneObject> battleDestroyContent() {
    if (Ref<SceneObject> existingContainer = BattleControllerChild(kDestroyContentName))
        return existingContainer;
    Ref<SceneObject> battleController = Find("BattleController");
    return battleController ? Create(kDestroyContentName, battleController) : nullptr;
}

// The other objects below "BattleController" stay, because they belong to the ground.
void ClearSceneDesroyObj() {
    for (const char* childName : {kDestroyContentName, "Props", "Animator"})
        if (Ref<SceneObject> container = BattleControllerChild(childName))
            for (SceneObject* child : container->Children()) Destroy(child);
}

} // namespace ScenePlaces

} // namespace game
