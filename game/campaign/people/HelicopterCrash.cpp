#include "game/campaign/people/HelicopterCrash.h"

#include <algorithm>

#include "engine/physics/Rigidbody.h"
#include "engine/scene/Layers.h"
#include "game/battle/BattleController.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/presentation/effects/EffectPlay.h"
#include "game/presentation/sound/AudioManager.h"

namespace game {

REGISTER_COMPONENT(HelicopterCrash)

static bool IsPerson(const Collider& collider) {
    return collider.object->layer == Layers::Index("NPC");
}

static Ref<AudioPlayer> PlayCrashSound(EAudioLayer layer, const char* name) {
    return AudioManager::Instance().Play(EAudioChannel::Effect, layer, name);
}

static void PlayCrashEffect(EffectName name, const Transform& helicopterTransform, Ref<SceneObject> parent) {
    if (auto* effects = Battle().effects)
        effects->Play(name, helicopterTransform.Position(), Vector3(0), parent);
}

void HelicopterCrash::DropCrash() {
    for (const Ref<MeshCollider>& hull : object->AllBelow<MeshCollider>()) hull->SetEnabled(false);
    const Ref<Rigidbody> body = object->GetOrAdd<Rigidbody>();
    body->gravity = true;
    body->kinematic = false;
    canCatchFire_ = true;
}

void HelicopterCrash::OnCollisionEnter(Collider& other) {
    if (!canCatchFire_ || IsPerson(other)) return;
    canCatchFire_ = false;
    PlayCrashSound(EAudioLayer::Battle_Effect, "can");
    PlayCrashEffect(EffectName::Exp_ZSJ_tian, *transform, BattleController::Instance().effectTransform());
    PlayCrashEffect(EffectName::ZhiShengJi_Huo, *transform, object);
    fallSound_ = AudioManager::Instance().PlayFollow(EAudioChannel::Effect, EAudioLayer::Battle_Effect,
                                                     object, "zhishengjizhuilou");
    if (HelicoptersEffectObj) HelicoptersEffectObj->SetActive(false);
    StartRoutine(this, HelicoptersDrop());
}

Routine HelicopterCrash::HelicoptersDrop() {
    co_await RealSeconds(1);
    canExplode_ = true;
}

void HelicopterCrash::OnPhysicsStep() {
    if (!canExplode_) return;
    const Ref<Rigidbody> body = Get<Rigidbody>();
    const std::vector<Ref<Collider>> touchedColliders =
        body ? body->Touching() : std::vector<Ref<Collider>>();
    if (std::ranges::any_of(touchedColliders,
                            [](const Ref<Collider>& each) { return each && !IsPerson(*each); }))
        Explode();
}

void HelicopterCrash::Explode() {
    canExplode_ = false;
    OnDisabled();
    if (!intact || !debris) return;
    PlayCrashSound(EAudioLayer::Bomb, "zhishengjibaozha");
    PlayCrashEffect(EffectName::Exp_ZSJ_dimian, *transform, BattleController::Instance().effectTransform());
    intact->SetActive(false);
    debris->SetActive(true);
}

void HelicopterCrash::OnDisabled() {
    if (Ref<AudioPlayer> fallSound = std::exchange(fallSound_, nullptr))
        AudioManager::Instance().OnPlayEnd(fallSound);
}

} // namespace game
