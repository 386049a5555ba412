#include "game/world/animals/SendOnRoute.h"

#include "engine/base/Log.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/Util.h"
#include "game/world/levels/Mission.h"

namespace game {

static Ref<SceneObject> FindRoute(const std::string& routeName) {
    Ref<SceneObject> allRoutes = BattleController::Instance().HuntPreyTime();
    return allRoutes && !routeName.empty() ? allRoutes->Child(routeName) : nullptr;
}

Ref<PlayPreyAnim> RouteNamed(const std::string& routeName) {
    Ref<SceneObject> route = FindRoute(routeName);
    Ref<PlayPreyAnim> signalReceiver = route ? route->FirstBelow<PlayPreyAnim>() : nullptr;
    if (signalReceiver) signalReceiver->ReadPath();
    return signalReceiver;
}

static std::shared_ptr<AIBase> LogMissingAnimal(const GameData::AIItem& item, const std::string& reason) {
    const Ref<Mission> mission = Hunt().m_mission;
    Log::Error("Hunt/leveldata/" + (mission ? std::to_string(mission->missionID) : "?") +
               ".json: animal UID " + std::to_string(item.UID) + " can't be created: " + reason);
    return nullptr;
}

std::shared_ptr<AIBase> SendOnRoute(const GameData::AIItem& item, const std::string& routeName) {
    Ref<SceneObject> route = FindRoute(routeName);
    Ref<TimelinePlayer> timeline = route ? route->Get<TimelinePlayer>() : nullptr;
    Ref<SceneObject> mover = route ? route->Child("Move") : nullptr;
    Ref<PlayPreyAnim> signalReceiver = RouteNamed(routeName);
    if (!timeline || !mover || !signalReceiver)
        return LogMissingAnimal(item, "this ground has no route " + routeName);
    AIInfo animalInfo;
    if (!animalInfo.ChangeData(item))
        return LogMissingAnimal(item, "there is no prey " + std::to_string(item.ID));
    std::shared_ptr<AIBase> animal = animalInfo.CreatAI(mover);
    if (!animal) return LogMissingAnimal(item, "there is no such kind");
    animal->CurPath = routeName;
    if (!animal->LoadView()) return LogMissingAnimal(item, "there is no model " + item.specialModel);

    Util::SetPosZero(animal->aiView->object);
    // The scope must open at the same point beside the animal as in the recordings that the rival replays, so
    // this point depends only on route, animal and mission.
    const Ref<Mission> mission = Hunt().m_mission;
    animal->aiView->ChooseOpening(Util::ToInt(routeName) % 100 + animal->ID() +
                                  (mission ? mission->missionID : 0));
    signalReceiver->CurPreyId = animal->ID();
    signalReceiver->ai = animal->aiView;
    animal->aiView->Timeline = timeline;
    timeline->Stop();
    timeline->Evaluate();
    timeline->Play();
    return animal;
}

} // namespace game
