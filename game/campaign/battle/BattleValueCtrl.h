// Battle controller that adds up the bonuses for kills, and keeps the reward for a victory.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "game/battle/BattleController.h"
#include "game/campaign/battle/GameResult.h"
#include "game/campaign/levels/GameTaskItem.h"
#include "game/campaign/levels/KillWay.h"

namespace game {

struct KillInfo {
    Ref<AIBase> ai;
    std::vector<KillWayInfo> ways;
    std::vector<Bonus> bonus;
};

class BattleValueCtrl : public IBattleCtrl, public Object {
  public:
    BattleValueCtrl();
    ~BattleValueCtrl() override;

    Bonus sumBonus; // of this battle
    std::vector<KillWayInfo> killWayList;
    std::vector<KillInfo> ExtraBonus;
    std::unique_ptr<GameResult> Result; // null until the battle is won
    std::vector<std::shared_ptr<GameTaskItem>> battleSuccessedTasks;
    Event<const std::vector<Bonus>&, float, const std::vector<KillWayInfo>&> OnAddBonus;

    void AddBonus(Ref<AIBase> ai, Ref<IHitObject> part, const std::vector<KillWayInfo>& killWays);

    void OnRestart(const LevelInfo&) override { Reset(); }
    void OnTaskResult(bool) override { battleSuccessedTasks.clear(); }
    void Reset() override;
};

} // namespace game
