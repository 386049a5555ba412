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
    OnBattleStart = [this] { elapsedSeconds_ = 0; };
    OnBattleRunning = [this] { AdvanceTimer(); };
}

void NTimeVictory::AdvanceTimer() {
    elapsedSeconds_ += Time::dt;
    if (elapsedSeconds_ <= timeLimit_ || !std::exchange(mustRefreshHudAtTimeout_, false)) return;
    EventCenter::Dispatch(ConstKey::BranchTaskChanged);
}

bool NTimeVictory::IsSuccess() {
    const BattleStatistics* battle = BattleStatistics::Now();
    if (!battle || !battle->IsResult) return false;
    Dispose();
    return elapsedSeconds_ < timeLimit_;
}

void NTimeVictory::Dispose() {
    GameTaskItem::Dispose();
    OnBattleStart = OnBattleRunning = OnBattleResult = nullptr;
}

} // namespace game
