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

    static void Drop(Ref<SceneObject> thing) {
        thing->SetParent(ScenePlaces::battleDestroyContent());
        if (auto* props = BattleController::Instance().GetCtrl<DroppedProps>())
            props->dropProps.push_back(thing);
    }
};

} // namespace game
