// The side of a battle for one that shows the hunt's HUD: without a rival, and with the node in place of the
// round. The rifle tells it what a shot did.
#pragma once

#include <functional>

#include "game/battle/BattleHuntController.h"

namespace game {

class MissionBattle;
class UIHud_Hunt;

class MissionHud : public IBattleCtrl {
  public:
    explicit MissionHud(MissionBattle& battle);
    ~MissionHud() override; // the next hunt finds its HUD as it was

    void Begin(const NodeInfo& node); // it is open
    void LetAim(bool can);            // the node's tasks run
    void Reset() override { Take(); }

  private:
    static Ref<UIHud_Hunt> Hud();
    static void ShowRival(bool show);
    static Routine AfterShot(MissionHud& self);
    void Take(); // the rifle may fire again

    std::function<void()> taken_;
    const std::function<BattleHuntController::ShotTaker> duelTakesShots_;
};

} // namespace game
