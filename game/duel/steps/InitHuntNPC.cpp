// Creates the node's animals, starts them on their routes, and starts the clock. Each turn gets new animals.
#include "engine/animation/TimelinePlayer.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/duel/match/HuntMatch.h"
#include "game/duel/steps/Steps.h"
#include "game/gun/Role.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/Player.h"
#include "game/time/Timer.h"
#include "game/world/animals/SendOnRoute.h"

namespace game {

namespace {

constexpr float kSecondsWithoutRoute = 10; // for a turn without animals
// Hit points of the tutorial's animals. One hit near the heart kills, and any two hits do.
constexpr float kTutorialHitPoints = 180;
constexpr float kTutorialSeconds = 1e8f; // the tutorial shows no clock, so its time must not run out

void StopRoutes() {
    if (Ref<SceneObject> routeParent = BattleController::Instance().HuntPreyTime())
        for (SceneObject* route : routeParent->Children())
            if (auto timelinePlayer = route->Get<TimelinePlayer>()) timelinePlayer->Stop();
}

// Returns the route chosen before the match. In the tutorial, all animals take a route that is easy to watch,
// and wait at its end until the player hits one.
std::string RouteName(const NodeInfo& node, size_t animalIndex) {
    if (IsTutorial()) return "1280001";
    const auto& pathsByNode = Hunt().AiPaths;
    const auto nodeIndex = static_cast<size_t>(node.nodeID);
    if (nodeIndex < pathsByNode.size() && animalIndex < pathsByNode[nodeIndex].size())
        return pathsByNode[nodeIndex][animalIndex].Path;
    const Texts& routes = node.aiInfo.aiItems[animalIndex].PathName;
    return routes.empty() ? "" : routes.front();
}

} // namespace

Routine InitHuntNPC(HuntMatch&, const NodeInfo& node, E_RunPlace) {
    auto& roster = *Hunt().animals;
    Timer& clock = *Hunt().clock->timeClock;
    roster.ClearAI();
    // `ClearAI` doesn't empty this list. `AddAI` replaces it, but isn't called if the node has no animals.
    roster.CurrentNodeAIs.clear();
    StopRoutes();
    Hunt().CurPlayPreyAnim = nullptr;
    const auto& aiItems = node.aiInfo.aiItems;
    for (size_t i = 0; i < aiItems.size(); ++i) {
        if (aiItems[i].PathName.empty()) continue; // not an animal to hunt
        const std::string routeName = RouteName(node, i);
        if (!Hunt().CurPlayPreyAnim) Hunt().CurPlayPreyAnim = RouteNamed(routeName);
        auto animal = SendOnRoute(aiItems[i], routeName);
        if (!animal) continue;
        roster.AddAI(node.nodeID, aiItems[i].UID, animal);
        if (IsTutorial()) animal->hp = animal->MaxHp = kTutorialHitPoints;
    }
    const float turnSeconds = Hunt().CurPlayPreyAnim ? Hunt().CurPlayPreyAnim->RoundTime : 0;
    clock.SetDefaultTime(turnSeconds <= 0 ? kSecondsWithoutRoute
                         : IsTutorial()   ? kTutorialSeconds
                                          : turnSeconds);
    clock.Restart();
    co_return;
}

} // namespace game
