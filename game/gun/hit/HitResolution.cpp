#include "game/gun/hit/HitResolution.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/TimelinePlayer.h"
#include "engine/frame/Time.h"
#include "engine/scene/Layers.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/gun/hit/GroundHit.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntAnimalPart.h"

namespace game {
namespace {

uint32_t Animals() {
    static const uint32_t mask = Layers::Mask({"NPC"});
    return mask;
}

Ref<HuntAnimalPart> PartOn(const std::optional<RayHit>& hit) {
    return hit && hit->collider ? hit->collider->object->Get<HuntAnimalPart>() : nullptr;
}

// Pauses an animal's route for as long as this object lives, even if the routine is stopped early.
class PausedRoute {
  public:
    explicit PausedRoute(Ref<TimelinePlayer> route) : route_(route) {
        if (route_) route_->Pause();
    }
    ~PausedRoute() {
        if (route_) route_->Resume();
    }
    PausedRoute(const PausedRoute&) = delete;

  private:
    Ref<TimelinePlayer> route_;
};

// Disables colliders for as long as this object lives, so that rays pass through them.
class DisabledColliders {
  public:
    ~DisabledColliders() {
        for (const Ref<Collider>& each : colliders_)
            if (each) each->SetEnabled(true);
    }
    void Add(Ref<Collider> collider) {
        collider->SetEnabled(false);
        colliders_.push_back(collider);
    }

  private:
    std::vector<Ref<Collider>> colliders_;
};

} // namespace

// Casts all rays from the point of entry. Each passes through the parts that were found before. `distance` is
// the length of the next ray: a part found 20 cm behind the point of entry shortens it by 20 cm.
ScoredHit Penetrate(const RayHit& entry, Vector3 dir, float distance) {
    ScoredHit found{PartOn(entry), entry};
    DisabledColliders passed;
    passed.Add(entry.collider);
    while (distance > 0) {
        std::optional<RayHit> next = Physics::Ray(entry.point, dir, distance, Animals());
        if (!next) break;
        if (Ref<HuntAnimalPart> part = PartOn(next); part && part->IsVital()) {
            GameDebug::Log(FormatText("Hit part name={0} part={1}", part->object->name, part->PartType));
            // A hit in the lungs is scored at the point where the bullet entered the body.
            found = {part, part->IsRed() ? next : entry};
            if (part->IsRed()) break;
        }
        distance -= glm::distance(entry.point, next->point);
        passed.Add(next->collider);
    }
    return found;
}

Vector3 OffsetNearLine(Vector3 line, int step) {
    // The golden angle spreads the points evenly.
    const float turn = glm::radians(137.5f) * static_cast<float>(step);
    return LookRotation(line) * Vector3(std::sin(turn), std::cos(turn), 0) *
           (0.01f * std::sqrt(static_cast<float>(step)));
}

namespace {

ScoredHit FindScoredPart(const ArrivedShot& shot, Bullet& attack) {
    ScoredHit found{PartOn(shot.Hit), shot.Hit};
    if (shot.Hit && shot.Hit->collider) {
        const SceneObject& met = *shot.Hit->collider->object;
        if (Ref<IHitObject> struck = met.Get<IHitObject>()) struck->OnHit(attack, *shot.Hit);
        if (met.IsOnOneOf(Animals()))
            found = Penetrate(*shot.Hit, shot.Bullet->transform->Forward(), shot.Power.Penetration);
    }
    if (found.part && (!found.part->aiBase() || found.part->aiBase()->isDead())) found.part = nullptr;
    return found;
}

// Hurts the animal, which may kill it, and returns what the shot is worth.
HuntShootScore OnHitHurt(HuntAnimalPart& part, const RayHit& hit, Bullet& attack, Vector3 dir,
                         const ShotPower& power) {
    AIBase& animal = *part.aiBase();
    const HuntAITransform& view = *part.HuntAiTransform;
    std::vector<RingCenter> centers;
    for (const Ref<HuntAnimalPart>& each : view.AnimalParts)
        if (each && each->IsRed()) centers.push_back({each->PartType, each->transform->Position()});
    if (centers.empty()) centers.push_back({part.PartType, part.transform->Position()});
    const ShotRing ring = CalcRing(view.HuntingPrey.get(), part.PartType, centers,
                                   view.transform->WorldToLocal(), hit.point, dir);
    EventCenter::Dispatch(ConstKey::Event_Chat, E_AIChatState::Ring, Hunt().IsPlayerRound, ring.Ring, false,
                          false);

    HuntShootScore score{.Ring = ring.Ring,
                         .BodyPart = part.PartType,
                         .MinDis = ring.RingUnit,
                         .PreyId = animal.ID(),
                         .Ai = &animal};
    // Holds the row, because the model may be gone once the animal is dead.
    const std::shared_ptr<HuntingPrey> prey = view.HuntingPrey;
    if (!prey) return score;
    score.Damage = CalcDamage(*prey, ring.Ring, power);
    score.ScorePrecision = ToScore(CalcPrecision(ring, power));
    animal.Hurt(score.Damage, &part, attack.velocity);
    score.IsKilled = animal.isDead();
    if (score.IsKilled) {
        auto shots = Hunt().RoleAiScores.find(animal.CurPath);
        const size_t earlier = shots == Hunt().RoleAiScores.end() ? 0 : shots->second.Scores.size();
        score.Score = ToScore(CalcKillScore(*prey, static_cast<int>(earlier), power));
    }
    GameDebug::Log(FormatText("Calc Score ai={0} damage={1} scoreP={2} ring={3} partType={4} kill={5}",
                              animal.ID(), score.Damage, score.ScorePrecision, ring.Ring, part.PartType,
                              score.Score));
    return score;
}

void ReportResult(const ArrivedShot& shot, const HuntShootMath& math, const HuntShootScore& score) {
    if (shot.Bullet) shot.Bullet->SetActive(false);
    EventCenter::Dispatch(ConstKey::Event_Hunt_BuletFire, false);
    if (Hunt().OnBulletResult) Hunt().OnBulletResult(math, score, shot.Taken);
}

// Shows where the bullet hit the ground, and leaves the player a moment to see it.
Routine ShowMiss(const ArrivedShot& shot, std::optional<RayHit> hit) {
    if (!hit || !hit->collider) co_return;
    ShowGroundHit(*hit, shot.Bullet->transform->Forward());
    // Hidden by its size, because this routine needs the bullet to stay active.
    shot.Bullet->transform->SetLocalScale(Vector3(0));
    co_await RealSeconds(kDustSeconds);
}

Routine Resolve(ArrivedShot shot) {
    const Ref<HuntAnimalPart> met = PartOn(shot.Hit);
    const Ref<TimelinePlayer> route = met && met->HuntAiTransform ? met->HuntAiTransform->Timeline : nullptr;
    const PausedRoute still(route);
    const double animTime = route ? route->Time() : 0;
    co_await NextFrame(); // shows the bullet where it hit
    if (!met) co_await ShowMiss(shot, shot.Hit);

    const Vector3 dir = shot.Bullet->transform->Forward();
    Bullet attack(shot.Shooter, dir);
    const ScoredHit scored = FindScoredPart(shot, attack);
    HuntShootMath math{.FirePoint = shot.FirePoint,
                       .RayHitPoint = shot.RayHitPoint,
                       .HitPoint = shot.Bullet->transform->Position(),
                       .FirDir = dir,
                       .HitPart = scored.part,
                       .RayHit = scored.hit,
                       .TransAnimalFire = shot.TransAnimalFire,
                       .AiAnimTimeHit = animTime};
    HuntShootScore score;
    if (scored.part) {
        math.HitPoint = scored.hit->point;
        math.AiPoint = scored.part->HuntAiTransform->transform->Position();
        score = OnHitHurt(*scored.part, *scored.hit, attack, dir, shot.Power);
    }
    score.ShootID = HuntShootScore::ShootIDCounter();
    GameDebug::Log(FormatText("Hunt Gun Shoot End time={0} {1}  scale={2} animTime={3}",
                              Time::realTime - shot.FireTime, Time::realTime, Time::scale, animTime));
    ReportResult(shot, math, score);
}

// ---- Recorded shots ----

Ref<AIBase> AnimalAt(int id, Vector3 point) {
    auto* animals = Battle().animals;
    Ref<AIBase> nearest;
    float least = 0;
    for (const Ref<AIBase>& each : animals ? animals->CurrentNodeAIs : std::vector<Ref<AIBase>>()) {
        if (!each || each->ID() != id || !each->aiView) continue;
        const float away = glm::distance(each->aiView->transform->Position(), point);
        if (nearest && away >= least) continue;
        nearest = each;
        least = away;
    }
    return nearest;
}

// Returns the part of this type. If the model has none, returns the body, or else any part, or null.
Ref<HuntAnimalPart> PartOf(const HuntAITransform& view, E_BodyPort type) {
    for (E_BodyPort wanted : {type, E_BodyPort::Body})
        for (const Ref<HuntAnimalPart>& part : view.AnimalParts)
            if (part && part->PartType == wanted) return part;
    return view.AnimalParts.empty() ? nullptr : view.AnimalParts.front();
}

// Wounds the animal where the line of sight meets it now: its pose may differ from the recorded one.
void Wound(const Ref<AIBase>& animal, const Ref<HuntAnimalPart>& part, const ArrivedShot& shot,
           Bullet& attack) {
    const Vector3 hitPoint = shot.Recorded->HitPoint, sight = Normalized(hitPoint - shot.FirePoint);
    const std::optional<RayHit> seen = Physics::Ray(shot.FirePoint, sight, 9999, Animals());
    const Ref<HuntAnimalPart> met = PartOn(seen);
    const bool isBody = part && part->PartType == E_BodyPort::Body;
    if (!isBody && met && met->aiBase() == animal) return met->OnHit(attack, *seen);
    if (!part) return;
    const Vector3 point =
        isBody ? hitPoint : part->transform->Position(); // small parts may lie beside the line
    part->OnHit(
        attack,
        {.point = point, .normal = -shot.Bullet->transform->Forward(), .collider = part->Get<Collider>()});
}

Routine ApplyRecorded(ArrivedShot shot) {
    const BRShootInfo& recorded = *shot.Recorded;
    const BRCalcInfo result = shot.RecordedResult.value_or(BRCalcInfo());
    const Vector3 dir = shot.Bullet->transform->Forward();
    Ref<AIBase> animal;
    Ref<HuntAnimalPart> part;
    if (result.AIID && result.HuntPartType != E_BodyPort::None)
        animal = AnimalAt(result.AIID, recorded.AiPointHit);
    if (animal) {
        Bullet attack(shot.Shooter, dir);
        part = PartOf(*animal->aiView, result.HuntPartType);
        Wound(animal, part, shot, attack);
        animal->Hurt(result.Damage, part, attack.velocity);
    } else {
        // The recorded flight ends just above the ground, so this looks for the ground a little further on.
        constexpr float kStep = 8;
        co_await ShowMiss(shot, Physics::Ray(shot.Bullet->transform->Position() - dir, dir, kStep,
                                             Layers::Mask({"Default", "Ground", "Building", "Water"})));
    }
    const HuntShootMath math{.FirePoint = recorded.FirePoint,
                             .RayHitPoint = shot.RayHitPoint,
                             .HitPoint = recorded.HitPoint,
                             .FirDir = dir,
                             .HitPart = part,
                             .TransAnimalFire = recorded.AiPointFire,
                             .AiPoint = recorded.AiPointHit,
                             .AiAnimTimeHit = recorded.AnimTimeHit};
    const HuntShootScore score{.ShootID = HuntShootScore::ShootIDCounter(),
                               .Score = result.ScoreKill,
                               .ScorePrecision = result.ScoreP,
                               .Ring = result.Ring,
                               .BodyPart = result.HuntPartType,
                               .IsKilled = result.IsKill,
                               .MinDis = result.Dis,
                               .Damage = result.Damage,
                               .PreyId = result.AIID,
                               .Ai = animal};
    ReportResult(shot, math, score);
}

} // namespace

void HitResolution::OnHit(ArrivedShot shot) {
    GameDebug::Log(FormatText("Hunt Gun Shoot time={0} {1} scale={2}", Time::realTime - shot.FireTime,
                              Time::realTime, Time::scale));
    Stop();
    const Ref<SceneObject> bullet = shot.Bullet;
    running_ =
        StartRoutine(bullet, shot.Recorded ? ApplyRecorded(std::move(shot)) : Resolve(std::move(shot)));
}

} // namespace game
