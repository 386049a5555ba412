#include "game/campaign/levels/NTimeVictory.h"

#include "engine/frame/Time.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/levels/BattleData.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"

namespace game {

[[maybe_unused]] static const bool knowsNTimeVictory = TaskKinds::Add<NTimeVictory>("NTimeVictory");

NTimeVictory::NTimeVictory(const TaskItem& asked)
    : GameTaskItem(asked), setTime_(Util::ToFloat(asked.param1)) {
    IsResultRun = true;
    OnBattleStart = [this] { timer_ = 0; };
    OnBattleRunning = [this] { Count(); };
}

void NTimeVictory::Count() {
    timer_ += Time::dt;
    if (timer_ <= setTime_ || !std::exchange(refHud_, false)) return;
    EventCenter::Dispatch(ConstKey::BranchTaskChanged);
}

bool NTimeVictory::IsSuccess() {
    const BattleStatistics* battle = BattleStatistics::Now();
    if (!battle || !battle->IsResult) return false;
    Dispose();
    return timer_ < setTime_;
}

void NTimeVictory::Dispose() {
    GameTaskItem::Dispose();
    OnBattleStart = OnBattleRunning = OnBattleResult = nullptr;
}

} // namespace game
