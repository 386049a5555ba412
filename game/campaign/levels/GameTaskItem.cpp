#include "game/campaign/levels/GameTaskItem.h"

#include <algorithm>

#include "game/core/EventCenter.h"
#include "game/core/LanguageController.h"
#include "game/data/DataMgr.h"
#include "game/world/WorldEvents.h"

namespace game {

GameTaskItem::GameTaskItem(const TaskItem& asked) : item(asked) {
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Register(this, &GameTaskItem::HearDeath);
}

std::shared_ptr<GameTaskItem> GameTaskItem::Create(const TaskItem& asked) {
    return TaskKinds::Make(ToText(asked.taskName), asked);
}

void GameTaskItem::Dispose() {
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Unregister(this, &GameTaskItem::HearDeath);
}

// The tasks of all nodes exist from the start of the battle. Those of later nodes mustn't count deaths yet.
void GameTaskItem::HearDeath(Ref<AIBase> ai, Ref<IHitObject> part, const std::vector<KillWayInfo>& ways) {
    if (IsStart) OnAiDead(ai, part, ways);
}

// ---- Texts for the player ----

static std::string Describe(const TaskItem& item, bool& showNumber, std::initializer_list<TaskID> without) {
    showNumber = !item.param1.empty() && std::ranges::find(without, item.taskName) == without.end();
    if (!item.taskDescrip.empty()) return Words(item.taskDescrip);
    const auto& keys = DataMgr::Instance().TaskDescritionDic();
    const auto key = keys.find(ToText(item.taskName));
    if (key == keys.end()) return "";
    const std::string text = Words(key->second);
    return item.param1.empty() ? text : FormatText(text, item.param1);
}

std::string GetDescription(const TaskItem& item, bool& showNmuber) {
    return Describe(item, showNmuber, {TaskID::NTimeVictory, TaskID::OnceKillKeyAI});
}

std::string GameTaskItem::GetDescription(bool& showNmuber) const {
    return Describe(
        item, showNmuber,
        {TaskID::NTimeVictory, TaskID::OnceKillKeyAI, TaskID::liveSpecialNpc, TaskID::liveSpecialCampNpc});
}

} // namespace game
