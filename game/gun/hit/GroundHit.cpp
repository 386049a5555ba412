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
std::string GroundAt(const SceneObject& met) {
    const std::string& layer = Layers::Name(met.layer);
    const Ref<GroundSounds> ground = GroundSounds::Instance();
    if (!ground || (layer != "Ground" && layer != "Water")) return "";
    return met.name == "water" ? ground->water : ground->land;
}

EffectName EffectOf(const std::string& ground) {
    if (ground == "Grass") return EffectName::Hit_Grass;
    if (ground == "Snow" || ground == "Ice") return EffectName::Hit_Snow;
    if (ground == "Sand") return EffectName::Hit_Sand;
    return ground == "Water" ? EffectName::Hit_Shui : EffectName::Hit_Concrete;
}

} // namespace

void ShowGroundHit(const RayHit& hit, Vector3 dir) {
    const std::string ground = GroundAt(*hit.collider->object);
    if (!ground.empty())
        AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Gun, "zidan_" + ground);
    auto* effects = Battle().effects;
    auto played = effects ? effects->Play(EffectOf(ground), hit.point) : nullptr;
    // Upwards, and a little back towards the shooter.
    if (played) played->effect->transform->SetForward(Normalized(kUp + 0.5f * hit.normal - 0.4f * dir));
}

} // namespace game
