// Computes what a shot is worth. Works on plain numbers and doesn't know the rifle, the animal or the match.
//
// The ring, from 1 to 10, tells how close the line of the shot came to brain or heart. A factor for the part
// that was hit lowers it. Damage and precision depend on the ring, the score for a kill on the shots needed.
#pragma once

#include <span>

#include "game/battle/HuntRecords.h"

namespace game {

struct HuntingPrey;

// Centre of the rings around a brain or heart.
struct RingCenter {
    E_BodyPort PartType{};
    Vector3 Position{0};
};

struct ShotRing {
    float Ring = 1;      // 1 to 10
    float RingUnit = 0;  // metres from one ring to the next
    float UnitScore = 0; // precision points per ring
};

// What the rifle and the bullet add, from their tables.
struct ShotPower {
    float Damage = 0, ScoreAdd = 0;       // HunterWeaponUpgrade
    float DamageBonus = 0, KillBonus = 0; // HunterBullet
    float Penetration = 0;
};

// `ringCenters` must not be empty: for an animal without organs, pass the part that was hit. `worldToAnimal`
// is needed because sideways and vertical misses have different weights (`kz` and `ky`).
ShotRing CalcRing(const HuntingPrey* prey, E_BodyPort hitPart, std::span<const RingCenter> ringCenters,
                  const Matrix4& worldToAnimal, Vector3 hitPoint, Vector3 shotDirection);
float CalcDamage(const HuntingPrey& prey, float ring, const ShotPower& power);
float CalcPrecision(const ShotRing& shotRing, const ShotPower& power);
float KillShare(const HuntingPrey& prey, int earlierShotCount); // share of the kill score that is left
float CalcKillScore(const HuntingPrey& prey, int earlierShotCount, const ShotPower& power);
int ToScore(float points); // rounds half to even

// `ScoreVersion` is saved with recorded scores, to recognise outdated ones. It changes with the rules here
// and with the animals' rows in the table.
constexpr int kScoreRules = 1; // increase it when a function here returns other scores than before
int32_t ScoreVersion(std::span<const HuntingPrey> animals);

} // namespace game
