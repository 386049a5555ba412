// A campaign battle: the hunter goes from node to node, without a rival. A node ends when its tasks are
// completed or failed.
//
//     MissionBattle::Instance().EnterBattle(*ChapterController::Instance().FindMission(150101), 0, 1);
#pragma once

#include "game/battle/BattleController.h"
#include "game/campaign/arms/BulletInfo.h"
#include "game/data/levels/LevelInfo.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class BattleTaskInfo;
class Mission;

class MissionBattle : public BattleControllerBase, public Object, public Singleton<MissionBattle> {
  public:
    MissionBattle();
    ~MissionBattle() override;
    BattleType GetBattleType() const override { return BattleType::PVE; }

    // `weaponID` is any weapon that `Guns` knows; 0 = the one that the hunter carries. `nodeIndex` is where
    // to start. If the battle can't start, logs the reason.
    void EnterBattle(Mission& mission, int weaponID = 0, int nodeIndex = 0);
    const LevelInfo* Level() const { return level_.get(); } // null between battles
    const NodeInfo* Node() const;                           // null until the ground is loaded
    BattleTaskInfo* CurBattleTaskInfo() const;              // null while a node is being set up
    int WeaponID() const { return weaponID_; }
    bool JudegeLastArrow(const std::vector<BulletInfo>& shots) override; // whether these shots win the node

    void Restart() override; // restarts the node
    // Returns to the main screen. Shows the level's closing scene first, if it has one and `exitReason` isn't
    // `Break`.
    void ExitBattle(OutGameStation exitReason);

    // Starts the routine. The end of the battle stops it.
    RoutineHandle Run(Routine routine);

  private:
    void BeginBattle();
    Routine PlayNodes();
    void OnLastBullt();
    Routine ShowLastShotScene(); // shows the last shot, with the HUD closed
    Routine EndBattle(bool isWon);
    void PayReward();                              // pays for a victory
    static Routine ShowResult(bool isMainMission); // ends when the player closes the window
    void StopRoutines();                           // stops every routine of the node
    void Clear() override;
    void OnAddBuff(Ref<Buff> buff) { TellAll(&IBattleCtrl::OnAddBuff, buff); }
    void OnRemoveBuff(Ref<Buff> buff) { TellAll(&IBattleCtrl::OnRemoveBuff, buff); }

    Ref<Mission> mission_;
    std::shared_ptr<const LevelInfo> level_;
    size_t nodeIndex_ = 0;
    int weaponID_ = 0;
    bool isGroundLoaded_ = false, isLeaving_ = false, areTasksRunning_ = false;
    float bonusBeforeNode_ = 0;           // earned in the earlier nodes
    std::vector<RoutineHandle> routines_; // all that `Run` has started
    RoutineHandle playRoutine_;           // goes from node to node
    std::vector<BulletInfo> lastShots_;   // the shots that decide the node
    RoutineHandle lastShotRoutine_;       // shows them
};

} // namespace game
