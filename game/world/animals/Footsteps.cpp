#include "game/world/animals/Footsteps.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Time.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Layers.h"
#include "game/core/FormatText.h"
#include "game/presentation/ground/GroundSounds.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/role/PlayerCameraCtrl.h"

namespace game {

REGISTER_COMPONENT(Footsteps)

namespace {
constexpr float kMinSpeed = 0.1f;                 // metres per second; slower animals count as standing
constexpr float kMinSwing = 0.015f;               // metres
constexpr float kMaxDistance[] = {110, 210, 330}; // how far steps are heard, in metres, by `Tread`
constexpr int kRecordings = 2;                    // recordings of each sound
constexpr double kMinInterval = 0.07;             // seconds; steps this close together play only one sound
constexpr float kVolumeWithoutScope = 0.45f;      // volume while the scope is closed

bool LooksThroughScope() {
    constexpr float kScope = 45; // degrees; the field of view is only smaller through the scope
    auto eyes = PlayerCameraCtrl::Instance();
    return eyes && eyes->environCamera && eyes->environCamera->camera->fieldOfView < kScope;
}
} // namespace

void Footsteps::OnLateUpdate() {
    const Vector3 place = transform->Position();
    const float speed =
        Time::dt > 0 ? glm::distance(place, std::exchange(lastPosition_, place)) / Time::dt : 0;
    Ref<HuntAITransform> view = Get<HuntAITransform>();
    if (!view || !view->parent || view->parent->isDead()) return;
    swings_.resize(feet.size());
    for (size_t i = 0; i < feet.size(); ++i) {
        Swing& swing = swings_[i];
        const float height = transform->InverseTransformPoint(feet[i]->Position()).y;
        swing.lowest = std::min(swing.lowest, height);
        if (!swing.up && height > std::max(swing.lowest + kMinSwing, swing.last)) {
            swing.up = true;
            swing.highest = height;
        }
        swing.last = height;
        swing.highest = std::max(swing.highest, height);
        if (!swing.up || height > swing.lowest + 0.2f * (swing.highest - swing.lowest)) continue;
        swing.up = false;
        if (speed > kMinSpeed) PlayStep(*feet[i], speed);
    }
}

void Footsteps::PlayStep(const Transform& foot, float speed) {
    Ref<GroundSounds> ground = GroundSounds::Instance();
    if (!ground || Time::realTime - lastSoundTime_ < kMinInterval) return;
    // The ray starts above the foot, so that it meets the water in which an animal wades.
    auto under = Physics::Ray(foot.Position() + kUp, -kUp, 2, Layers::Mask({"Ground", "Water"}));
    if (!under) return;
    const std::string& on = under->collider->object->name == "water" ? ground->water : ground->land;
    lastSoundTime_ = Time::realTime;
    // Varies the pitch without `Random`, whose numbers also decide the match.
    const int step = steps_++;
    const float tone = 0.94f + 0.12f * std::fmod(static_cast<float>(step) * 0.618f, 1.0f);
    auto sound =
        AudioManager::Instance().PlayAt(EAudioChannel::Effect, EAudioLayer::Battle_Effect, foot.object,
                                        FormatText("Step_{0}_{1}_{2}", on, tread, step % kRecordings + 1),
                                        false, true, tone, false, kMaxDistance[static_cast<int>(tread)]);
    if (!sound) return;
    sound->mule = std::min(0.55f + 0.1f * speed, 1.0f) * (LooksThroughScope() ? 1 : kVolumeWithoutScope);
    sound->ApplyVolume();
    sound->audioSource->background = true; // quieter while a bullet flies
}

} // namespace game
