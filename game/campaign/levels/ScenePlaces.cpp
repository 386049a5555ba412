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

void BattleMoveItems::Enable(bool enable) {
    for (const Ref<BattleMoveItem>& item : points)
        if (item) item->SetEnabled(enable);
}

namespace ScenePlaces {

namespace {

Ref<SceneObject> Place(const char* name) {
    Ref<SceneObject> battle = Find("BattleController");
    return battle ? battle->Child(name) : nullptr;
}

template <class T>
Ref<T> OnPoints() {
    Ref<SceneObject> points = Place("BattleScenePoint");
    return points ? points->Get<T>() : nullptr;
}

constexpr const char* kDestroyed = "BattleDestroyContent";

} // namespace

Ref<SceneObject> propsTransform() {
    return Place("Props");
}
Ref<SceneObject> animatorTransform() {
    return Place("Animator");
}
Ref<BattleScenePoint> battleScenePoint() {
    return OnPoints<BattleScenePoint>();
}
Ref<BattleMoveItems> battleMoveItems() {
    return OnPoints<BattleMoveItems>();
}

Ref<SceneObject> battleDestroyContent() {
    if (Ref<SceneObject> there = Place(kDestroyed)) return there;
    Ref<SceneObject> battle = Find("BattleController");
    return battle ? Create(kDestroyed, battle) : nullptr;
}

// The other objects below "BattleController" stay, because they belong to the ground.
void ClearSceneDesroyObj() {
    for (const char* place : {kDestroyed, "Props", "Animator"})
        if (Ref<SceneObject> left = Place(place))
            for (SceneObject* child : left->Children()) Destroy(child);
}

} // namespace ScenePlaces

} // namespace game
