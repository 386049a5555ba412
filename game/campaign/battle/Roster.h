// Who lives in a mission's nodes: finds them, stops them, calls more of them.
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

class Roster : public BattleAICtrl, public engine::Object {
  public:
    ~Roster() override;

    using Fits = std::function<bool(AIBase&)>;
    using People = std::vector<Ref<AIBase>>;

    void AddAI(int nodeID, int UID, std::shared_ptr<AIBase> ai);
    void RemoveAI(AIBase& ai) override;
    // On his route, else where his entry says.
    std::shared_ptr<AIBase> CreateAIFuc(const GameData::AIItem& item);
    Routine CreateAgainAndAgain(GameData::AIItem item); // as often, and as late, as his entry says
    std::map<int, GameData::AIItem> summonDic;          // who may be called, by UID
    std::shared_ptr<AIBase> SummonAI(int UID);          // none, with a log line, when nobody is listed
    void DispearNPC(AIBase& ai);                        // a moment after his death
    std::map<AIModelID, ObjectPool<HumanView>> poolDic; // looks for those who come by the dozen
    void ClearAIViewPool();

    // ---- Of this node, in the order of the level ----
    People GetNowNodeAIList(const Fits& fits) const;
    People GetAiList(const Fits& fits, const std::function<void(AIBase&)>& each) const; // one for each entry
    Ref<AIBase> GetAiByUID(int UID) const;
    Ref<AIBase> GetAiByUID(const Fits& fits) const;
    Ref<AIBase> GetNewGuideAi() const; // the first that lives
    Ref<AIBase> GetNeedToTakePhotosAI() const;
    void ShowIcon(bool show); // whom the task is about flashes

    // ---- Of all nodes, and whoever comes meanwhile ----
    void FreezeAllAI() { Hold(isFrozen_, true); }
    void UnFreezeAllAI() { Hold(isFrozen_, false); }
    void FreezeAllAIOnLastArrow() override; // whoever is hit by it still falls
    void UnFreezeAllAIOnLastArrow();
    void FreezeAllAIPuppet() override;

    // ---- Names of kills ----
    using Rules = std::map<KillWay, std::shared_ptr<KillWayBase>>;
    Rules killWays;
    static Rules InitKillWay(); // all that are known
    std::vector<KillWayInfo> GetKillWay(Ref<AIBase> ai, Ref<IHitObject> part,
                                        Ref<IAttackObject> attack) const override;

    bool isNexting = false; // a node is being set up
    Ref<AIBase> FirstAttackAI;
    std::function<void()> StartBattleCallBack;
    bool BattleStartFlag = false;

    void OnRestart(const LevelInfo& level) override;
    void OnNextEvent(const NodeInfo* last, const NodeInfo& node) override;
    void OnPause() override { FreezeAllAI(); }
    void OnContinue() override { UnFreezeAllAI(); }
    void OnExit(OutGameStation station) override;

  private:
    void Hold(bool& why, bool hold);
    void Hold(AIBase& ai) const; // as all are by now
    void StartFight() {}         // whoever fights hears of it himself

    People all_;
    bool isFrozen_ = false, isShotFlying_ = false; // by either all stand still
    int nodeID_ = 0;
};

} // namespace game
