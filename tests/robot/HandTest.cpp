// How near a hunter's hand comes to a spot that stands or moves, and how long it takes.
#include <algorithm>

#include <gtest/gtest.h>

#include "engine/base/Random.h"
#include "game/battle/robot/Hand.h"

using namespace game;

namespace {

struct Aimed {
    float beside = 0, seconds = 0; // the middle one of many
};

Aimed Aim(HunterKind kind, int skill, float speed) {
    Random::Seed(5);
    std::vector<float> beside, seconds;
    for (int shot = 0; shot < 301; ++shot) {
        Hand hand(NatureOf(kind, skill));
        Vector2 spot{Random::Float(-200, 200), Random::Float(-80, 80)}, at{0};
        float time = 0;
        for (; !hand.LetsGo(); time += 1.0f / 60) {
            spot.x += speed / 60;
            at = hand.Follow(1.0f / 60, spot);
        }
        beside.push_back(glm::length(at - spot));
        seconds.push_back(time);
    }
    for (auto* figures : {&beside, &seconds}) std::ranges::nth_element(*figures, figures->begin() + 150);
    return {beside[150], seconds[150]};
}

TEST(Hand, SkillAndCharacterShowInTheShot) {
    using enum HunterKind;
    for (HunterKind kind : {Steady, Hasty, Patient, HeartSeeker, Beginner}) {
        float before = 1000;
        for (int skill : {0, 25, 50, 75, 100}) {
            float beside = Aim(kind, skill, 0).beside;
            EXPECT_LT(beside, before * 0.7f) << skill;
            before = beside;
        }
        EXPECT_LT(before, 7) << "a master's";
    }
    EXPECT_LT(Aim(Hasty, 50, 0).seconds + 0.4f, Aim(Patient, 50, 0).seconds);
    EXPECT_GT(Aim(Hasty, 50, 0).beside, Aim(Patient, 50, 0).beside);
    EXPECT_GT(Aim(Beginner, 90, 80).beside, Aim(Steady, 90, 80).beside * 2) << "what walks, he follows late";
}

} // namespace
