// How accurately and how fast the simulated player aims at a still or moving target.
#include <algorithm>
#include <deque>

#include <gtest/gtest.h>

#include "engine/base/Random.h"
#include "game/duel/hunter/Hand.h"

using namespace game;

namespace {

struct AimResult {
    // Medians of many shots: distance from the target, time, and movement in the last tenth of a second.
    float aimError = 0, seconds = 0, lastMove = 0;
    float minSeconds = 0; // the shortest time of all, in seconds
};

AimResult SimulateShots(HunterKind kind, int skill, float targetSpeed, float scopeSeconds = 10) {
    Random::Seed(5);
    std::vector<float> aimErrors, durations, lastMoves;
    for (int shot = 0; shot < 301; ++shot) {
        Hand hand(AdaptToScope(scopeSeconds, NatureOf(kind, skill)));
        Vector2 spot{Random::Float(-200, 200), Random::Float(-80, 80)}, crosshair{0};
        std::deque<Vector2> recentPositions(7);
        float time = 0;
        for (; !hand.HasLifted(); time += 1.0f / 60) {
            spot.x += targetSpeed / 60;
            crosshair = hand.Follow(1.0f / 60, spot);
            recentPositions.push_back(crosshair);
            recentPositions.pop_front();
        }
        aimErrors.push_back(glm::length(crosshair - spot));
        durations.push_back(time);
        lastMoves.push_back(glm::distance(crosshair, recentPositions.front()));
    }
    for (auto* values : {&aimErrors, &durations, &lastMoves})
        std::ranges::nth_element(*values, values->begin() + 150);
    return {aimErrors[150], durations[150], lastMoves[150], *std::ranges::min_element(durations)};
}

TEST(Hand, SkillAndKindAffectTheShot) {
    using enum HunterKind;
    for (HunterKind kind : {Steady, Hasty, Patient, HeartSeeker, Beginner}) {
        float previousError = 1000;
        for (int skill : {0, 25, 50, 75, 100}) {
            float aimError = SimulateShots(kind, skill, 0).aimError;
            EXPECT_LT(aimError, previousError * 0.7f) << skill;
            previousError = aimError;
        }
        EXPECT_LT(previousError, 7) << "at full skill";
        EXPECT_GT(SimulateShots(kind, 0, 0).minSeconds, 0.7f) << "nobody shoots at first sight";
    }
    EXPECT_LT(SimulateShots(Hasty, 50, 0).seconds + 0.4f, SimulateShots(Patient, 50, 0).seconds);
    EXPECT_GT(SimulateShots(Hasty, 50, 0).aimError, SimulateShots(Patient, 50, 0).aimError);
    EXPECT_GT(SimulateShots(Beginner, 90, 80).aimError, SimulateShots(Steady, 90, 80).aimError * 2)
        << "beginners follow moving targets late";
}

TEST(Hand, ClumsyPlayersAimAtTheAnimalButPullTheCrosshairAway) {
    using enum HunterKind;
    constexpr float kAnimalHeight = 200; // canvas units; in the scope, every animal is at least twice as high
    for (HunterKind kind : {Steady, Hasty, Patient, HeartSeeker, Beginner}) {
        const AimResult clumsyResult = SimulateShots(kind, 0, 0), masterResult = SimulateShots(kind, 100, 0);
        EXPECT_LT(clumsyResult.aimError, kAnimalHeight);
        EXPECT_GT(clumsyResult.lastMove, 30);
        EXPECT_LT(masterResult.lastMove, 5);
    }
}

TEST(Hand, MoreTimeHelpsClumsyPlayersMost) {
    using enum HunterKind;
    constexpr float kShortSeconds = 8, kLongSeconds = 20;
    for (HunterKind kind : {Steady, Beginner}) {
        const AimResult hurriedResult = SimulateShots(kind, 25, 0, kShortSeconds),
                        calmResult = SimulateShots(kind, 25, 0, kLongSeconds);
        EXPECT_GT(hurriedResult.aimError, calmResult.aimError * 1.2f);
        EXPECT_LT(hurriedResult.seconds, calmResult.seconds);
        EXPECT_LT(calmResult.seconds, kLongSeconds);
        const float masterGain = SimulateShots(kind, 100, 0, kShortSeconds).aimError -
                                 SimulateShots(kind, 100, 0, kLongSeconds).aimError;
        EXPECT_LT(masterGain, (hurriedResult.aimError - calmResult.aimError) / 4);
    }
}

} // namespace
