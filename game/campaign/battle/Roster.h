// Battle controller of the people and animals in a campaign battle: finds them, freezes them, and summons
// more.
//
//     if (Ref<AIBase> guard = roster.GetAiByUID(4)) …;
#pragma once

#include <functional>
#include <map>

#include "game/battle/BattleAICtrl.h"
#include "game/campaign/levels/KillWay.h"
#include "game/campaign/people/HumanView.h"
#include "game/data/levels/LevelInfo.h"
#include "game/presentation/effects/ObjectPool.h"
#include "game/spare/data/AIModelID.h"

namespace game {

class Roster : public BattleAICtrl, public Object {
  public:
    ~Roster() override;

    using Condition = std::function<bool(AIBase&)>;
    using People = std::vector<Ref<AIBase>>;

    void AddAI(int nodeID, int UID, std::shared_ptr<AIBase> ai);
    void RemoveAI(AIBase& ai) override;
    // Creates a person or an animal on its route; without a route, where the entry says.
    std::shared_ptr<AIBase> CreateAIFuc(const GameData::AIItem& creatureEntry);
    // Creates as many as the entry says, each after its delay.
    Routine CreateRepeatedly(GameData::AIItem creatureEntry);
    std::map<int, GameData::AIItem> summonDic; // entries that can be summoned, by UID
    std::shared_ptr<AIBase> SummonAI(int UID); // null if it isn't in `summonDic`; logs an error
    void DispearNPC(AIBase& ai);               // removes a body after a few seconds, if there are many people
    // Views to reuse, for people who are created in large numbers. The game puts none in.
    std::map<AIModelID, ObjectPool<HumanView>> poolDic;
    void ClearAIViewPool();

    // ---- In this node, in the order of the level ----
    People GetNowNodeAIList(const Condition& condition) const;
    // Returns the people and animals that meet the condition, but only one for each level entry, and calls
    // `onFound` with them. If `condition` is null, returns everybody in the node, and doesn't call `onFound`.
    People GetAiList(const Condition& condition, const std::function<void(AIBase&)>& onFound) const;
    Ref<AIBase> GetAiByUID(int UID) const;
    Ref<AIBase> GetAiByUID(const Condition& condition) const;
    Ref<AIBase> GetNewGuideAi() const;         // the first living person or animal
    Ref<AIBase> GetNeedToTakePhotosAI() const; // the first target of the task
    void ShowIcon(bool isShown);               // makes the targets of the task flash

    // ---- Freezing everybody, in all nodes. New people and animals are frozen, too ----
    void FreezeAllAI() { SetFreezeFlag(isFrozen_, true); }
    void UnFreezeAllAI() { SetFreezeFlag(isFrozen_, false); }
    void FreezeAllAIOnLastArrow() override; // `ShowLastShot` releases the victim
    void UnFreezeAllAIOnLastArrow();
    void FreezeAllAIPuppet() override;

    // ---- Ways to kill ----
    using Rules = std::map<KillWay, std::shared_ptr<KillWayBase>>;
    Rules killWays;
    static Rules InitKillWay(); // creates a rule for each way to kill that `KillWays` knows
    std::vector<KillWayInfo> GetKillWay(Ref<AIBase> ai, Ref<IHitObject> hitPart,
                                        Ref<IAttackObject> attack) const override;

    bool isNexting = false; // a node is being set up
    Ref<AIBase> FirstAttackAI;
    std::function<void()> StartBattleCallBack;
    bool BattleStartFlag = false;

    void OnRestart(const LevelInfo& level) override;
    void OnNextEvent(const NodeInfo* previousNode, const NodeInfo& node) override;
    void OnPause() override { FreezeAllAI(); }
    void OnContinue() override { UnFreezeAllAI(); }
    void OnExit(OutGameStation exitReason) override;

  private:
    void SetFreezeFlag(bool& flag, bool isSet);
    void ApplyFreeze(AIBase& ai) const; // by the two flags below
    void StartFight() {}                // nothing to do: people decide themselves when to fight

    People creatures_;                                 // of all nodes
    bool isFrozen_ = false, isLastShotFlying_ = false; // while either is set, everybody stands still
    int nodeID_ = 0;
};

} // namespace game
