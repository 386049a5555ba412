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
    void AllowAiming(bool isAllowed); // whether the player may aim and fire
    void Reset() override { FinishShot(); }

  private:
    static Ref<UIHud_Hunt> Hud();
    static void ShowRival(bool isShown);
    static Routine LowerRifleAfterShot(MissionHud& self);
    void FinishShot(); // lets the rifle fire again

    std::function<void()> onShotFinished_;
    const std::function<BattleHuntController::ShotHandler> replacedShotHandler_;
};

} // namespace game
