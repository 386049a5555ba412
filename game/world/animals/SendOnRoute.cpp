#include "game/world/animals/SendOnRoute.h"

#include "engine/base/Log.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/Util.h"
#include "game/world/levels/Mission.h"

namespace game {

static Ref<SceneObject> Route(const std::string& path) {
    Ref<SceneObject> routes = BattleController::Instance().HuntPreyTime();
    return routes && !path.empty() ? routes->Child(path) : nullptr;
}

Ref<PlayPreyAnim> RouteNamed(const std::string& path) {
    Ref<SceneObject> route = Route(path);
    Ref<PlayPreyAnim> signals = route ? route->FirstBelow<PlayPreyAnim>() : nullptr;
    if (signals) signals->ReadPath();
    return signals;
}

static std::shared_ptr<AIBase> LogMissing(const GameData::AIItem& item, const std::string& why) {
    const Ref<Mission> mission = Hunt().m_mission;
    Log::Error("Hunt/leveldata/" + (mission ? std::to_string(mission->missionID) : "?") +
               ".json: animal UID " + std::to_string(item.UID) + " can't be created: " + why);
    return nullptr;
}

std::shared_ptr<AIBase> SendOnRoute(const GameData::AIItem& item, const std::string& path) {
    Ref<SceneObject> route = Route(path);
    Ref<TimelinePlayer> timeline = route ? route->Get<TimelinePlayer>() : nullptr;
    Ref<SceneObject> move = route ? route->Child("Move") : nullptr;
    Ref<PlayPreyAnim> signals = RouteNamed(path);
    if (!timeline || !move || !signals) return LogMissing(item, "this ground has no route " + path);
    AIInfo info;
    if (!info.ChangeData(item)) return LogMissing(item, "there is no prey " + std::to_string(item.ID));
    std::shared_ptr<AIBase> animal = info.CreatAI(move);
    if (!animal) return LogMissing(item, "there is no such kind");
    animal->CurPath = path;
    if (!animal->LoadView()) return LogMissing(item, "there is no model " + item.specialModel);

    Util::SetPosZero(animal->aiView->object);
    // The scope must open at the same point beside the animal as in the recordings that the rival replays, so
    // this point depends only on route, animal and mission.
    const Ref<Mission> mission = Hunt().m_mission;
    animal->aiView->ChooseOpening(Util::ToInt(path) % 100 + animal->ID() +
                                  (mission ? mission->missionID : 0));
    signals->CurPreyId = animal->ID();
    signals->ai = animal->aiView;
    animal->aiView->Timeline = timeline;
    timeline->Stop();
    timeline->Evaluate();
    timeline->Play();
    return animal;
}

} // namespace game
