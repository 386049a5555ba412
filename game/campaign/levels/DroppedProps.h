// Keeps dropped objects until the battle restarts or ends:
//
//     DroppedProps::Drop(hat);
//
// The battle's controller is a `BattlePropsCtrl`, which derives from this class and removes the objects.
#pragma once

#include <vector>

#include "game/battle/BattleController.h"
#include "game/campaign/levels/ScenePlaces.h"

namespace game {

class DroppedProps : public IBattleCtrl {
  public:
    std::vector<Ref<SceneObject>> dropProps;

    static void Drop(Ref<SceneObject> droppedObject) {
        droppedObject->SetParent(ScenePlaces::battleDestroyContent());
        if (auto* controller = BattleController::Instance().GetCtrl<DroppedProps>())
            controller->dropProps.push_back(droppedObject);
    }
};

} // namespace game
