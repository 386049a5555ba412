// Sends the node's animals off on their routes, and starts the clock. Each turn meets them anew.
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

constexpr float kTurnWithoutRoute = 10; // seconds: there is nothing to hunt
constexpr float kFirstPrey = 180;       // hit points: it falls to the first hit in the body
constexpr float kLesson = 1e8f;         // seconds: no clock is shown in it, so none runs out

void StopRoutes() {
    if (Ref<SceneObject> routes = BattleController::Instance().HuntPreyTime())
        for (SceneObject* route : routes->Children())
            if (auto player = route->Get<engine::TimelinePlayer>()) player->Stop();
}

// As it was chosen before the match. In the tutorial all run where a beginner sees them well, and at the end
// they rest there until he hits one.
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
    roster.CurrentNodeAIs.clear(); // nobody may come: then there is nothing to hunt
    StopRoutes();
    Hunt().CurPlayPreyAnim = nullptr;
    const auto& items = node.aiInfo.aiItems;
    for (size_t i = 0; i < items.size(); ++i) {
        if (items[i].PathName.empty()) continue; // somebody who isn't hunted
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
