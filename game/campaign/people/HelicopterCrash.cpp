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

static Ref<AudioPlayer> Sound(EAudioLayer layer, const char* name) {
    return AudioManager::Instance().Play(EAudioChannel::Effect, layer, name);
}

static void Show(EffectName name, const Transform& at, Ref<SceneObject> on) {
    if (auto* effects = Battle().effects) effects->Play(name, at.Position(), Vector3(0), on);
}

void HelicopterCrash::DropCrash() {
    for (const Ref<MeshCollider>& hull : object->AllBelow<MeshCollider>()) hull->SetEnabled(false);
    const Ref<Rigidbody> body = object->GetOrAdd<Rigidbody>();
    body->gravity = true;
    body->kinematic = false;
    canCollisionEnter_ = true;
}

void HelicopterCrash::OnCollisionEnter(Collider& other) {
    if (!canCollisionEnter_ || IsPerson(other)) return;
    canCollisionEnter_ = false;
    Sound(EAudioLayer::Battle_Effect, "can");
    Show(EffectName::Exp_ZSJ_tian, *transform, BattleController::Instance().effectTransform());
    Show(EffectName::ZhiShengJi_Huo, *transform, object);
    falling_ = AudioManager::Instance().PlayFollow(EAudioChannel::Effect, EAudioLayer::Battle_Effect, object,
                                                   "zhishengjizhuilou");
    if (HelicoptersEffectObj) HelicoptersEffectObj->SetActive(false);
    StartRoutine(this, HelicoptersDrop());
}

Routine HelicopterCrash::HelicoptersDrop() {
    co_await RealSeconds(1);
    isDrop_ = true;
}

void HelicopterCrash::OnPhysicsStep() {
    if (!isDrop_) return;
    const Ref<Rigidbody> body = Get<Rigidbody>();
    const std::vector<Ref<Collider>> touched = body ? body->Touching() : std::vector<Ref<Collider>>();
    if (std::ranges::any_of(touched, [](const Ref<Collider>& each) { return each && !IsPerson(*each); }))
        Explode();
}

void HelicopterCrash::Explode() {
    isDrop_ = false;
    OnDisabled();
    if (!intact || !debris) return;
    Sound(EAudioLayer::Bomb, "zhishengjibaozha");
    Show(EffectName::Exp_ZSJ_dimian, *transform, BattleController::Instance().effectTransform());
    intact->SetActive(false);
    debris->SetActive(true);
}

void HelicopterCrash::OnDisabled() {
    if (Ref<AudioPlayer> sound = std::exchange(falling_, nullptr)) AudioManager::Instance().OnPlayEnd(sound);
}

} // namespace game
