#include "game/battle/BattleAICtrl.h"

#include <algorithm>
#include <set>

#include "engine/physics/Physics.h"
#include "game/data/levels/LevelInfo.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"

namespace game {

void BattleAICtrl::AddAI(int nodeID, int UID, std::shared_ptr<AIBase> ai) {
    matchAnimals_.push_back(ai);
    // Keeps the animals of one `AIItem` next to each other, even if others were added in between.
    auto lastOfItem = std::find_if(roster_.rbegin(), roster_.rend(), [&](const Entry& entry) {
        return entry.nodeID == nodeID && entry.UID == UID;
    });
    roster_.insert(lastOfItem == roster_.rend() ? roster_.end() : lastOfItem.base(),
                   Entry{nodeID, UID, std::move(ai)});
    CurrentNodeAIs.clear();
    for (const Entry& entry : roster_)
        if (entry.nodeID == curNodeID_) CurrentNodeAIs.push_back(entry.ai.get());
}

void BattleAICtrl::RemoveAI(AIBase& ai) {
    ai.UnloadView();
    std::erase_if(roster_, [&](const Entry& entry) { return entry.ai.get() == &ai; });
}

void BattleAICtrl::ClearAI() {
    for (const Entry& entry : std::exchange(roster_, {})) entry.ai->UnloadView();
}

void BattleAICtrl::HideAllAI() {
    for (const Ref<AIBase>& ai : CurrentNodeAIs)
        if (ai && ai->aiView) ai->aiView->object->SetActive(false);
}

std::vector<KillWayInfo> BattleAICtrl::GetKillWay(Ref<AIBase>, Ref<IHitObject>, Ref<IAttackObject>) const {
    return {};
}

void BattleAICtrl::OnRestart(const LevelInfo& level) {
    ClearAI();
    CurrentNodeAIs.clear();
    matchAnimals_.clear();
    preloadedAnimals_.clear();
    curNodeID_ = 0;
    PreloadModels(level);
}

// Loads each animal's model, and casts a ray at it and at the ground below. Both are slow the first time, so
// they are done in advance, behind the loading screen.
void BattleAICtrl::PreloadModels(const LevelInfo& level) {
    std::set<std::string> models;
    for (const NodeInfo& node : level.nodeInfos)
        for (const GameData::AIItem& item : node.aiInfo.aiItems) {
            AIInfo info;
            if (item.PathName.empty()) continue;
            if (!models.insert(item.specialModel).second || !info.ChangeData(item)) continue;
            auto animal = info.CreatAI(BattleController::Instance().aiTransform());
            if (!animal || !animal->LoadView()) continue;
            Physics::Ray(animal->view()->transform->Position() + kUp * 9.0f, -kUp, 20);
            animal->view()->object->SetActive(false);
            preloadedAnimals_.push_back(std::move(animal));
        }
}

void BattleAICtrl::OnNextEvent(const NodeInfo* previousNode, const NodeInfo& node) {
    for (const Entry& entry : std::vector<Entry>(roster_))
        if (previousNode && entry.nodeID == curNodeID_ && entry.ai->AiInfo.NodeHandle == NodeHandle::Delete)
            entry.ai->Destroy();
    curNodeID_ = node.nodeID;
}

void BattleAICtrl::OnExit(OutGameStation) {
    OnRestart({});
}

} // namespace game
