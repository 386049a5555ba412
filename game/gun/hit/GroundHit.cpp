#include "game/gun/hit/GroundHit.h"

#include "engine/scene/Layers.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/presentation/effects/EffectController.h"
#include "game/presentation/ground/GroundSounds.h"
#include "game/presentation/sound/AudioManager.h"

namespace game {

namespace {

// Returns the ground's name as in the names of sounds, such as "Grass". Empty for rock, wood and walls, whose
// sound is played by the bullet.
std::string GroundName(const SceneObject& hitObject) {
    const std::string& layerName = Layers::Name(hitObject.layer);
    const Ref<GroundSounds> groundSounds = GroundSounds::Instance();
    if (!groundSounds || (layerName != "Ground" && layerName != "Water")) return "";
    return hitObject.name == "water" ? groundSounds->water : groundSounds->land;
}

EffectName SurfaceEffect(const std::string& groundName) {
    if (groundName == "Grass") return EffectName::Hit_Grass;
    if (groundName == "Snow" || groundName == "Ice") return EffectName::Hit_Snow;
    if (groundName == "Sand") return EffectName::Hit_Sand;
    return groundName == "Water" ? EffectName::Hit_Shui : EffectName::Hit_Concrete;
}

} // namespace

void ShowGroundHit(const RayHit& hit, Vector3 shotDirection) {
    const std::string groundName = GroundName(*hit.collider->object);
    if (!groundName.empty())
        AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Gun, "zidan_" + groundName);
    auto* effects = Battle().effects;
    auto dust = effects ? effects->Play(SurfaceEffect(groundName), hit.point) : nullptr;
    // Upwards, and a little back towards the shooter.
    if (dust) dust->effect->transform->SetForward(Normalized(kUp + 0.5f * hit.normal - 0.4f * shotDirection));
}

} // namespace game
