#include "game/campaign/people/Surroundings.h"

#include "engine/navigation/NavAgent.h"
#include "game/battle/BattleController.h"
#include "game/battle/HuntEvents.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/people/AIPerception.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/spare/core/GameUtil.h"
#include "game/world/WorldEvents.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/AITransform.h"

namespace game {

REGISTER_COMPONENT(Surroundings)

constexpr Vector3 kMeshHalfExtent{70, 30, 70}; // metres to each side of the first person

void Surroundings::Prepare(Vector3 meshCenter) {
    const Ref<SceneObject> peopleParent = BattleController::Instance().aiTransform();
    if (!peopleParent || peopleParent->Get<Surroundings>()) return;
    NavAgent::land =
        NavMesh::Build(meshCenter - kMeshHalfExtent, meshCenter + kMeshHalfExtent, Util::BuildLayer());
    peopleParent->Add<Surroundings>()->RegisterEvents();
}

void Surroundings::RegisterEvents() {
    EventCenter::GetEvent(ConstKey::Event_PlayerShot)->Register(this, &Surroundings::OnShot);
    EventCenter::GetEvent(ConstKey::Event_Hunt_BuletFire)->Register(this, &Surroundings::OnHuntShot);
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Register(this, &Surroundings::OnAiDead);
}

void Surroundings::OnDestroyed() {
    NavAgent::land = nullptr;
    AIPerception::Instance().ClearSound();
}

void Surroundings::OnShot() {
    const Ref<Role> hunter = Player::player ? Player::player->role : nullptr;
    if (!hunter) return;
    AIPerception::Instance().Add({.soundName = "Shot",
                                  .soundType = AudioType::Fire,
                                  .from = hunter->transform->Position(),
                                  .soundRadius = 120,
                                  .soundLength = 1,
                                  .soundLevel = 2});
}

// Makes a death audible to everybody, if the level entry says so.
void Surroundings::OnAiDead(Ref<AIBase> ai, Ref<IHitObject>, const std::vector<KillWayInfo>&) {
    if (!ai->AiInfo.isDieWarning || !ai->view()) return;
    AIPerception::Instance().Add({.soundName = "Wail",
                                  .from = ai->view()->transform->Position(),
                                  .soundRadius = 10000,
                                  .soundLength = 10000,
                                  .soundLevel = 1,
                                  .diffuseSpeed = 0.3f});
}

void Surroundings::OnHuntShot(bool isFired) {
    if (isFired) OnShot();
}

} // namespace game
