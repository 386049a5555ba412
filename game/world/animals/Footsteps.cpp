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
constexpr float kMinSpeed = 0.1f;                  // metres per second; slower animals count as standing
constexpr float kMinFootLift = 0.015f;             // metres
constexpr float kMaxDistances[] = {110, 210, 330}; // how far steps are heard, in metres, by `Tread`
constexpr int kRecordingCount = 2;                 // recordings of each sound
constexpr double kMinInterval = 0.07;              // seconds; steps this close together play only one sound
constexpr float kVolumeWithoutScope = 0.45f;       // volume while the scope is closed

bool IsScopeOpen() {
    constexpr float kMaxScopeFov = 45; // degrees; the field of view is only smaller through the scope
    auto cameras = PlayerCameraCtrl::Instance();
    return cameras && cameras->environCamera && cameras->environCamera->camera->fieldOfView < kMaxScopeFov;
}
} // namespace

void Footsteps::OnLateUpdate() {
    const Vector3 position = transform->Position();
    const float speed =
        Time::dt > 0 ? glm::distance(position, std::exchange(lastPosition_, position)) / Time::dt : 0;
    Ref<HuntAITransform> animalView = Get<HuntAITransform>();
    if (!animalView || !animalView->parent || animalView->parent->isDead()) return;
    footSwings_.resize(feet.size());
    for (size_t i = 0; i < feet.size(); ++i) {
        Swing& swing = footSwings_[i];
        const float footHeight = transform->InverseTransformPoint(feet[i]->Position()).y;
        swing.lowestHeight = std::min(swing.lowestHeight, footHeight);
        if (!swing.isRaised && footHeight > std::max(swing.lowestHeight + kMinFootLift, swing.lastHeight)) {
            swing.isRaised = true;
            swing.highestHeight = footHeight;
        }
        swing.lastHeight = footHeight;
        swing.highestHeight = std::max(swing.highestHeight, footHeight);
        if (!swing.isRaised ||
            footHeight > swing.lowestHeight + 0.2f * (swing.highestHeight - swing.lowestHeight))
            continue;
        swing.isRaised = false;
        if (speed > kMinSpeed) PlayStep(*feet[i], speed);
    }
}

void Footsteps::PlayStep(const Transform& foot, float speed) {
    Ref<GroundSounds> groundSounds = GroundSounds::Instance();
    if (!groundSounds || Time::realTime - lastSoundTime_ < kMinInterval) return;
    // The ray starts above the foot, so that it meets the water in which an animal wades.
    auto groundHit = Physics::Ray(foot.Position() + kUp, -kUp, 2, Layers::Mask({"Ground", "Water"}));
    if (!groundHit) return;
    const std::string& surface =
        groundHit->collider->object->name == "water" ? groundSounds->water : groundSounds->land;
    lastSoundTime_ = Time::realTime;
    // Varies the pitch without `Random`, whose numbers also decide the match.
    const int stepNumber = stepCount_++;
    const float pitch = 0.94f + 0.12f * std::fmod(static_cast<float>(stepNumber) * 0.618f, 1.0f);
    auto sound = AudioManager::Instance().PlayAt(
        EAudioChannel::Effect, EAudioLayer::Battle_Effect, foot.object,
        FormatText("Step_{0}_{1}_{2}", surface, tread, stepNumber % kRecordingCount + 1), false, true, pitch,
        false, kMaxDistances[static_cast<int>(tread)]);
    if (!sound) return;
    sound->mule = std::min(0.55f + 0.1f * speed, 1.0f) * (IsScopeOpen() ? 1 : kVolumeWithoutScope);
    sound->ApplyVolume();
    sound->audioSource->background = true; // quieter while a bullet flies
}

} // namespace game
