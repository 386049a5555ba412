// Battle controller that remembers which tutorials the player has completed.
#pragma once

#include "game/battle/BattleController.h"
#include "game/campaign/levels/NoviceController.h"

namespace game {

class BattleNoviceCtrl : public IBattleCtrl {
  public:
    void OnNextEvent(const NodeInfo* last, const NodeInfo&) override {
        if (last && last->isTeach) NoviceController::Play(last->teachID);
    }
};

} // namespace game
