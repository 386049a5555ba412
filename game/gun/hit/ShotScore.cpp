#include "game/gun/hit/ShotScore.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "game/core/GameDebug.h"
#include "game/data/config/WorldTables.h"

namespace game {
namespace {

// Returns the factor that the animal's row has for this part. The brain counts like the body, not like the
// head.
float PartFactor(const HuntingPrey& prey, E_BodyPort hitPart) {
    switch (hitPart) {
    case E_BodyPort::None: return 0;
    case E_BodyPort::Head:
    case E_BodyPort::Heart: return prey.k3;
    case E_BodyPort::Lung: return prey.k2;
    default: return prey.k1;
    }
}

// Returns the point on the line of the shot that is nearest to `center`.
Vector3 NearestPointOnLine(Vector3 center, Vector3 linePoint, Vector3 lineDirection) {
    const Vector3 unitDirection = Normalized(lineDirection);
    return linePoint + unitDirection * glm::dot(center - linePoint, unitDirection);
}

} // namespace

ShotRing CalcRing(const HuntingPrey* prey, E_BodyPort hitPart, std::span<const RingCenter> ringCenters,
                  const Matrix4& worldToAnimal, Vector3 hitPoint, Vector3 shotDirection) {
    if (!prey || ringCenters.empty()) return {};
    auto distanceToLine = [&](const RingCenter& each) {
        return glm::distance(each.Position, NearestPointOnLine(each.Position, hitPoint, shotDirection));
    };
    const RingCenter& nearestCenter = *std::ranges::min_element(
        ringCenters, [&](auto& a, auto& b) { return distanceToLine(a) < distanceToLine(b); });

    const bool isBrain = nearestCenter.PartType == E_BodyPort::Brain;
    const float innerRadius = isBrain ? prey->BrainFloor : prey->HeartFloor;
    ShotRing shotRing;
    shotRing.RingUnit = isBrain ? prey->BrainScore : prey->HeartScore;
    shotRing.UnitScore = static_cast<float>(isBrain ? prey->UnitScoreBrain : prey->UnitScore);

    const Vector3 offsetFromCenter(
        worldToAnimal *
        Vector4(NearestPointOnLine(nearestCenter.Position, hitPoint, shotDirection) - nearestCenter.Position,
                0));
    const float distance = glm::length(Vector3(offsetFromCenter.x * prey->kz, offsetFromCenter.y * prey->ky,
                                               offsetFromCenter.z)) -
                           innerRadius;
    const float unclampedRing = (10 - distance / shotRing.RingUnit) * PartFactor(*prey, hitPart);
    // NaN, from a row without a ring unit, gives 1, too.
    shotRing.Ring = unclampedRing > 1 ? std::min(unclampedRing, 10.0f) : 1;
    GameDebug::Log(FormatText("HuntAITransform CalcRing ring={0} distance={1} part={2} center={3}",
                              shotRing.Ring, distance, hitPart, nearestCenter.PartType));
    return shotRing;
}

float CalcDamage(const HuntingPrey& prey, float ring, const ShotPower& power) {
    const float minDamage = prey.KillProp * static_cast<float>(prey.HP);
    return ring == 1 ? minDamage : std::max(ring * power.Damage / 10 * (power.DamageBonus + 1), minDamage);
}

float CalcPrecision(const ShotRing& shotRing, const ShotPower& power) {
    return shotRing.Ring * shotRing.UnitScore * (power.ScoreAdd + 1);
}

float KillShare(const HuntingPrey& prey, int earlierShotCount) {
    return std::max(prey.KillScoreProp, 1 - prey.KillScoreK * static_cast<float>(earlierShotCount));
}

float CalcKillScore(const HuntingPrey& prey, int earlierShotCount, const ShotPower& power) {
    return std::trunc((power.KillBonus + 1) * (KillShare(prey, earlierShotCount) * prey.KillScore) + 0.5f);
}

int ToScore(float points) {
    return static_cast<int>(RoundHalfEven(points));
}

int32_t ScoreVersion(std::span<const HuntingPrey> animals) {
    uint32_t version = kScoreRules;
    auto addToVersion = [&version](auto... numbers) {
        for (const float number : {static_cast<float>(numbers)...})
            version = (version ^ std::bit_cast<uint32_t>(number)) * 16777619u + (version >> 15);
    };
    for (const HuntingPrey& prey : animals)
        addToVersion(prey.ID, prey.HP, prey.UnitScore, prey.UnitScoreBrain, prey.BrainScore, prey.HeartScore,
                     prey.BrainFloor, prey.HeartFloor, prey.k1, prey.k2, prey.k3, prey.ky, prey.kz,
                     prey.KillProp, prey.KillScore, prey.KillScoreProp, prey.KillScoreK);
    return static_cast<int32_t>(version >> 1);
}

} // namespace game
