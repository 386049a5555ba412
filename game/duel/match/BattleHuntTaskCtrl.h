// Runs the rounds of one match. In each round, both sides take a turn at the same animals. A turn ends when
// all animals are dead, the magazine is empty, the time is up, or the rival has fired all recorded shots.
//
// `RunNode` shows the whole course of a match. The rifle reports each shot to `OnBulletResult`.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/battle/HuntRecords.h"

namespace game {

class HuntGameShow3D;
class HuntMatch;
class GunBase;

class BattleHuntTaskCtrl : public Object {
  public:
    BattleHuntTaskCtrl(HuntMatch& match, bool isPlayerFirst);
    // Also destroys both rifles, the copy of the last kill and the kill replays.
    ~BattleHuntTaskCtrl() override;
    void Begain();

    E_Role CurrentRole() const { return _RoleOrder[_RoleOrderIndex]; }
    // `onResolved` is called when the rifle may fire again.
    void OnBulletResult(const HuntShootMath& trajectory, const HuntShootScore& shotResult,
                        std::function<void()> onResolved);
    void EndGame();

    // `hasEmptyShoot`: there was also a miss, which isn't in `shotResults`.
    static E_ShootEvaluate GetShootEvaluate(const std::vector<HuntShootScore>& shotResults,
                                            bool hasEmptyShoot = false);

  private:
    Routine RunNode(); // plays all rounds
    Routine RunTurn();
    void OnTimerClock(); // the time of the turn is up

    // ---- A shot ----
    Routine ResolveShot(std::function<void()> onResolved);
    Routine IEHitFocus();                                        // shows the hit in close-up
    Routine IEHitShowTips(E_ShootEvaluate verdict, float delay); // shows damage and verdict
    void CloseAim();                                    // closes the scope and restores the game's speed
    void FinishShot(std::function<void()>& onResolved); // records it, and decides whether the turn goes on
    void CopyKilledAnimal();
    void PrepareKillReplay(AiHitShootInfo& animalRecord);
    bool CheckAllAiDead() const;

    // ---- The end of a turn ----
    void EndTurnSoon();
    Routine WaitRoleEnd();               // ends the turn after a second
    void OnRoleEnd();                    // ends the turn and records its scores
    Routine IEShowHitResult();           // shows the result of the turn, until the player closes it
    Routine SwitchRole(E_Role nextRole); // gives the turn to the other side

    HuntMatch& match_;
    std::vector<HuntRoundInfo> _HuntRountInfo;  // all rounds
    HuntRoundInfo* CurBattleTaskInfo = nullptr; // the current round
    const E_Role _RoleOrder[2];                 // who shoots first in each round, and who second
    size_t _RoleOrderIndex = 0;                 // whose turn it is
    bool IsRoleEnd = false;                     // the turn is over
    bool _IsTimeUp = false;                     // the time ran out while a bullet was flying
    RoutineHandle turnEndRoutine_;

    HuntShootMath _LastFire;                              // where the last shot went
    std::optional<HuntShootScore> _LasShootInfo;          // what the last shot of this turn was worth
    Ref<SceneObject> _ObjShow;                            // hidden copy of the animal that was killed last
    Ref<HuntGameShow3D> _HitShow3D;                       // plays the kill replays
    std::map<E_Role, std::shared_ptr<GunBase>> _RoleGuns; // each side's rifle, once it has had a turn
};

} // namespace game
