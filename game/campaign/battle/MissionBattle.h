// A battle for one: the hunter goes from node to node, and each ends when its tasks are done or failed.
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

class MissionBattle : public BattleControllerBase, public engine::Object, public Singleton<MissionBattle> {
  public:
    MissionBattle();
    ~MissionBattle() override;
    BattleType GetBattleType() const override { return BattleType::PVE; }

    // The weapon: any that `Guns` knows, or what the hunter carries. A log line tells why it can't be.
    void EnterBattle(Mission& mission, int weaponID = 0, int node = 0);
    const LevelInfo* Level() const { return level_.get(); } // none between two battles
    const NodeInfo* Node() const;                           // none until the ground is there
    BattleTaskInfo* CurBattleTaskInfo() const;              // none while a node is set up
    int WeaponID() const { return weaponID_; }
    bool JudegeLastArrow(const std::vector<BulletInfo>& shots) override; // asks what wins the node

    void Restart() override; // the node
    // To the main screen; who doesn't break off sees the closing scene of a level that has one.
    void ExitBattle(OutGameStation station);

    // Ends with the battle.
    RoutineHandle Run(Routine routine);

  private:
    void Begin();
    Routine Play();
    void OnLastBullt();
    Routine ShowLast(); // the scene for it, over the HUD
    Routine End(bool isWon);
    void Reward();                          // once a battle
    static Routine ShowResult(bool isMain); // what it was, until he has seen it
    void Stop();                            // whatever goes on in the node
    void Clear() override;
    void OnAddBuff(Ref<Buff> buff) { TellAll(&IBattleCtrl::OnAddBuff, buff); }
    void OnRemoveBuff(Ref<Buff> buff) { TellAll(&IBattleCtrl::OnRemoveBuff, buff); }

    Ref<Mission> mission_;
    std::shared_ptr<const LevelInfo> level_;
    size_t node_ = 0;
    int weaponID_ = 0;
    bool isThere_ = false, isLeaving_ = false, isAsked_ = false; // the last one: the node is set up
    float bonusBefore_ = 0; // that the nodes before this one have brought
    std::vector<RoutineHandle> routines_;
    RoutineHandle play_;                // from node to node
    std::vector<BulletInfo> lastShots_; // that decide the node,
    RoutineHandle lastShot_;            // while it is shown
};

} // namespace game
