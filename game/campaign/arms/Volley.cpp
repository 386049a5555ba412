// The shots of a `FieldGun`: where they go, whom they hurt, and how they look and sound.
#include <algorithm>

#include "engine/base/Random.h"
#include "engine/frame/Tween.h"
#include "engine/render/Camera.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleController.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/arms/FieldGun.h"
#include "game/campaign/arms/LastBullet.h"
#include "game/core/EventCenter.h"
#include "game/gun/Role.h"
#include "game/gun/hit/ShotScore.h"
#include "game/online/phone/SDKManager.h"
#include "game/presentation/effects/EffectPlay.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntAnimalPart.h"

namespace game {

namespace {

struct ShotEffects {
    E_GunType type;
    int vibrationEffect; // below 0: none
    EffectName muzzleFlash;
    std::optional<EffectName> tracer;
    float tracerSpeed;
};
constexpr ShotEffects kShotEffects[] = {
    {E_GunType::Default, -1, EffectName::Muzzle_qiang, {}, 350},
    {E_GunType::Sniper, 0, EffectName::Muzzle_qiang, EffectName::Zidan_Player_02, 800},
    {E_GunType::Rifle, 1, EffectName::Muzzle_qiang, EffectName::Zidan_Player_02, 300},
    {E_GunType::ShotGun, 5, EffectName::Muzzle_qiang_02, EffectName::Zidan_Player_xiandan_guiji, 300},
    {E_GunType::pistol, -1, EffectName::Muzzle_Player_Pistol, EffectName::Zidan_Player_02, 350},
};
const ShotEffects& ShotEffectsOf(E_GunType type) {
    auto found = std::ranges::find(kShotEffects, type, &ShotEffects::type);
    return found == std::end(kShotEffects) ? kShotEffects[0] : *found;
}

// Moves the colliders of all living animals to their current pose, because rays would hit the old one.
void UpdateAnimalColliders() {
    const auto* animals = Battle().animals;
    if (!animals) return;
    for (const Ref<AIBase>& each : animals->CurrentNodeAIs)
        if (each && !each->isDead() && each->aiView) each->aiView->BackMeshCollider();
}

// Calculates the damage like the hunt's rifle: by the distance between the shot and the brain or heart.
float DamageOn(const HuntAnimalPart& part, Vector3 hitPoint, Vector3 shotDirection, float gunDamage) {
    const HuntAITransform& animalView = *part.HuntAiTransform;
    if (!animalView.HuntingPrey) return gunDamage;
    std::vector<RingCenter> organs;
    for (const Ref<HuntAnimalPart>& each : animalView.AnimalParts)
        if (each && each->IsRed()) organs.push_back({each->PartType, each->transform->Position()});
    if (organs.empty()) organs.push_back({part.PartType, part.transform->Position()});
    const ShotRing ring = CalcRing(animalView.HuntingPrey.get(), part.PartType, organs,
                                   animalView.transform->WorldToLocal(), hitPoint, shotDirection);
    return CalcDamage(*animalView.HuntingPrey, ring.Ring, {.Damage = gunDamage});
}

} // namespace

void PlayGunSound(const std::string& name) {
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Gun, name);
}

// ---- Where it goes ----

Vector3 FieldGun::DirectionThrough(Vector2 screenPoint) const {
    const Camera& camera = *role->camera->environCamera->camera;
    return Normalized(camera.ScreenToWorld({screenPoint, 5}) - camera.ScreenToWorld({screenPoint, 1}));
}

BulletInfo FieldGun::JudgeRaycastHit(Vector3 direction) const {
    constexpr float kDamage = 1; // unused: `HumanBase` and `ApplyHit` calculate the damage
    return TraceBullet(role->camera->environCamera->transform->Position(), direction,
                       std::make_shared<FieldBullet>(role, kDamage, direction, WeaponInfo.type));
}

bool FieldGun::JudgeAttackFriend(Vector2 screenPoint) const {
    for (const RayHit& hit : JudgeRaycastHit(DirectionThrough(screenPoint)).raycastHits)
        if (const Ref<AIBase> creature = CreatureOf(hit);
            creature && creature->AiInfo.camp == AIType::Friend) {
            EventCenter::Dispatch(ConstKey::Event_PlayerAttackFriend);
            return true;
        }
    return false;
}

void FieldGun::FireBullets(const std::vector<Vector3>& directions) {
    UpdateAnimalColliders();
    std::vector<BulletInfo> shots;
    for (Vector3 direction : directions) {
        shots.push_back(JudgeRaycastHit(direction));
        RemoveRepetHit(shots.back());
    }
    role->AddBuff(BuffID::GunFireEffect);
    PlayShotEffects();
    if (Battle().JudegeLastArrow(shots))
        FireLastBullt(*this, shots);
    else
        BulletInfoTakeEffect(shots);
    role->RemoveBuff(BuffID::GunFireEffect);
    EventCenter::Dispatch(ConstKey::Event_PlayerShot);
}

// ---- What it does ----

void FieldGun::BulletInfoTakeEffect(const std::vector<BulletInfo>& shots) {
    for (const BulletInfo& shot : shots) {
        for (size_t i = 0; i < shot.targets.size(); ++i)
            // Null if an earlier shot has destroyed the target.
            if (shot.targets[i]) ApplyHit(shot, i, 1 / static_cast<float>(shots.size()));
        ShowTracer(shot.endPoint);
    }
}

// `OnHit` hurts people. Animals only bleed from it, so their damage is applied here.
void FieldGun::ApplyHit(const BulletInfo& shot, size_t targetIndex, float damageFraction) {
    shot.targets[targetIndex]->OnHit(*shot.bullet, shot.raycastHits[targetIndex]);
    const Ref<HuntAnimalPart> part = shot.targets[targetIndex].As<HuntAnimalPart>();
    const Ref<AIBase> animal = part ? part->aiBase() : nullptr;
    if (!animal || animal->isDead()) return;
    const Vector3 velocity = shot.bullet->velocity;
    animal->Hurt(damageFraction * DamageOn(*part, shot.raycastHits[targetIndex].point, velocity, GetDamage()),
                 part, velocity);
    if (BattleController::Instance().CurrentBattleType() == BattleType::Hunt) return;
    EventCenter::Dispatch(ConstKey::Event_AiHurt, part, animal);
    EventCenter::Dispatch(ConstKey::Event_AiBeHurt, part, animal, shot.bullet.get());
}

void FieldGun::PlayShotEffects() {
    const ShotEffects& shotEffects = ShotEffectsOf(GunType);
    const bool isRivalShot = GunType == E_GunType::Sniper &&
                             BattleController::Instance().CurrentBattleType() == BattleType::Hunt &&
                             !Hunt().IsPlayerRound;
    if (shotEffects.vibrationEffect >= 0 && !isRivalShot)
        SDKManager::Instance().MyCommonSDK.CretePredefinedC(shotEffects.vibrationEffect);
    const auto& sound = WeaponInfo.IsContainSilencer() ? gunView->SilencerFireAudio : gunView->FireAudio;
    if (sound) PlayGunSound(sound->name);
    if (gunView->DrawboltAudio && currentBulletCount > 0)
        After(1, engine::Clock::Scaled, [name = gunView->DrawboltAudio->name] { PlayGunSound(name); });
    if (GunType == E_GunType::ShotGun)
        After(0.5f, engine::Clock::Scaled, [] { PlayGunSound("xiandankeluodi"); });

    auto* effects = Battle().effects;
    if (!effects || role->ContainBuff(BuffID::GunAim)) return;
    const Ref<Transform> muzzle = gunView->bulletFirePoint;
    const Vector3 flashScale(GunType == E_GunType::Rifle ? 0.5f : 1);
    if (auto flash = effects->Play(shotEffects.muzzleFlash, muzzle->Position(), flashScale)) {
        const Transform& cameraTransform = *role->camera->environCamera->transform;
        const float roll = GunType == E_GunType::Rifle ? static_cast<float>(Random::Int(0, 90)) : 0;
        flash->effect->transform->SetRotation(cameraTransform.Rotation() * FromEuler({0, 0, roll}));
        flash->SetDispear(true);
    }
}

void FieldGun::ShowTracer(Vector3 tracerEnd) {
    constexpr float kMuzzleDistance = 2, kScopeDrop = 0.5f, kMaxFlightSeconds = 0.2f;
    const ShotEffects& shotEffects = ShotEffectsOf(GunType);
    auto* effects = Battle().effects;
    if (!effects || !shotEffects.tracer) return;
    const Transform& cameraTransform = *role->camera->environCamera->transform;
    Vector3 tracerStart = gunView->bulletFirePoint->Position() + kMuzzleDistance * cameraTransform.Forward();
    if (role->ContainBuff(BuffID::GunAim)) tracerStart -= kScopeDrop * cameraTransform.Up();
    auto tracer = effects->Play(*shotEffects.tracer, tracerStart);
    if (!tracer) return;
    const Ref<Transform> tracerTransform = tracer->effect->transform;
    tracerTransform->SetForward(Normalized(tracerEnd - tracerStart));
    TweenPosition(
        tracerTransform, tracerEnd,
        std::min(kMaxFlightSeconds, glm::distance(tracerStart, tracerEnd) / shotEffects.tracerSpeed))
        .Eased(Ease::Linear)
        .OnComplete([tracer] { tracer->Recover(); });
}

} // namespace game
