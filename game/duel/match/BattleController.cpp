#include "game/battle/BattleController.h"

#include "engine/scene/World.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/core/GamePlay.h"

namespace game {

// ---- The controllers ----

void BattleControllerBase::Append(std::shared_ptr<IBattleCtrl> ctrl) {
    m_battleCtrl.push_back(std::move(ctrl));
    animals = GetCtrl<BattleAICtrl>();
    player = GetCtrl<BattlePlayerCtrl>();
    clock = GetCtrl<BattleTimerCtrl>();
    effects = GetCtrl<BattleEffectCtrl>();
}

void BattleControllerBase::Clear() {
    animals = nullptr;
    player = nullptr;
    clock = nullptr;
    effects = nullptr;
    m_battleCtrl.clear();
}

// ---- The scene ----

static Ref<SceneObject> BattleControllerChild(const char* name) {
    Ref<SceneObject> battleObject = Find("BattleController");
    return battleObject ? battleObject->Child(name) : nullptr;
}

BattleController::BattleController()
    : battleHuntController(std::make_unique<BattleHuntController>()),
      CurrentController(battleHuntController.get()) {}
BattleController::~BattleController() = default;

AsyncLoadProcess BattleController::Init(AsyncLoadProcess process) {
    process.Reset();
    GameStation = game::GameStation::UI;
    process.SetComplete();
    return process;
}

Ref<SceneObject> BattleController::roleTransform() {
    return BattleControllerChild("Role");
}
Ref<SceneObject> BattleController::BattleStartTimelineMove() {
    Ref<SceneObject> role = roleTransform();
    return role ? role->Child(0) : nullptr;
}
Ref<SceneObject> BattleController::HuntPreyTime() {
    return BattleControllerChild("HuntPreyTime");
}
Ref<SceneObject> BattleController::aiTransform() {
    return BattleControllerChild("AICreator");
}
Ref<SceneObject> BattleController::effectTransform() {
    return BattleControllerChild("EffectPool");
}

} // namespace game
