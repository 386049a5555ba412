// One match, from the loaded ground to the way back: its level, its controllers and the setup of each turn.
//
// Start the routines of a match with `Run`, so that they end with it.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/data/levels/LevelInfo.h"

namespace engine {
class SoundClip;
}

namespace game {

class BattleHuntTaskCtrl;

class HuntMatch {
  public:
    HuntMatch(BattleHuntController& hunt, std::shared_ptr<const LevelInfo> level);
    ~HuntMatch(); // stops all routines, then destroys the rounds, then the controllers
    void RestartGame();

    const std::shared_ptr<const LevelInfo> CurLevelInfo;
    const bool IsPlayerFirst;
    RoutineHandle Run(Routine routine);
    // The rival's rifle and bullet: those of the recorded player, or the basic ones that everyone owns.
    HunterWeaponInfo* AIWeapon = nullptr;
    HunterBulletInfo* AiBullet = nullptr;

    // ---- The turns ----
    std::unique_ptr<BattleHuntTaskCtrl> TaskCtrl;
    // Sets up a turn at `node`. `previousNode` is the node of the turn before, or null for the first turn.
    void OnNextEvent(const NodeInfo* previousNode, const NodeInfo& node);
    // Completed when it is known who begins: after the dice, or after the tutorial's pages.
    AsyncLoadProcess TurnOrderDecision;

    // ---- The end (Exit.cpp) ----
    void OnTaskResult(const std::vector<HuntRoundInfo>& rounds); // settles the match and shows its result
    static void UIExitBattle(); // returns to the main screen; a second call does nothing
    bool IsLeaving() const { return isLeaving_; }

  private:
    void EquipRobot();
    // Runs the steps that set up a turn, then starts the turn.
    Routine RunActionQueue(const NodeInfo& node, E_RunPlace turnPosition);
    Routine DelayWinResult(const std::vector<HuntRoundInfo>& rounds); // shows the result of the match

    BattleHuntController& huntController_;
    std::vector<RoutineHandle> routines_;
    RoutineHandle turnSetupRoutine_; // of the current turn
    bool isLeaving_ = false;
    // Kept loaded, so that the first hit doesn't wait for them.
    std::vector<std::shared_ptr<SoundClip>> hitSounds_;
};

} // namespace game
