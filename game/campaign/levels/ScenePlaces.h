// Places of the scene, below its object "BattleController", that only campaign battles use:
//
//     if (Ref<SceneObject> props = ScenePlaces::propsTransform()) …; // null while no ground is loaded
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

// Points for people whose level entry has a `scenePointIndex`, which counts from 1.
class BattleScenePoint : public Component {
  public:
    std::vector<Ref<Transform>> points;
    Ref<Transform> Point(int scenePointIndex) const; // null if there is no such point; logs an error
    REFLECT(BattleScenePoint, Component, points)
};

// A moving object that stops while the last shot flies.
class BattleMoveItem : public Component {
  public:
    REFLECT(BattleMoveItem, Component)
};

class BattleMoveItems : public Component {
  public:
    std::vector<Ref<BattleMoveItem>> points;
    void DisableItems() { SetItemsEnabled(false); }
    void EnableItems() { SetItemsEnabled(true); }
    REFLECT(BattleMoveItems, Component, points)

  private:
    void SetItemsEnabled(bool isEnabled);
};

namespace ScenePlaces {

Ref<SceneObject> propsTransform();
Ref<SceneObject> animatorTransform();
Ref<BattleScenePoint> battleScenePoint();
Ref<BattleMoveItems> battleMoveItems();
Ref<SceneObject> battleDestroyContent(); // created by the first call; `ClearSceneDesroyObj` empties it
void ClearSceneDesroyObj();              // removes what the last battle on this ground left behind

} // namespace ScenePlaces

} // namespace game
