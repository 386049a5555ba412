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
static KillWayInfo WithConstantBonus(KillWayInfo way) {
    constexpr int kBonusConstantID = 7;
    if (way.killWay == KillWay::ThroughHead)
        if (const auto constant = Row<Constant>(kBonusConstantID))
            way.bonus = Util::ToInt(std::string(constant->value1));
    return way;
}

void BattleValueCtrl::AddBonus(Ref<AIBase> ai, Ref<IHitObject>, const std::vector<KillWayInfo>& ways) {
    if (ways.empty()) return;
    KillInfo kill{ai, ways, {}};
    for (const KillWayInfo& way : ways) {
        kill.bonus.emplace_back(way);
        sumBonus = sumBonus + kill.bonus.back();
        killWayList.push_back(WithConstantBonus(way));
    }
    ExtraBonus.push_back(std::move(kill));
}

void BattleValueCtrl::Reset() {
    killWayList.clear();
    ExtraBonus.clear();
    Result = nullptr;
}

} // namespace game
