// Battle controller that remembers which tutorials the player has completed.
#pragma once

#include "game/battle/BattleController.h"
#include "game/campaign/levels/NoviceController.h"

namespace game {

class BattleNoviceCtrl : public IBattleCtrl {
  public:
    void OnNextEvent(const NodeInfo* previousNode, const NodeInfo&) override {
        if (previousNode && previousNode->isTeach) NoviceController::Play(previousNode->teachID);
    }
};

} // namespace game
