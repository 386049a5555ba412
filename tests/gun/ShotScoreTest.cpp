// The score of a shot, compared with values calculated by hand.
#include <gtest/gtest.h>

#include "game/core/FormatText.h"
#include "game/data/config/WorldTables.h"
#include "game/gun/hit/ShotScore.h"

using namespace game;

namespace {

HuntingPrey Wolf() {
    HuntingPrey prey;
    prey.HP = 100;
    prey.UnitScore = 20;
    prey.UnitScoreBrain = 30;
    prey.HeartScore = 0.125f;
    prey.HeartFloor = 0.0625f;
    prey.BrainScore = 0.0625f;
    prey.k1 = 0.5f;
    prey.k2 = 0.75f;
    prey.k3 = prey.ky = prey.kz = 1;
    prey.KillProp = 0.3f;
    prey.KillScore = 100;
    prey.KillScoreProp = 0.5f;
    prey.KillScoreK = 0.25f;
    return prey;
}

TEST(ShotScore, RingsAreDrawnAroundTheOrganNearestToTheLine) {
    const HuntingPrey wolf = Wolf();
    const RingCenter organs[] = {{E_BodyPort::Heart, {0, 1, 80}}, {E_BodyPort::Brain, {0, 2, 81}}};
    const struct {
        E_BodyPort hitPart;
        Vector2 linePosition; // where the line of fire passes, seen from the front
        float ring, ringUnit, unitScore;
    } shots[] = {
        {E_BodyPort::Heart, {0.3125f, 1}, 8, 0.125f, 20},
        {E_BodyPort::Heart, {0.05f, 1}, 10, 0.125f, 20}, // less than `HeartFloor` away
        {E_BodyPort::Head, {0, 0.6875f}, 8, 0.125f, 20},
        {E_BodyPort::Lung, {0.3125f, 1}, 6, 0.125f, 20},
        {E_BodyPort::Body, {0.3125f, 1}, 4, 0.125f, 20},
        {E_BodyPort::Brain, {0.125f, 2}, 4, 0.0625f, 30},
        {E_BodyPort::Lung, {0.125f, 2}, 6, 0.0625f, 30}, // the lung was hit, but the brain is nearer
        {E_BodyPort::Body, {9, 1}, 1, 0.125f, 20},
        {E_BodyPort::None, {0, 1}, 1, 0.125f, 20},
    };
    for (const auto& [hitPart, linePosition, ring, ringUnit, unitScore] : shots) {
        ShotRing shotRing = CalcRing(&wolf, hitPart, organs, Matrix4(1), {linePosition, 79}, {0, 0, 300});
        EXPECT_NEAR(shotRing.Ring, ring, 1e-4f)
            << ToText(hitPart) << " at " << linePosition.x << ", " << linePosition.y;
        EXPECT_EQ(shotRing.RingUnit, ringUnit);
        EXPECT_EQ(shotRing.UnitScore, unitScore);
    }
    EXPECT_EQ(CalcRing(nullptr, E_BodyPort::Heart, organs, Matrix4(1), {0, 1, 0}, kForward).Ring, 1);
    EXPECT_EQ(CalcRing(&wolf, E_BodyPort::Heart, {}, Matrix4(1), {0, 1, 0}, kForward).Ring, 1);
}

TEST(ShotScore, TheDistanceOfAMissIsWeightedAlongTheAnimalsAxes) {
    HuntingPrey wolf = Wolf();
    wolf.kz = 2; // weight of distances to the side
    wolf.ky = 0.5f;
    const RingCenter heart[] = {{E_BodyPort::Heart, {5, 1, 80}}};
    // It stands with its side to the hunter and is twice as large as its model.
    const Matrix4 toAnimal = glm::inverse(Placement({5, 0, 80}, AngleAxis(90, kUp), Vector3(2)));
    auto ringOf = [&](Vector3 point, Vector3 dir) {
        return CalcRing(&wolf, E_BodyPort::Heart, heart, toAnimal, point, dir).Ring;
    };
    EXPECT_NEAR(ringOf({5.625f, 1, 0}, kForward), 8, 1e-4f); // along the body: not weighted
    EXPECT_NEAR(ringOf({5, 2.25f, 0}, kForward), 8, 1e-4f);  // above: weighted by `ky`
    EXPECT_NEAR(ringOf({0, 1, 80.3125f}, kRight), 8, 1e-4f); // to the side, shot from behind
}

TEST(ShotScore, DamagePrecisionAndKill) {
    const HuntingPrey wolf = Wolf();
    const ShotPower power{.Damage = 50, .ScoreAdd = 0.25f, .DamageBonus = 0.5f};
    for (auto [ring, damage] : {std::pair{8.0f, 60.0f}, {1, 30}, {2, 30}, {10, 75}})
        EXPECT_FLOAT_EQ(CalcDamage(wolf, ring, power), damage) << ring;
    EXPECT_FLOAT_EQ(CalcPrecision({.Ring = 8, .UnitScore = 20}, power), 200);
    for (auto [earlierShots, score] : {std::pair{0, 100.0f}, {1, 75}, {2, 50}, {3, 50}, {9, 50}})
        EXPECT_EQ(CalcKillScore(wolf, earlierShots, power), score) << earlierShots;
    EXPECT_EQ(CalcKillScore(wolf, 1, {.KillBonus = 1 / 6.0f}), 88); // rounded from 87.5
    for (auto [points, score] : {std::pair{12.5f, 12}, {13.5f, 14}, {13.6f, 14}, {0, 0}})
        EXPECT_EQ(ToScore(points), score) << points;
}

} // namespace
