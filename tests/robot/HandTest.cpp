// How accurately and how fast the simulated player aims at a still or moving target.
#include <algorithm>
#include <deque>

#include <gtest/gtest.h>

#include "engine/base/Random.h"
#include "game/duel/hunter/Hand.h"

using namespace game;

namespace {

struct Aimed {
    // Medians of many shots: distance from the target, time, and movement in the last tenth of a second.
    float aimError = 0, seconds = 0, moves = 0;
    float shortest = 0; // the shortest time of all, in seconds
};

Aimed Aim(HunterKind kind, int skill, float speed, float scope = 10) {
    Random::Seed(5);
    std::vector<float> aimError, seconds, moves;
    for (int shot = 0; shot < 301; ++shot) {
        Hand hand(AdaptToScope(scope, NatureOf(kind, skill)));
        Vector2 spot{Random::Float(-200, 200), Random::Float(-80, 80)}, at{0};
        std::deque<Vector2> way(7);
        float time = 0;
        for (; !hand.HasLifted(); time += 1.0f / 60) {
            spot.x += speed / 60;
            at = hand.Follow(1.0f / 60, spot);
            way.push_back(at);
            way.pop_front();
        }
        aimError.push_back(glm::length(at - spot));
        seconds.push_back(time);
        moves.push_back(glm::distance(at, way.front()));
    }
    for (auto* figures : {&aimError, &seconds, &moves})
        std::ranges::nth_element(*figures, figures->begin() + 150);
    return {aimError[150], seconds[150], moves[150], *std::ranges::min_element(seconds)};
}

TEST(Hand, SkillAndKindAffectTheShot) {
    using enum HunterKind;
    for (HunterKind kind : {Steady, Hasty, Patient, HeartSeeker, Beginner}) {
        float before = 1000;
        for (int skill : {0, 25, 50, 75, 100}) {
            float aimError = Aim(kind, skill, 0).aimError;
            EXPECT_LT(aimError, before * 0.7f) << skill;
            before = aimError;
        }
        EXPECT_LT(before, 7) << "at full skill";
        EXPECT_GT(Aim(kind, 0, 0).shortest, 0.7f) << "nobody shoots at first sight";
    }
    EXPECT_LT(Aim(Hasty, 50, 0).seconds + 0.4f, Aim(Patient, 50, 0).seconds);
    EXPECT_GT(Aim(Hasty, 50, 0).aimError, Aim(Patient, 50, 0).aimError);
    EXPECT_GT(Aim(Beginner, 90, 80).aimError, Aim(Steady, 90, 80).aimError * 2)
        << "beginners follow moving targets late";
}

TEST(Hand, ClumsyPlayersAimAtTheAnimalButPullTheCrosshairAway) {
    using enum HunterKind;
    constexpr float kAnimal = 200; // canvas units; in the scope, every animal is at least twice as high
    for (HunterKind kind : {Steady, Hasty, Patient, HeartSeeker, Beginner}) {
        const Aimed clumsy = Aim(kind, 0, 0), master = Aim(kind, 100, 0);
        EXPECT_LT(clumsy.aimError, kAnimal);
        EXPECT_GT(clumsy.moves, 30);
        EXPECT_LT(master.moves, 5);
    }
}

TEST(Hand, MoreTimeHelpsClumsyPlayersMost) {
    using enum HunterKind;
    constexpr float kShort = 8, kLong = 20;
    for (HunterKind kind : {Steady, Beginner}) {
        const Aimed hurried = Aim(kind, 25, 0, kShort), calm = Aim(kind, 25, 0, kLong);
        EXPECT_GT(hurried.aimError, calm.aimError * 1.2f);
        EXPECT_LT(hurried.seconds, calm.seconds);
        EXPECT_LT(calm.seconds, kLong);
        const float master = Aim(kind, 100, 0, kShort).aimError - Aim(kind, 100, 0, kLong).aimError;
        EXPECT_LT(master, (hurried.aimError - calm.aimError) / 4);
    }
}

} // namespace
