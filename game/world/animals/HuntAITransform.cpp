#include "game/world/animals/HuntAITransform.h"

#include "engine/audio/SoundSource.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "engine/physics/Physics.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAnimalPart.h"
#include "game/world/animals/HuntPreyAnim.h"
#include "game/world/animals/LeaveRoute.h"
#include "game/world/animals/SoftShade.h"
#include "game/world/animals/Wound.h"

namespace game {

REGISTER_COMPONENT(HuntAITransform)

constexpr float kReactionFadeSeconds = 0.25f; // into and out of a reaction to a hit

void HuntAITransform::ChooseOpening(int seed) const {
    if (AimPointTrans && !Openings.empty())
        AimPointTrans->SetLocalPosition(Openings[static_cast<size_t>(seed) % Openings.size()]);
}

void HuntAITransform::Init(AIBase& animal) {
    parent = &animal;
    HuntingPrey = Row<game::HuntingPrey>(animal.ID());
    if (HuntingPrey) animal.hp = animal.MaxHp = static_cast<float>(HuntingPrey->HP);
    for (const Ref<SceneObject>& battleObject : InBattlePurtenance) battleObject->SetActive(true);
    for (const Ref<SceneObject>& replayBone : BattleEndPurtenance)
        if (replayBone) replayBone->SetActive(false);
    object->GetOrAdd<SoftShade>();
    BackMeshCollider();
}

void HuntAITransform::BackMeshCollider() {
    for (const Ref<HuntAnimalPart>& part : AnimalParts)
        if (part) part->BackMeshCollider();
}

void HuntAITransform::ShowWound(const RayHit& hit, const Bullet& bullet) {
    game::ShowWound(*object, HitEffectParent ? HitEffectParent : object, DecalMaterial, hit.point,
                    bullet.velocity);
}

// ---- Movement ----

static std::shared_ptr<AnimationClip> ClipOfState(const HuntAITransform& animalView, std::string_view state) {
    Ref<HuntPreyAnim> animations = animalView.Get<HuntPreyAnim>();
    return animations ? animations->GetAnimClip(state) : nullptr;
}

void HuntAITransform::PlayState(const std::string& state, float speed, float fadeSeconds) {
    LastPlayAnimName = std::exchange(CurPlayAnimName, state);
    if (!Anim) return;
    stateClip_ = Anim->Play(ClipOfState(*this, state), fadeSeconds);
    stateClip_->speed = speed;
}

bool HuntAITransform::IsPast(float fraction) const {
    return Anim && Anim->Current() == stateClip_ && stateClip_ && stateClip_->NormalizedTime() > fraction;
}

static Routine AdvanceReactionInSlowMotion(Ref<ClipPlayer> clipPlayer, std::shared_ptr<ClipState> reaction) {
    for (float secondsLeft = reaction->Length(); secondsLeft > 0 && clipPlayer->Current() == reaction;
         secondsLeft -= HitDeltaTime()) {
        co_await NextFrame();
        if (HitDeltaTime() > Time::dt) clipPlayer->Advance(HitDeltaTime() - Time::dt);
    }
}

std::shared_ptr<ClipState> HuntAITransform::PlayReaction(std::shared_ptr<AnimationClip> clip) {
    auto reaction = Anim->Play(std::move(clip), kReactionFadeSeconds);
    StartRoutine(this, AdvanceReactionInSlowMotion(Anim, reaction));
    return reaction;
}

// Stops the animal's howl when it is hit. Disabling the source ends its sounds.
static void SilenceHowl(const TimelinePlayer& route) {
    Ref<SceneObject> mover = route.object->Child("Move");
    Ref<SoundSource> voice = mover ? mover->Get<SoundSource>() : nullptr;
    if (!voice) return;
    voice->SetEnabled(false);
    voice->SetEnabled(true);
}

void HuntAITransform::React(const std::string& clipName) {
    if (Timeline) SilenceHowl(*Timeline);
    if (!Anim || !stateClip_) return;
    auto reaction = PlayReaction(ClipOfState(*this, clipName));
    const bool isFlying = reaction->Clip() == stateClip_->Clip();
    // A bird can't stagger, so it beats its wings faster.
    reaction->speed = isFlying ? 1.7f : stateClip_->speed;
    reaction->OnEnd([this, isFlying] {
        auto oldState =
            std::exchange(stateClip_, Anim->Play(stateClip_->Clip(), kReactionFadeSeconds, false));
        stateClip_->speed = oldState->speed;
        if (!isFlying) stateClip_->time = oldState->time;
    });
}

void HuntAITransform::Fall(const std::string& clipName, Vector3 shotVelocity) {
    const bool isFallingRight = glm::dot(shotVelocity, transform->Right()) > 0;
    if (Ref<TimelinePlayer> route = std::exchange(Timeline, nullptr)) {
        SilenceHowl(*route);
        StartRoutine(this,
                     LeaveRoute(transform, route, transform->Right() * (isFallingRight ? -1.0f : 1.0f)));
    }
    if (!Anim) return;
    // Each death falls to the left, and has a mirrored clip that falls to the right.
    auto deathClip = ClipOfState(*this, clipName);
    if (auto mirroredClip = deathClip && isFallingRight ? Anim->Find(deathClip->name + "Right") : nullptr)
        deathClip = mirroredClip;
    // Once it lies, the collider must match the fallen body.
    PlayReaction(deathClip)->OnEnd([this] { BackMeshCollider(); });
}

} // namespace game
