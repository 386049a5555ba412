// What a shot is worth, from plain numbers. Nothing here knows rifle, animal or match.
//
// The ring says how near the line of the shot came to brain or heart, whatever it hit on its way: 10 is the
// middle. Damage and precision follow from it, the kill's own score from how many shots it took.
#pragma once

#include <span>

#include "game/battle/HuntRecords.h"

namespace game {

struct HuntingPrey;

// Rings are drawn around each brain and heart.
struct RingCenter {
    E_BodyPort PartType{};
    Vector3 Position{0};
};

struct ShotRing {
    float Ring = 1;      // 1 to 10
    float RingUnit = 0;  // metres from one ring to the next
    float UnitScore = 0; // precision points of a ring
};

// What rifle and bullets add, from their tables.
struct ShotPower {
    float Damage = 0, ScoreAdd = 0;       // HunterWeaponUpgrade
    float DamageBonus = 0, KillBonus = 0; // HunterBullet
    float Penetration = 0;
};

// `centers` are never none: an animal without organs gives the part that was hit. `toAnimal` leads from the
// world into the animal's own frame, in which sideways and upwards may weigh differently.
ShotRing CalcRing(const HuntingPrey* prey, E_BodyPort hitPart, std::span<const RingCenter> centers,
                  const Matrix4& toAnimal, Vector3 point, Vector3 dir);
float CalcDamage(const HuntingPrey& prey, float ring, const ShotPower& power);
float CalcPrecision(const ShotRing& ring, const ShotPower& power);
float KillShare(const HuntingPrey& prey, int earlierShots); // what is left of the kill score after them
float CalcKillScore(const HuntingPrey& prey, int earlierShots, const ShotPower& power);
int ToScore(float points); // halves go to the even number

// Whoever keeps points keeps with them by which rules they were made: those of these functions, and what the
// table says of the animals.
constexpr int kScoreRules = 1; // raise it when a function here gives other points than before
int32_t ScoreVersion(std::span<const HuntingPrey> animals);

} // namespace game
