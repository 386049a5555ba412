// Tasks, the tiers of the ranked season and its built-in rivals.
#pragma once

#include "game/data/SqlData.h"

namespace game {

// A task of the task list.
struct HunterTask : SqlData {
    SqlText TaskName, icon, TaskDes;
    int32_t TaskTab = 0;     // 1 daily, 2 weekly, 3 achievement
    int32_t NextTask = 0;    // takes its place once the reward is taken; 0 or -1: none
    int32_t TaskTour = 0;    // ground it belongs to
    int32_t TaskType = 0;    // HunterTaskType
    SqlText TaskArg;         // 123_5: what counts, and how many
    SqlText TaskAward;       // 888888_100: gold; 999999_5: diamonds
    int32_t DefaultShow = 0; // 1: given from the start

    REFLECT(HunterTask, SqlData, TaskName, icon, TaskDes, TaskTab, NextTask, TaskTour, TaskType, TaskArg,
            TaskAward, DefaultShow)
};

// Tiers by rising `ID`, without gaps.
struct HunterRank : SqlData {
    SqlText name, icon, logo;
    int32_t star = 0;
    float buff = 0;        // extra cards in chests
    int32_t areaA = 0;     // places from here up are promoted; 0: nobody
    int32_t areaB = 0;     // last place that stays
    int32_t areaC = 0;     // 0: nobody is moved down
    SqlText award;         // 120102|120101: chests for places 1, 2 …
    int32_t isAlone = 0;   // 1: against HunterAiRank instead of the server's list
    int32_t lastAlone = 0; // 1: promotion from here ends that

    REFLECT(HunterRank, SqlData, name, icon, logo, star, buff, areaA, areaB, areaC, award, isAlone, lastAlone)
};

// Rivals on the leaderboard of a tier that is played alone.
struct HunterAiRank : SqlData {
    SqlText AiName, AiPic;
    int32_t Rank = 0; // HunterRank
    int32_t AloneScore = 0;

    REFLECT(HunterAiRank, SqlData, AiName, AiPic, Rank, AloneScore)
};

// Seasons of the older campaign.
struct SeasonData : SqlData {
    DateTime seasonStart, seasonEnd;
    int32_t cycle = 0, rankListReward = 0, rateReward = 0;

    REFLECT(SeasonData, SqlData, seasonStart, seasonEnd, cycle, rankListReward, rateReward)
};

} // namespace game
