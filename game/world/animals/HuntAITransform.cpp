#include "game/world/animals/HuntAITransform.h"

#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "engine/physics/Physics.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/player/PlayerSetting.h"
#include "game/presentation/effects/DecalSet.h"
#include "game/presentation/effects/EffectPlay.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAnimalPart.h"
#include "game/world/animals/HuntPreyAnim.h"
#include "game/world/role/PlayerCameraCtrl.h"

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

void HuntAITransform::ShowWound(const engine::RayHit& hit, const Bullet& attack) {
    const Ref<SceneObject> carrier = HitEffectParent ? HitEffectParent : object;
    const Vector3 way = engine::Normalized(attack.velocity);
    // The view stays on it while the hit is shown, also when the player wants to see no blood.
    Ref<SceneObject> wound = Create("wound", carrier);
    wound->transform->SetPosition(hit.point);
    Hunt().HitLockPoint = wound->transform;
    if (PlayerSetting::playerSetting && !PlayerSetting::playerSetting->OpenBlood) return;

    auto* effects = BattleController::Instance().GetCtrl<BattleEffectCtrl>();
    if (auto blood =
            effects ? effects->Play(EffectName::PenXue02, hit.point, Vector3(0), carrier) : nullptr) {
        blood->effect->transform->SetForward(-way);
        blood->SetDispear(true);
    }
    // A mark on the skin, as the hunter sees it, whichever part lies before it.
    Ref<DecalSet> skin = object->FirstBelow<DecalSet>();
    Ref<PlayerCameraCtrl> hunter = PlayerCameraCtrl::Instance();
    if (skin && hunter && hunter->environCamera)
        skin->AddDecal(*hunter->environCamera->transform, hit.point, DecalMaterial, 0.05f,
                       static_cast<float>(Random::Int(0, 360)));
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Battle_Effect,
                                  "penxue" + std::to_string(Random::Int(1, 3)));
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

// The game nearly stands still to show a hit. The animal moves on, slowly: that is what there is to see.
static Routine MoveAllTheSame(Ref<ClipPlayer> anim, std::shared_ptr<engine::ClipState> reaction) {
    constexpr float kAtLeast = 0.35f; // of real time
    while (anim->Current() == reaction && reaction->NormalizedTime() < 1) {
        co_await NextFrame();
        const float missing = kAtLeast * Time::realDt - Time::dt;
        if (missing > 0 && Time::dt > 0) anim->Advance(missing);
    }
}

std::shared_ptr<engine::ClipState> HuntAITransform::Suffer(const std::string& clip) {
    auto reaction = Anim->Play(Clip(*this, clip), kFade);
    StartRoutine(this, MoveAllTheSame(Anim, reaction));
    return reaction;
}

void HuntAITransform::React(const std::string& clip) {
    if (!Anim) return;
    Suffer(clip)->OnEnd([this] {
        if (!state_) return;
        auto before = std::exchange(state_, Anim->Play(state_->Clip(), kFade, false));
        state_->speed = before->speed;
        state_->time = before->time;
    });
}

void HuntAITransform::Fall(const std::string& clip) {
    LeaveRoute();
    // Lying it stops bullets where it lies, not where it stood.
    if (Anim) Suffer(clip)->OnEnd([this] { BackMeshCollider(); });
}

// A bird that is hit in the air spins down, and lies level where it meets ground or water.
static Routine ComeDown(Ref<Transform> bird, Vector3 pace) {
    const uint32_t ground = Layers::Mask({"Ground", "Building", "Water"}); // branches don't hold it
    constexpr float kSpin = 260, kTilt = 45; // degrees a second; degrees to the side
    const Quaternion flying = bird->Rotation();
    const float heading = ToEuler(flying).y;
    float tilt = 0; // 0 to 1
    bool landed = false;
    for (float seconds = 0; seconds < 10 && (!landed || tilt > 0);) {
        co_await NextFrame();
        const float passed = Time::dt;
        if (!landed) {
            seconds += passed;
            pace += Physics::gravity * passed;
            const Vector3 way = pace * passed;
            auto met = Physics::Ray(bird->Position(), way, glm::length(way), ground);
            bird->SetPosition(met ? met->point : bird->Position() + way);
            landed = met.has_value();
        }
        tilt = Clamp01(tilt + passed * (landed ? -6 : 2));
        const Quaternion falling = FromEuler({0, heading + kSpin * seconds, kTilt * tilt});
        bird->SetRotation(Slerp(flying, falling, std::min(seconds * 4, 1.0f)));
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
    const Vector3 here = transform->Position();
    auto below =
        Physics::Ray(here + kUp * 0.5f, -kUp, 300, Layers::Mask({"Ground", "Default", "Building", "Water"}));
    if (below && below->distance > 1) {
        const Vector3 pace = (place(time + 0.1f) - place(time)) * 10.0f;
        StartRoutine(this, ComeDown(transform, pace + transform->Forward() * 1.5f)); // clear of its perch
        return;
    }
    // Whoever waded floats.
    constexpr float kDraught = 0.35f;
    auto water = Physics::Ray(here + kUp * 3.0f, -kUp, 3 - kDraught, Layers::Mask({"Water"}));
    const float rise = water ? water->point.y - kDraught - here.y : 0;
    // Slowing down evenly, it gets half as far as it would have run.
    constexpr float kFurther = kSlides / 2;
    engine::TweenBetween(transform, 0.0f, kFurther, kSlides, [=, this](float further) {
        transform->SetPosition(place(time + further) + kUp * (rise * further / kFurther));
    }).Eased(Ease::OutQuad);
}

} // namespace game
