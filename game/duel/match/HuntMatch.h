// One match, from the ground's arrival to the way home: its level, its sides, the setting-up of each turn.
//
// Whatever goes on over several frames in a match is started by `Run`, and so ends with it.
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
    ~HuntMatch(); // all routines end first, then the rounds, then the sides
    void RestartGame();

    const std::shared_ptr<const LevelInfo> CurLevelInfo;
    const bool IsPlayerFirst;
    RoutineHandle Run(Routine routine);
    // As the recorded hunter was armed, or with what everybody has.
    HunterWeaponInfo* AIWeapon = nullptr;
    HunterBulletInfo* AiBullet = nullptr;

    // ---- The turns ----
    std::unique_ptr<BattleHuntTaskCtrl> TaskCtrl;
    // Sets up a turn at `node`. `last`: where the turn before was; none in the first one.
    void OnNextEvent(const NodeInfo* last, const NodeInfo& node);
    // Who begins is settled: the dice lie, or the tutorial has been read.
    AsyncLoadProcess OrderKnown;

    // ---- The end (Exit.cpp) ----
    void OnTaskResult(const std::vector<HuntRoundInfo>& rounds);
    static void UIExitBattle(); // to the main screen; asked twice, it goes once
    bool IsLeaving() const { return isLeaving_; }

  private:
    void ArmRobot();
    Routine RunActionQueue(const NodeInfo& node, E_RunPlace place);
    Routine DelayWinResult(const std::vector<HuntRoundInfo>& rounds);

    BattleHuntController& hunt_;
    std::vector<RoutineHandle> routines_;
    RoutineHandle queue_; // the turn that is being set up
    bool isLeaving_ = false;
    std::vector<std::shared_ptr<engine::SoundClip>> sounds_; // the first hit mustn't wait for them
};

} // namespace game
