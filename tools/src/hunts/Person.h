// The simulated players with which the tables are balanced, and how their skill grows.
#pragma once

#include <cmath>

#include "game/duel/hunter/Hand.h"

struct Person {
    const char* name;
    game::HunterKind kind;
    int firstSkill, bestSkill; // skill in the first hunt, and after many evenings

    int SkillAfter(double hours) const { // gets halfway to `bestSkill` in two hours
        return bestSkill - static_cast<int>((bestSkill - firstSkill) * std::exp2(-hours / 2));
    }
};

inline constexpr Person kPeople[] = {{"beginner", game::HunterKind::Beginner, 25, 60},
                                     {"average", game::HunterKind::Steady, 40, 70},
                                     {"good", game::HunterKind::Steady, 60, 85}};
