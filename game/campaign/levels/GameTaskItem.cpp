#include "game/campaign/levels/GameTaskItem.h"

#include <algorithm>

#include "game/core/EventCenter.h"
#include "game/core/LanguageController.h"
#include "game/data/DataMgr.h"
#include "game/world/WorldEvents.h"

namespace game {

GameTaskItem::GameTaskItem(const TaskItem& taskItem) : item(taskItem) {
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Register(this, &GameTaskItem::ForwardDeathIfStarted);
}

std::shared_ptr<GameTaskItem> GameTaskItem::Create(const TaskItem& taskItem) {
    return TaskKinds::Make(ToText(taskItem.taskName), taskItem);
}

void GameTaskItem::Dispose() {
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Unregister(this, &GameTaskItem::ForwardDeathIfStarted);
}

// The tasks of all nodes exist from the start of the battle. Those of later nodes mustn't count deaths yet.
void GameTaskItem::ForwardDeathIfStarted(Ref<AIBase> ai, Ref<IHitObject> hitPart,
                                         const std::vector<KillWayInfo>& killWays) {
    if (IsStart) OnAiDead(ai, hitPart, killWays);
}

// ---- Texts for the player ----

static std::string DescribeTask(const TaskItem& taskItem, bool& canShowProgress,
                                std::initializer_list<TaskID> tasksWithoutProgress) {
    canShowProgress =
        !taskItem.param1.empty() &&
        std::ranges::find(tasksWithoutProgress, taskItem.taskName) == tasksWithoutProgress.end();
    if (!taskItem.taskDescrip.empty()) return Words(taskItem.taskDescrip);
    const auto& textKeys = DataMgr::Instance().TaskDescritionDic();
    const auto textKey = textKeys.find(ToText(taskItem.taskName));
    if (textKey == textKeys.end()) return "";
    const std::string text = Words(textKey->second);
    return taskItem.param1.empty() ? text : FormatText(text, taskItem.param1);
}

std::string GetDescription(const TaskItem& taskItem, bool& showNmuber) {
    return DescribeTask(taskItem, showNmuber, {TaskID::NTimeVictory, TaskID::OnceKillKeyAI});
}

std::string GameTaskItem::GetDescription(bool& showNmuber) const {
    return DescribeTask(
        item, showNmuber,
        {TaskID::NTimeVictory, TaskID::OnceKillKeyAI, TaskID::liveSpecialNpc, TaskID::liveSpecialCampNpc});
}

} // namespace game
