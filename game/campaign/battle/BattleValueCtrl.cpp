#include "game/campaign/battle/BattleValueCtrl.h"

#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/world/WorldEvents.h"
#include "game/world/animals/AIBase.h"

namespace game {

BattleValueCtrl::BattleValueCtrl() {
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Register(this, &BattleValueCtrl::AddBonus);
}
BattleValueCtrl::~BattleValueCtrl() {
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Unregister(this, &BattleValueCtrl::AddBonus);
}

// Two tables have a bonus for a kill through the head. `killWayList` contains the one from `Constant`;
// `sumBonus` and `ExtraBonus` contain the one from `KillWayData`.
static KillWayInfo WithBonusFromConstants(KillWayInfo killWay) {
    constexpr int kBonusConstantID = 7;
    if (killWay.killWay == KillWay::ThroughHead)
        if (const auto constant = Row<Constant>(kBonusConstantID))
            killWay.bonus = Util::ToInt(std::string(constant->value1));
    return killWay;
}

void BattleValueCtrl::AddBonus(Ref<AIBase> ai, Ref<IHitObject>, const std::vector<KillWayInfo>& killWays) {
    if (killWays.empty()) return;
    KillInfo kill{ai, killWays, {}};
    for (const KillWayInfo& killWay : killWays) {
        kill.bonus.emplace_back(killWay);
        sumBonus = sumBonus + kill.bonus.back();
        killWayList.push_back(WithBonusFromConstants(killWay));
    }
    ExtraBonus.push_back(std::move(kill));
}

void BattleValueCtrl::Reset() {
    killWayList.clear();
    ExtraBonus.clear();
    Result = nullptr;
}

} // namespace game
