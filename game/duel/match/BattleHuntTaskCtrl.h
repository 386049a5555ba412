// The rounds of one match. In each one both hunters take a turn at the same animals; a turn ends when all of
// them are dead, the magazine is empty or the clock has run out.
//
// `RunNode` is the match as one story. Each shot comes in by `OnBulletResult`.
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

class BattleHuntTaskCtrl : public engine::Object {
  public:
    BattleHuntTaskCtrl(HuntMatch& match, bool isPlayerFirst);
    ~BattleHuntTaskCtrl() override; // both rifles, the copy of the last kill, all that was seen again
    void Begain();

    E_Role CurrentRole() const { return _RoleOrder[_RoleOrderIndex]; }
    // `taken` is called when the rifle may fire again.
    void OnBulletResult(const HuntShootMath& infoFire, const HuntShootScore& info,
                        std::function<void()> taken);
    void EndGame();

    // `hasEmptyShoot`: another shot missed, which isn't among them.
    static E_ShootEvaluate GetShootEvaluate(const std::vector<HuntShootScore>& scores,
                                            bool hasEmptyShoot = false);

  private:
    Routine RunNode();
    Routine RunTurn();
    void OnTimerClock();

    // ---- A shot ----
    Routine ResolveShot(std::function<void()> taken);
    Routine IEHitFocus();
    Routine IEHitShowTips(E_ShootEvaluate type, float delay);
    void CloseAim();
    void Book(std::function<void()>& taken);
    void CopyKilled();
    void PrepareShow(AiHitShootInfo& record);
    bool CheckAllAiDead() const;

    // ---- The end of a turn ----
    void EndSoon();
    Routine WaitRoleEnd();
    void OnRoleEnd();
    Routine IEShowHitResult();
    Routine SwitchRole(E_Role next);

    HuntMatch& match_;
    std::vector<HuntRoundInfo> _HuntRountInfo;
    HuntRoundInfo* CurBattleTaskInfo = nullptr;
    const E_Role _RoleOrder[2];
    size_t _RoleOrderIndex = 0;
    bool IsRoleEnd = false;
    bool _IsTimeUp = false; // while a bullet flew
    RoutineHandle waitRoleEnd_;

    HuntShootMath _LastFire;
    std::optional<HuntShootScore> _LasShootInfo; // of this turn
    Ref<SceneObject> _ObjShow;                   // the animal that it killed, as it was then; hidden
    Ref<HuntGameShow3D> _HitShow3D;
    std::map<E_Role, std::shared_ptr<GunBase>> _RoleGuns;
};

} // namespace game
