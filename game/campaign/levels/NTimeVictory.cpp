#include "game/campaign/levels/NTimeVictory.h"

#include "engine/frame/Time.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/levels/BattleData.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"

namespace game {

[[maybe_unused]] static const bool isNTimeVictoryRegistered = TaskKinds::Add<NTimeVictory>("NTimeVictory");

NTimeVictory::NTimeVictory(const TaskItem& taskItem)
    : GameTaskItem(taskItem), timeLimit_(Util::ToFloat(taskItem.param1)) {
    IsResultRun = true;
    OnBattleStart = [this] { timer_ = 0; };
    OnBattleRunning = [this] { AdvanceTimer(); };
}

void NTimeVictory::AdvanceTimer() {
    timer_ += Time::dt;
    if (timer_ <= timeLimit_ || !std::exchange(mustRefreshHud_, false)) return;
    EventCenter::Dispatch(ConstKey::BranchTaskChanged);
}

bool NTimeVictory::IsSuccess() {
    const BattleStatistics* battle = BattleStatistics::Now();
    if (!battle || !battle->IsResult) return false;
    Dispose();
    return timer_ < timeLimit_;
}

void NTimeVictory::Dispose() {
    GameTaskItem::Dispose();
    OnBattleStart = OnBattleRunning = OnBattleResult = nullptr;
}

} // namespace game
