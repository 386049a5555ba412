// Battle controller that shows the hunt's HUD in a campaign battle: without a rival, and with the node's
// title in place of the round. It also receives the results of the rifle's shots.
#pragma once

#include <functional>

#include "game/battle/BattleHuntController.h"

namespace game {

class MissionBattle;
class UIHud_Hunt;

class MissionHud : public IBattleCtrl {
  public:
    explicit MissionHud(MissionBattle& battle);
    ~MissionHud() override; // restores the HUD for the next hunt

    void Begin(const NodeInfo& node); // call it when the HUD is open
    void LetAim(bool can);            // whether the player may aim and fire
    void Reset() override { Take(); }

  private:
    static Ref<UIHud_Hunt> Hud();
    static void ShowRival(bool show);
    static Routine AfterShot(MissionHud& self);
    void Take(); // lets the rifle fire again

    std::function<void()> taken_;
    const std::function<BattleHuntController::ShotTaker> duelTakesShots_;
};

} // namespace game
