// Who hunts when the tables are balanced, and how he gets better at it.
#pragma once

#include <cmath>

#include "game/duel/hunter/Hand.h"

struct Person {
    const char* name;
    game::HunterKind kind;
    int first, best; // skill in his first hunt, and after many evenings

    int SkillAfter(double hours) const { // half of the way in two hours
        return best - static_cast<int>((best - first) * std::exp2(-hours / 2));
    }
};

inline constexpr Person kPeople[] = {{"beginner", game::HunterKind::Beginner, 25, 60},
                                     {"average", game::HunterKind::Steady, 40, 70},
                                     {"good", game::HunterKind::Steady, 60, 85}};
