#include "game/campaign/battle/InitGlobalNpc.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/scene/World.h"
#include "game/battle/ExtraControllers.h"
#include "game/campaign/people/HumanBase.h"
#include "game/core/Common.h"
#include "game/core/FormatText.h"
#include "game/core/Util.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/AITransform.h"
#include "game/world/animals/SendOnRoute.h"

namespace game {

namespace {

class Atmosphere : public IBattleCtrl { // for duels; campaign battles have a node step for it
  public:
    explicit Atmosphere(const LevelInfo&) {}
    ~Atmosphere() override { InitGlobalNpc::Instance().Dispose(); }
    void OnRestart(const LevelInfo& level) override { InitGlobalNpc::Instance().Create(level); }
};
[[maybe_unused]] const bool isAtmosphereRegistered = ExtraControllers::Add<Atmosphere>("Atmosphere");

} // namespace

void InitGlobalNpc::Create(const LevelInfo& level) {
    Dispose();
    for (const GameData::AIItem& creatureEntry : level.AtmosphereAiInfo.aiItems)
        disposeTools_.AddItem(StartOnRoot(CreateAI(creatureEntry)));
}

static float ParseSeconds(const std::string& text) {
    return text.empty() ? 0 : Util::ToFloat(text);
}

Routine InitGlobalNpc::CreateAI(GameData::AIItem creatureEntry) {
    if (const float delay = ParseSeconds(creatureEntry.delayCreate); delay > 0) co_await Seconds(delay);
    CreateAIFuc(creatureEntry, creatureEntry.isTTT);
    if (!creatureEntry.isTTT) co_return;
    constexpr float kShortestSpawnDelay =
        0.1f; // otherwise, an entry with no pause would create one in every frame
    const float minSpawnDelay = std::max(ParseSeconds(creatureEntry.delayBron.text), kShortestSpawnDelay);
    const float maxSpawnDelay = std::max(minSpawnDelay, ParseSeconds(creatureEntry.delayBronMax.text));
    while (true) {
        co_await Seconds(Random::Float(minSpawnDelay, maxSpawnDelay));
        const auto livingCount = std::ranges::count_if(
            aiBases, [&](const auto& ai) { return ai->AiInfo.UID == creatureEntry.UID && !ai->isDead(); });
        if (creatureEntry.maxExistCount <= 0 || livingCount < creatureEntry.maxExistCount)
            CreateAIFuc(creatureEntry, false);
    }
}

void InitGlobalNpc::FromMidRoute(GameData::AIItem& creatureEntry) {
    Texts& pathPoints = creatureEntry.patrolPoint;
    if (pathPoints.size() <= 2) return;
    pathPoints.erase(pathPoints.begin(), pathPoints.begin() + static_cast<long>(pathPoints.size() / 2));
    creatureEntry.createPoint = pathPoints[0];
    if (pathPoints.size() < 2) return;
    const Vector3 startDirection =
        Vector3(Util::ToVector(pathPoints[1], '_')) - Vector3(Util::ToVector(pathPoints[0], '_'));
    if (glm::length(startDirection) == 0) return;
    const float yaw = glm::degrees(std::atan2(startDirection.x, startDirection.z));
    creatureEntry.createDir = "0_" + ToText(yaw < 0 ? yaw + 360 : yaw) + "_0";
}

Ref<SceneObject> InitGlobalNpc::CreatureRoot() {
    constexpr const char* kRootName = "GlobalRoot";
    Ref<SceneObject> root = Find(kRootName);
    return root ? root : engine::Create(kRootName);
}

void InitGlobalNpc::CreateAIFuc(GameData::AIItem creatureEntry, bool startsMidRoute) {
    removedAIs_.clear();
    if (startsMidRoute) FromMidRoute(creatureEntry);
    std::shared_ptr<AIBase> ai;
    if (!creatureEntry.PathName.empty()) {
        ai = SendOnRoute(creatureEntry, creatureEntry.PathName.front());
    } else if (AIInfo aiInfo; aiInfo.ChangeData(creatureEntry)) {
        ai = aiInfo.CreatAI(CreatureRoot());
        if (auto* person = dynamic_cast<HumanBase*>(ai.get())) person->isEnvironmentAI = true;
        if (!ai || !ai->LoadView()) return;
        ai->view()->transform->SetPosition(Util::ToVector(creatureEntry.createPoint, '_'));
        ai->view()->transform->SetEulerAngles(Util::ToVector(creatureEntry.createDir, '_'));
    }
    if (ai) aiBases.push_back(std::move(ai));
}

void InitGlobalNpc::Dispose() {
    disposeTools_.Dispose();
    for (const auto& ai : std::exchange(aiBases, {})) ai->UnloadView();
}

void InitGlobalNpc::FreeOnLastArrow() {
    disposeTools_.Dispose();
    for (const auto& ai : aiBases)
        if (auto* person = dynamic_cast<HumanBase*>(ai.get())) person->FreezeOnLastArrow();
}

void InitGlobalNpc::UnFreeze() {
    for (const auto& ai : aiBases)
        if (auto* person = dynamic_cast<HumanBase*>(ai.get())) person->UnFreezeOnAfterLastArrow();
}

void InitGlobalNpc::RemoveAI(AIBase& ai) {
    const auto removedAI = std::ranges::find(aiBases, &ai, [](const auto& each) { return each.get(); });
    if (removedAI == aiBases.end()) return;
    removedAIs_.push_back(std::move(*removedAI));
    aiBases.erase(removedAI);
}

} // namespace game
