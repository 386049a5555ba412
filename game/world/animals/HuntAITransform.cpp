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

constexpr float kFade = 0.25f; // seconds, into and out of a reaction to a hit

void HuntAITransform::ChooseOpening(int number) const {
    if (AimPointTrans && !Openings.empty())
        AimPointTrans->SetLocalPosition(Openings[static_cast<size_t>(number) % Openings.size()]);
}

void HuntAITransform::Init(AIBase& animal) {
    parent = &animal;
    HuntingPrey = Row<game::HuntingPrey>(animal.ID());
    if (HuntingPrey) animal.hp = animal.MaxHp = static_cast<float>(HuntingPrey->HP);
    for (const Ref<SceneObject>& worn : InBattlePurtenance) worn->SetActive(true);
    for (const Ref<SceneObject>& hidden : BattleEndPurtenance)
        if (hidden) hidden->SetActive(false);
    object->GetOrAdd<SoftShade>();
    BackMeshCollider();
}

void HuntAITransform::BackMeshCollider() {
    for (const Ref<HuntAnimalPart>& part : AnimalParts)
        if (part) part->BackMeshCollider();
}

void HuntAITransform::ShowWound(const RayHit& hit, const Bullet& attack) {
    game::ShowWound(*object, HitEffectParent ? HitEffectParent : object, DecalMaterial, hit.point,
                    attack.velocity);
}

// ---- Movement ----

static std::shared_ptr<AnimationClip> Clip(const HuntAITransform& view, std::string_view state) {
    Ref<HuntPreyAnim> clips = view.Get<HuntPreyAnim>();
    return clips ? clips->GetAnimClip(state) : nullptr;
}

void HuntAITransform::PlayState(const std::string& state, float speed, float fadeSeconds) {
    LastPlayAnimName = std::exchange(CurPlayAnimName, state);
    if (!Anim) return;
    state_ = Anim->Play(Clip(*this, state), fadeSeconds);
    state_->speed = speed;
}

bool HuntAITransform::IsPast(float part) const {
    return Anim && Anim->Current() == state_ && state_ && state_->NormalizedTime() > part;
}

static Routine AdvanceInHitTime(Ref<ClipPlayer> anim, std::shared_ptr<ClipState> reaction) {
    for (float left = reaction->Length(); left > 0 && anim->Current() == reaction; left -= HitDeltaTime()) {
        co_await NextFrame();
        if (HitDeltaTime() > Time::dt) anim->Advance(HitDeltaTime() - Time::dt);
    }
}

std::shared_ptr<ClipState> HuntAITransform::PlayReaction(std::shared_ptr<AnimationClip> clip) {
    auto reaction = Anim->Play(std::move(clip), kFade);
    StartRoutine(this, AdvanceInHitTime(Anim, reaction));
    return reaction;
}

// Stops the animal's howl when it is hit. Disabling the source ends its sounds.
static void Silence(const TimelinePlayer& route) {
    Ref<SceneObject> mover = route.object->Child("Move");
    Ref<SoundSource> voice = mover ? mover->Get<SoundSource>() : nullptr;
    if (!voice) return;
    voice->SetEnabled(false);
    voice->SetEnabled(true);
}

void HuntAITransform::React(const std::string& clip) {
    if (Timeline) Silence(*Timeline);
    if (!Anim || !state_) return;
    auto reaction = PlayReaction(Clip(*this, clip));
    const bool fliesOn = reaction->Clip() == state_->Clip();
    reaction->speed = fliesOn ? 1.7f : state_->speed; // a bird can't stagger, so it beats its wings faster
    reaction->OnEnd([this, fliesOn] {
        auto before = std::exchange(state_, Anim->Play(state_->Clip(), kFade, false));
        state_->speed = before->speed;
        if (!fliesOn) state_->time = before->time;
    });
}

void HuntAITransform::Fall(const std::string& clip, Vector3 shot) {
    const bool toTheRight = glm::dot(shot, transform->Right()) > 0;
    if (Ref<TimelinePlayer> route = std::exchange(Timeline, nullptr)) {
        Silence(*route);
        StartRoutine(this, LeaveRoute(transform, route, transform->Right() * (toTheRight ? -1.0f : 1.0f)));
    }
    if (!Anim) return;
    // Each death falls to the left, and has a mirrored clip that falls to the right.
    auto death = Clip(*this, clip);
    if (auto mirrored = death && toTheRight ? Anim->Find(death->name + "Right") : nullptr) death = mirrored;
    // Once it lies, the collider must match the fallen body.
    PlayReaction(death)->OnEnd([this] { BackMeshCollider(); });
}

} // namespace game
