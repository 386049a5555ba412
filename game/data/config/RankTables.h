// Tasks, the tiers of the ranked season, and the simulated hunters on its leaderboards.
#pragma once

#include "game/data/SqlData.h"

namespace game {

// A task of the task list.
struct HunterTask : SqlData {
    SqlText TaskName, icon, TaskDes;
    int32_t TaskTab = 0;     // 1 daily, 2 weekly, 3 achievement
    int32_t NextTask = 0;    // follows once the reward is collected; 0 or -1 = none
    int32_t TaskTour = 0;    // players get it while this is their newest ground; 0 = none
    int32_t TaskType = 0;    // HunterTaskType
    SqlText TaskArg;         // 123_5: what counts, and how many
    SqlText TaskAward;       // 888888_100: gold; 999999_5: diamonds
    int32_t DefaultShow = 0; // 1: players get it on every ground

    REFLECT(HunterTask, SqlData, TaskName, icon, TaskDes, TaskTab, NextTask, TaskTour, TaskType, TaskArg,
            TaskAward, DefaultShow)
};

// Tiers in ascending order of `ID`, without gaps.
struct HunterRank : SqlData {
    SqlText name, icon, logo;
    int32_t star = 0;
    float buff = 0;        // additional rifle pieces in chests; 0.1 = 10 % more
    int32_t areaA = 0;     // last place that is promoted; 0 = none
    int32_t areaB = 0;     // last place that stays
    int32_t areaC = 0;     // 0 = nobody is relegated, otherwise all hunters after `areaB`
    SqlText award;         // 120102|120101: chests for places 1, 2 …
    int32_t isAlone = 0;   // 1 = the other hunters are from HunterAiRank, not from the server
    int32_t lastAlone = 0; // 1 = the last tier with `isAlone`

    REFLECT(HunterRank, SqlData, name, icon, logo, star, buff, areaA, areaB, areaC, award, isAlone, lastAlone)
};

// Simulated hunters on the leaderboard of a tier whose `isAlone` is 1.
struct HunterAiRank : SqlData {
    SqlText AiName, AiPic;
    int32_t Rank = 0; // ID in HunterRank
    int32_t AloneScore = 0;

    REFLECT(HunterAiRank, SqlData, AiName, AiPic, Rank, AloneScore)
};

// Seasons of the campaign, which players can't reach any more.
struct SeasonData : SqlData {
    DateTime seasonStart, seasonEnd;
    int32_t cycle = 0, rankListReward = 0, rateReward = 0;

    REFLECT(SeasonData, SqlData, seasonStart, seasonEnd, cycle, rankListReward, rateReward)
};

} // namespace game
