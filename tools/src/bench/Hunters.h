// Makes a leaderboard of any length.
#pragma once

#include <string>

#include "game/progression/rank/HunterRankSystem.h"

inline game::Leaderboard SampleLeaderboard(int count) {
    game::Leaderboard leaderboard;
    for (int place = 1; place <= count; ++place)
        leaderboard.push_back({place, 3 * (count - place), std::to_string(place),
                               "Hunter " + std::to_string(place),
                               "touxiang_00" + std::to_string(1 + place % 7)});
    return leaderboard;
}
