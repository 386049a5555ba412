// Statistics of a battle so far, which tasks check:
//
//     const BattleData& battle = BattleStatistics::Now()->Data;
#pragma once

#include <vector>

#include "game/battle/BattleController.h"
#include "game/player/weapons/WeaponProperty.h"
#include "game/world/animals/IHitObject.h"

namespace game {

enum class AIState : int32_t;
class PropsModel;

struct BattleData {
    int HeadKillCount = 0, BodyKillCount = 0, LimbsKillCount = 0, PropKillCount = 0;
    int ScenePropCount = 0;
    bool IsUseEagleEye = false;
    float VictoryTime = 0; // seconds
    int AmmoCount = 0;     // shots
    bool IsAlertEnemy = false;
    int KillCount = 0;
    WeaponType UseWeaponType{};
    int CurNodeDelayCreateNPC = 0; // people whom this node will still create
};

// Battle controller that collects the statistics.
class BattleStatistics : public IBattleCtrl, public Object {
  public:
    BattleStatistics();
    ~BattleStatistics() override;

    BattleData Data;
    bool IsResult = false; // the battle is won or lost
    static BattleStatistics* Now() { return BattleController::Instance().GetCtrl<BattleStatistics>(); }

    void StartBattle(const LevelInfo&) override;
    void OnRestart(const LevelInfo&) override;
    void OnNextEvent(const NodeInfo*, const NodeInfo&) override { Data.CurNodeDelayCreateNPC = 0; }
    void OnTaskResult(bool result) override;
    void OnAddBuff(Ref<Buff> buff) override;

  private:
    void OnAiDead(Ref<AIBase> ai, Ref<IHitObject> hitPart, const std::vector<KillWayInfo>&);
    void OnAiStateChanged(Ref<AIBase> ai, AIState state, AIState previousState);
    void OnPropsEvent(const std::string&, Ref<PropsModel>) { ++Data.ScenePropCount; }

    double battleStartTime_ = 0;
};

} // namespace game
