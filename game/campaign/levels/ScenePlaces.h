// Places of a battle's scene that only battles beyond the hunt use, below its object "BattleController":
//
//     if (Ref<SceneObject> props = ScenePlaces::propsTransform()) …; // none while no ground is loaded
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

// Where somebody stands whose entry names a point, counted from 1 by `scenePointIndex`.
class BattleScenePoint : public Component {
  public:
    std::vector<Ref<Transform>> points;
    Ref<Transform> Point(int scenePointIndex) const; // none, with a log line, beyond the list
    REFLECT(BattleScenePoint, Component, points)
};

// Something that moves, and stands still while the last shot flies.
class BattleMoveItem : public Component {
  public:
    REFLECT(BattleMoveItem, Component)
};

class BattleMoveItems : public Component {
  public:
    std::vector<Ref<BattleMoveItem>> points;
    void DisableItems() { Enable(false); }
    void EnableItems() { Enable(true); }
    REFLECT(BattleMoveItems, Component, points)

  private:
    void Enable(bool enable);
};

namespace ScenePlaces {

Ref<SceneObject> propsTransform();
Ref<SceneObject> animatorTransform();
Ref<BattleScenePoint> battleScenePoint();
Ref<BattleMoveItems> battleMoveItems();
Ref<SceneObject> battleDestroyContent(); // made when it is first asked for; emptied by the next line
void ClearSceneDesroyObj();              // what a battle left, before another one on the same ground

} // namespace ScenePlaces

} // namespace game
