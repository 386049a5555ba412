#include "game/battle/BattleController.h"

#include "engine/scene/World.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/GamePlay.h"

namespace game {

static Ref<SceneObject> Place(const char* name) {
    Ref<SceneObject> battle = engine::Find("BattleController");
    return battle ? battle->Child(name) : nullptr;
}

BattleController::BattleController() : battleHuntController(std::make_unique<BattleHuntController>()) {}
BattleController::~BattleController() = default;

AsyncLoadProcess BattleController::Init(AsyncLoadProcess process) {
    process.Reset();
    GameStation = game::GameStation::UI;
    process.SetComplete();
    return process;
}

Ref<SceneObject> BattleController::roleTransform() {
    return Place("Role");
}
Ref<SceneObject> BattleController::BattleStartTimelineMove() {
    Ref<SceneObject> role = roleTransform();
    return role ? role->Child(0) : nullptr;
}
Ref<SceneObject> BattleController::HuntPreyTime() {
    return Place("HuntPreyTime");
}
Ref<SceneObject> BattleController::aiTransform() {
    return Place("AICreator");
}
Ref<SceneObject> BattleController::effectTransform() {
    return Place("EffectPool");
}

} // namespace game
