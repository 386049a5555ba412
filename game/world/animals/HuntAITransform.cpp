#include "game/world/animals/HuntAITransform.h"

#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "engine/physics/Physics.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAnimalPart.h"
#include "game/world/animals/HuntPreyAnim.h"

namespace game {

REGISTER_COMPONENT(HuntAITransform)

constexpr float kFade = 0.25f; // into death or a start, and back from it

void HuntAITransform::Init(AIBase& animal) {
    parent = &animal;
    HuntingPrey = Row<game::HuntingPrey>(animal.ID());
    if (HuntingPrey) animal.hp = animal.MaxHp = static_cast<float>(HuntingPrey->HP);
    for (const Ref<SceneObject>& worn : InBattlePurtenance) worn->SetActive(true);
    for (const Ref<SceneObject>& hidden : BattleEndPurtenance) hidden->SetActive(false);
    BackMeshCollider();
}

void HuntAITransform::BackMeshCollider() {
    for (const Ref<HuntAnimalPart>& part : AnimalParts)
        if (part) part->BackMeshCollider();
}

void HuntAITransform::ShowWound(const engine::RayHit& hit, Bullet&) {
    // The view stays on it while the hit is shown, also when the player wants to see no blood.
    Ref<SceneObject> wound = Create("wound", HitEffectParent ? HitEffectParent : object);
    wound->transform->SetPosition(hit.point);
    Hunt().HitLockPoint = wound->transform;
}

// ---- What it does ----

static std::shared_ptr<engine::AnimationClip> Clip(const HuntAITransform& view, std::string_view state) {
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

void HuntAITransform::React(const std::string& clip) {
    if (!Anim) return;
    Anim->Play(Clip(*this, clip), kFade)->OnEnd([this] {
        if (!state_) return;
        auto before = std::exchange(state_, Anim->Play(state_->Clip(), kFade, false));
        state_->speed = before->speed;
        state_->time = before->time;
    });
}

void HuntAITransform::Fall(const std::string& clip) {
    LeaveRoute();
    // Lying it stops bullets where it lies, not where it stood.
    if (Anim) Anim->Play(Clip(*this, clip), kFade)->OnEnd([this] { BackMeshCollider(); });
}

// A bird that is hit in the air falls, and lies where it meets ground or water.
static Routine ComeDown(Ref<Transform> bird, Vector3 pace, uint32_t ground) {
    const Quaternion flying = bird->Rotation(), lying = FromEuler({0, ToEuler(flying).y, 0});
    for (float seconds = 0;;) {
        co_await NextFrame();
        const float passed = Time::dt;
        if (passed <= 0) continue;
        seconds += passed;
        pace += Physics::gravity * passed;
        const Vector3 way = pace * passed;
        auto landed = Physics::Ray(bird->Position(), glm::normalize(way), glm::length(way), ground);
        bird->SetPosition(landed ? landed->point : bird->Position() + way);
        bird->SetRotation(Slerp(flying, lying, landed ? 1 : std::min(seconds * 2, 1.0f)));
        if (landed || seconds > 10) co_return;
    }
}

// Its legs give way, but whoever runs slides on.
void HuntAITransform::LeaveRoute() {
    constexpr float kSlides = 0.5f;
    Ref<TimelinePlayer> route = std::exchange(Timeline, nullptr);
    if (!route) return;
    const bool ran = route->Playing() || route->Paused(); // it stands still while a hit is worked out
    const auto time = static_cast<float>(route->Time());
    route->Stop();
    if (!ran || !route->timeline || route->timeline->paths.empty()) return;

    auto place = [route, path = route->timeline->paths.front()](float moment) {
        return route->transform->TransformPoint(PlaceAt(path, moment));
    };
    const uint32_t ground = Layers::Mask({"Ground", "Default", "Building", "Water"});
    auto below = Physics::Ray(transform->Position() + kUp * 0.5f, -kUp, 300, ground);
    if (below && below->distance > 1) {
        StartRoutine(this, ComeDown(transform, (place(time + 0.1f) - place(time)) * 10.0f, ground));
        return;
    }
    // Slowing down evenly, it gets half as far as it would have run.
    engine::TweenBetween(transform, time, time + kSlides / 2, kSlides, [this, place](float moment) {
        transform->SetPosition(place(moment));
    }).Eased(Ease::OutQuad);
}

} // namespace game
