#include "game/battle/BattleAICtrl.h"

#include <algorithm>
#include <set>

#include "engine/physics/Physics.h"
#include "game/data/levels/LevelInfo.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"

namespace game {

void BattleAICtrl::AddAI(int nodeID, int itemUID, std::shared_ptr<AIBase> animal) {
    matchAnimals_.push_back(animal);
    // Keeps the animals of one `AIItem` next to each other, even if others were added in between.
    auto lastAnimalOfItem =
        std::find_if(roster_.rbegin(), roster_.rend(), [&](const RosterAnimal& rosterAnimal) {
            return rosterAnimal.nodeID == nodeID && rosterAnimal.itemUID == itemUID;
        });
    roster_.insert(lastAnimalOfItem == roster_.rend() ? roster_.end() : lastAnimalOfItem.base(),
                   RosterAnimal{nodeID, itemUID, std::move(animal)});
    CurrentNodeAIs.clear();
    for (const RosterAnimal& rosterAnimal : roster_)
        if (rosterAnimal.nodeID == curNodeID_) CurrentNodeAIs.push_back(rosterAnimal.animal.get());
}

void BattleAICtrl::RemoveAI(AIBase& animal) {
    animal.UnloadView();
    std::erase_if(roster_,
                  [&](const RosterAnimal& rosterAnimal) { return rosterAnimal.animal.get() == &animal; });
}

void BattleAICtrl::ClearAI() {
    for (const RosterAnimal& rosterAnimal : std::exchange(roster_, {})) rosterAnimal.animal->UnloadView();
}

void BattleAICtrl::HideAllAI() {
    for (const Ref<AIBase>& animal : CurrentNodeAIs)
        if (animal && animal->aiView) animal->aiView->object->SetActive(false);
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
    std::set<std::string> loadedModels;
    for (const NodeInfo& node : level.nodeInfos)
        for (const GameData::AIItem& item : node.aiInfo.aiItems) {
            AIInfo animalInfo;
            if (item.PathName.empty()) continue;
            if (!loadedModels.insert(item.specialModel).second || !animalInfo.ChangeData(item)) continue;
            auto animal = animalInfo.CreatAI(BattleController::Instance().aiTransform());
            if (!animal || !animal->LoadView()) continue;
            Physics::Ray(animal->view()->transform->Position() + kUp * 9.0f, -kUp, 20);
            animal->view()->object->SetActive(false);
            preloadedAnimals_.push_back(std::move(animal));
        }
}

void BattleAICtrl::OnNextEvent(const NodeInfo* previousNode, const NodeInfo& node) {
    for (const RosterAnimal& rosterAnimal : std::vector<RosterAnimal>(roster_))
        if (previousNode && rosterAnimal.nodeID == curNodeID_ &&
            rosterAnimal.animal->AiInfo.NodeHandle == NodeHandle::Delete)
            rosterAnimal.animal->Destroy();
    curNodeID_ = node.nodeID;
}

void BattleAICtrl::OnExit(OutGameStation) {
    OnRestart({});
}

} // namespace game
