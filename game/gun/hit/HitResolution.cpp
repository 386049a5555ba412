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

uint32_t AnimalLayerMask() {
    static const uint32_t mask = Layers::Mask({"NPC"});
    return mask;
}

Ref<HuntAnimalPart> HitPartOf(const std::optional<RayHit>& hit) {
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

// Casts all rays from the point of entry. Each passes through the parts that were found before. `penetration`
// is the length of the next ray: a part found 20 cm behind the point of entry shortens it by 20 cm.
ScoredHit Penetrate(const RayHit& entryHit, Vector3 shotDirection, float penetration) {
    ScoredHit scoredHit{HitPartOf(entryHit), entryHit};
    DisabledColliders passedColliders;
    passedColliders.Add(entryHit.collider);
    while (penetration > 0) {
        std::optional<RayHit> nextHit =
            Physics::Ray(entryHit.point, shotDirection, penetration, AnimalLayerMask());
        if (!nextHit) break;
        if (Ref<HuntAnimalPart> part = HitPartOf(nextHit); part && part->IsVital()) {
            GameDebug::Log(FormatText("Hit part name={0} part={1}", part->object->name, part->PartType));
            // A hit in the lungs is scored at the point where the bullet entered the body.
            scoredHit = {part, part->IsRed() ? nextHit : entryHit};
            if (part->IsRed()) break;
        }
        penetration -= glm::distance(entryHit.point, nextHit->point);
        passedColliders.Add(nextHit->collider);
    }
    return scoredHit;
}

Vector3 OffsetNearLine(Vector3 direction, int attempt) {
    // The golden angle spreads the points evenly.
    const float angle = glm::radians(137.5f) * static_cast<float>(attempt);
    return LookRotation(direction) * Vector3(std::sin(angle), std::cos(angle), 0) *
           (0.01f * std::sqrt(static_cast<float>(attempt)));
}

namespace {

ScoredHit WoundAndFindScoredPart(const ArrivedShot& shot, Bullet& attack) {
    ScoredHit scoredHit{HitPartOf(shot.Hit), shot.Hit};
    if (shot.Hit && shot.Hit->collider) {
        const SceneObject& hitObject = *shot.Hit->collider->object;
        if (Ref<IHitObject> hitTarget = hitObject.Get<IHitObject>()) hitTarget->OnHit(attack, *shot.Hit);
        if (hitObject.IsOnOneOf(AnimalLayerMask()))
            scoredHit = Penetrate(*shot.Hit, shot.Bullet->transform->Forward(), shot.Power.Penetration);
    }
    if (scoredHit.part && (!scoredHit.part->aiBase() || scoredHit.part->aiBase()->isDead()))
        scoredHit.part = nullptr;
    return scoredHit;
}

// Hurts the animal, which may kill it, and returns what the shot is worth.
HuntShootScore OnHitHurt(HuntAnimalPart& part, const RayHit& hit, Bullet& attack, Vector3 shotDirection,
                         const ShotPower& power) {
    AIBase& animal = *part.aiBase();
    const HuntAITransform& animalView = *part.HuntAiTransform;
    std::vector<RingCenter> ringCenters;
    for (const Ref<HuntAnimalPart>& each : animalView.AnimalParts)
        if (each && each->IsRed()) ringCenters.push_back({each->PartType, each->transform->Position()});
    if (ringCenters.empty()) ringCenters.push_back({part.PartType, part.transform->Position()});
    const ShotRing shotRing = CalcRing(animalView.HuntingPrey.get(), part.PartType, ringCenters,
                                       animalView.transform->WorldToLocal(), hit.point, shotDirection);
    EventCenter::Dispatch(ConstKey::Event_Chat, E_AIChatState::Ring, Hunt().IsPlayerRound, shotRing.Ring,
                          false, false);

    HuntShootScore shotResult{.Ring = shotRing.Ring,
                              .BodyPart = part.PartType,
                              .MinDis = shotRing.RingUnit,
                              .PreyId = animal.ID(),
                              .Ai = &animal};
    // Holds the row, because the model may be gone once the animal is dead.
    const std::shared_ptr<HuntingPrey> prey = animalView.HuntingPrey;
    if (!prey) return shotResult;
    shotResult.Damage = CalcDamage(*prey, shotRing.Ring, power);
    shotResult.ScorePrecision = ToScore(CalcPrecision(shotRing, power));
    animal.Hurt(shotResult.Damage, &part, attack.velocity);
    shotResult.IsKilled = animal.isDead();
    if (shotResult.IsKilled) {
        auto animalRecord = Hunt().RoleAiScores.find(animal.CurPath);
        const size_t earlierShotCount =
            animalRecord == Hunt().RoleAiScores.end() ? 0 : animalRecord->second.Scores.size();
        shotResult.Score = ToScore(CalcKillScore(*prey, static_cast<int>(earlierShotCount), power));
    }
    GameDebug::Log(FormatText("Calc Score ai={0} damage={1} scoreP={2} ring={3} partType={4} kill={5}",
                              animal.ID(), shotResult.Damage, shotResult.ScorePrecision, shotRing.Ring,
                              part.PartType, shotResult.Score));
    return shotResult;
}

void ReportResult(const ArrivedShot& shot, const HuntShootMath& trajectory,
                  const HuntShootScore& shotResult) {
    if (shot.Bullet) shot.Bullet->SetActive(false);
    EventCenter::Dispatch(ConstKey::Event_Hunt_BuletFire, false);
    if (Hunt().OnBulletResult) Hunt().OnBulletResult(trajectory, shotResult, shot.OnResolved);
}

// Shows where the bullet hit the ground, and leaves the player a moment to see it.
Routine ShowMiss(const ArrivedShot& shot, std::optional<RayHit> groundHit) {
    if (!groundHit || !groundHit->collider) co_return;
    ShowGroundHit(*groundHit, shot.Bullet->transform->Forward());
    // Hidden by its size, because this routine needs the bullet to stay active.
    shot.Bullet->transform->SetLocalScale(Vector3(0));
    co_await RealSeconds(kDustSeconds);
}

Routine ResolveLiveShot(ArrivedShot shot) {
    const Ref<HuntAnimalPart> hitPart = HitPartOf(shot.Hit);
    const Ref<TimelinePlayer> route =
        hitPart && hitPart->HuntAiTransform ? hitPart->HuntAiTransform->Timeline : nullptr;
    const PausedRoute pausedRoute(route);
    const double routeTime = route ? route->Time() : 0;
    co_await NextFrame(); // shows the bullet where it hit
    if (!hitPart) co_await ShowMiss(shot, shot.Hit);

    const Vector3 shotDirection = shot.Bullet->transform->Forward();
    Bullet attack(shot.Shooter, shotDirection);
    const ScoredHit scoredHit = WoundAndFindScoredPart(shot, attack);
    HuntShootMath trajectory{.FirePoint = shot.FirePoint,
                             .RayHitPoint = shot.RayHitPoint,
                             .HitPoint = shot.Bullet->transform->Position(),
                             .FirDir = shotDirection,
                             .HitPart = scoredHit.part,
                             .RayHit = scoredHit.hit,
                             .TransAnimalFire = shot.TransAnimalFire,
                             .AiAnimTimeHit = routeTime};
    HuntShootScore shotResult;
    if (scoredHit.part) {
        trajectory.HitPoint = scoredHit.hit->point;
        trajectory.AiPoint = scoredHit.part->HuntAiTransform->transform->Position();
        shotResult = OnHitHurt(*scoredHit.part, *scoredHit.hit, attack, shotDirection, shot.Power);
    }
    shotResult.ShootID = HuntShootScore::ShootIDCounter();
    GameDebug::Log(FormatText("Hunt Gun Shoot End time={0} {1}  scale={2} animTime={3}",
                              Time::realTime - shot.FireTime, Time::realTime, Time::scale, routeTime));
    ReportResult(shot, trajectory, shotResult);
}

// ---- Recorded shots ----

Ref<AIBase> NearestAnimal(int speciesID, Vector3 point) {
    auto* roster = Battle().animals;
    Ref<AIBase> nearestAnimal;
    float minDistance = 0;
    for (const Ref<AIBase>& each : roster ? roster->CurrentNodeAIs : std::vector<Ref<AIBase>>()) {
        if (!each || each->ID() != speciesID || !each->aiView) continue;
        const float distance = glm::distance(each->aiView->transform->Position(), point);
        if (nearestAnimal && distance >= minDistance) continue;
        nearestAnimal = each;
        minDistance = distance;
    }
    return nearestAnimal;
}

// Returns the part of this type. If the model has none, returns the body, or else any part, or null.
Ref<HuntAnimalPart> FindPart(const HuntAITransform& animalView, E_BodyPort type) {
    for (E_BodyPort candidateType : {type, E_BodyPort::Body})
        for (const Ref<HuntAnimalPart>& part : animalView.AnimalParts)
            if (part && part->PartType == candidateType) return part;
    return animalView.AnimalParts.empty() ? nullptr : animalView.AnimalParts.front();
}

// Wounds the animal where the line of sight meets it now: its pose may differ from the recorded one.
void WoundAnimal(const Ref<AIBase>& animal, const Ref<HuntAnimalPart>& part, const ArrivedShot& shot,
                 Bullet& attack) {
    const Vector3 hitPoint = shot.Recorded->HitPoint, direction = Normalized(hitPoint - shot.FirePoint);
    const std::optional<RayHit> sightHit = Physics::Ray(shot.FirePoint, direction, 9999, AnimalLayerMask());
    const Ref<HuntAnimalPart> visiblePart = HitPartOf(sightHit);
    const bool isBodyHit = part && part->PartType == E_BodyPort::Body;
    if (!isBodyHit && visiblePart && visiblePart->aiBase() == animal)
        return visiblePart->OnHit(attack, *sightHit);
    if (!part) return;
    const Vector3 woundPoint =
        isBodyHit ? hitPoint : part->transform->Position(); // small parts may lie beside the line
    part->OnHit(attack, {.point = woundPoint,
                         .normal = -shot.Bullet->transform->Forward(),
                         .collider = part->Get<Collider>()});
}

Routine ApplyRecordedShot(ArrivedShot shot) {
    const BRShootInfo& recordedShot = *shot.Recorded;
    const BRCalcInfo recordedResult = shot.RecordedResult.value_or(BRCalcInfo());
    const Vector3 shotDirection = shot.Bullet->transform->Forward();
    Ref<AIBase> animal;
    Ref<HuntAnimalPart> hitPart;
    if (recordedResult.AIID && recordedResult.HuntPartType != E_BodyPort::None)
        animal = NearestAnimal(recordedResult.AIID, recordedShot.AiPointHit);
    if (animal) {
        Bullet attack(shot.Shooter, shotDirection);
        hitPart = FindPart(*animal->aiView, recordedResult.HuntPartType);
        WoundAnimal(animal, hitPart, shot, attack);
        animal->Hurt(recordedResult.Damage, hitPart, attack.velocity);
    } else {
        // The recorded flight ends just above the ground, so this looks for the ground a little further on.
        constexpr float kGroundSearchDistance = 8;
        co_await ShowMiss(shot, Physics::Ray(shot.Bullet->transform->Position() - shotDirection,
                                             shotDirection, kGroundSearchDistance,
                                             Layers::Mask({"Default", "Ground", "Building", "Water"})));
    }
    const HuntShootMath trajectory{.FirePoint = recordedShot.FirePoint,
                                   .RayHitPoint = shot.RayHitPoint,
                                   .HitPoint = recordedShot.HitPoint,
                                   .FirDir = shotDirection,
                                   .HitPart = hitPart,
                                   .TransAnimalFire = recordedShot.AiPointFire,
                                   .AiPoint = recordedShot.AiPointHit,
                                   .AiAnimTimeHit = recordedShot.AnimTimeHit};
    const HuntShootScore shotResult{.ShootID = HuntShootScore::ShootIDCounter(),
                                    .Score = recordedResult.ScoreKill,
                                    .ScorePrecision = recordedResult.ScoreP,
                                    .Ring = recordedResult.Ring,
                                    .BodyPart = recordedResult.HuntPartType,
                                    .IsKilled = recordedResult.IsKill,
                                    .MinDis = recordedResult.Dis,
                                    .Damage = recordedResult.Damage,
                                    .PreyId = recordedResult.AIID,
                                    .Ai = animal};
    ReportResult(shot, trajectory, shotResult);
}

} // namespace

void HitResolution::OnHit(ArrivedShot shot) {
    GameDebug::Log(FormatText("Hunt Gun Shoot time={0} {1} scale={2}", Time::realTime - shot.FireTime,
                              Time::realTime, Time::scale));
    Stop();
    const Ref<SceneObject> bullet = shot.Bullet;
    resolveRoutine_ = StartRoutine(bullet, shot.Recorded ? ApplyRecordedShot(std::move(shot))
                                                         : ResolveLiveShot(std::move(shot)));
}

} // namespace game
