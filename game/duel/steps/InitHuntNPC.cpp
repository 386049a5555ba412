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

constexpr float kTurnWithoutRoute = 10; // seconds; for a turn without animals
// Hit points of the tutorial's animals. One hit near the heart kills, and any two hits do.
constexpr float kFirstPrey = 180;
constexpr float kLesson = 1e8f; // seconds; the tutorial shows no clock, so its time must not run out

void StopRoutes() {
    if (Ref<SceneObject> routes = BattleController::Instance().HuntPreyTime())
        for (SceneObject* route : routes->Children())
            if (auto player = route->Get<TimelinePlayer>()) player->Stop();
}

// Returns the route chosen before the match. In the tutorial, all animals take a route that is easy to watch,
// and wait at its end until the player hits one.
std::string RouteOf(const NodeInfo& node, size_t animal) {
    if (IsTutorial()) return "1280001";
    const auto& paths = Hunt().AiPaths;
    const auto place = static_cast<size_t>(node.nodeID);
    if (place < paths.size() && animal < paths[place].size()) return paths[place][animal].Path;
    const Texts& routes = node.aiInfo.aiItems[animal].PathName;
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
    const auto& items = node.aiInfo.aiItems;
    for (size_t i = 0; i < items.size(); ++i) {
        if (items[i].PathName.empty()) continue; // not an animal to hunt
        const std::string path = RouteOf(node, i);
        if (!Hunt().CurPlayPreyAnim) Hunt().CurPlayPreyAnim = RouteNamed(path);
        auto animal = SendOnRoute(items[i], path);
        if (!animal) continue;
        roster.AddAI(node.nodeID, items[i].UID, animal);
        if (IsTutorial()) animal->hp = animal->MaxHp = kFirstPrey;
    }
    const float time = Hunt().CurPlayPreyAnim ? Hunt().CurPlayPreyAnim->RoundTime : 0;
    clock.SetDefaultTime(time <= 0 ? kTurnWithoutRoute : IsTutorial() ? kLesson : time);
    clock.Restart();
    co_return;
}

} // namespace game
