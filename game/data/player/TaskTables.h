// Chest slots, tasks and the leaderboard of the season. The last two tables are for other seasons, those of
// the campaign, which players can't reach any more.
#pragma once

#include "game/data/SqlData.h"

namespace game {

// One of the four chest slots; rows are never added or removed.
struct HunterPlayerChestData : SqlData {
    int32_t ChestID = 0; // 0: the slot is empty
    int32_t Index = 0;
    int32_t CurState = 0; // 0 empty, 1 closed, 2 opening, 3 ready
    int64_t LastTime = 0; // Unix seconds at which an opening chest is ready

    static std::vector<HunterPlayerChestData> DefineDefault();
    REFLECT(HunterPlayerChestData, SqlData, ChestID, Index, CurState, LastTime)
};

// A task that the player has. `Type` tells which of the counters it uses.
struct HunterPlayerTaskData : SqlData {
    int32_t TaskID = 0;
    int32_t Progress = 0;
    int32_t TaskTab = 0; // 1 daily, 2 weekly, 3 achievement
    int32_t State = 0;   // 0 in progress, 1 done, -1 reward taken
    int32_t Type = 0;    // HunterTaskType
    int32_t IsWin = 0;   // hunts that were counted so far
    int32_t WinType = 0; // 1: lost hunts count too
    int32_t OpenChestClass = 0;
    int32_t OpenChestCount = 0;
    int32_t KillPreyID = 0;
    int32_t KillPreyCount = 0;
    int32_t GetScore = 0;
    int32_t GetScoreType = 0;
    int32_t WinningStreakCount = 0;
    int32_t SpecialKillType = 0;
    int32_t SpecialKillCount = 0;

    REFLECT(HunterPlayerTaskData, SqlData, TaskID, Progress, TaskTab, State, Type, IsWin, WinType,
            OpenChestClass, OpenChestCount, KillPreyID, KillPreyCount, GetScore, GetScoreType,
            WinningStreakCount, SpecialKillType, SpecialKillCount)
};

// A row of the leaderboard as the server last sent it.
struct HunterPlayerCurrentSeasonData : SqlData {
    int32_t Rank = 0; // place on the leaderboard
    int32_t Value = 0;
    SqlText PlayerId;
    SqlText Name;
    SqlText Avatar;
    SqlText HeadBox;

    REFLECT(HunterPlayerCurrentSeasonData, SqlData, Rank, Value, PlayerId, Name, Avatar, HeadBox)
};

// The player's result in a season that has ended, or in a tier for newcomers from which they have moved up.
// Deleted when the player has seen the result and received the reward.
struct HunterSeasonEndData : SqlData {
    int32_t State = 0; // SeasonEndState
    int32_t Tier = 0;
    int32_t Place = 0;

    REFLECT(HunterSeasonEndData, SqlData, State, Tier, Place)
};

struct PlayerSeasonData : SqlData {
    int32_t currentID = 0;
    SqlText seasonName;
    bool isOpen = false;
    DateTime lastStartGameTime;
    DateTime currentSeasonStartTime;
    DateTime nextSeasonStartTime;
    bool isEnterFirstSeason = false;
    int32_t rankListReward = 0;
    int32_t rateReward = 0;

    REFLECT(PlayerSeasonData, SqlData, currentID, seasonName, isOpen, lastStartGameTime,
            currentSeasonStartTime, nextSeasonStartTime, isEnterFirstSeason, rankListReward, rateReward)
};

struct PlayerCheckPassActivity : SqlData {
    DateTime checkPassActivityStartTime;
    DateTime checkPassActivityEndTime;
    DateTime currentDataTime;
    int64_t CheckPassScore = 0;
    bool IsBuyCheckPassVIP = false;
    int32_t ordinaryReward = 0;
    int32_t highReward = 0;
    bool task1 = false;
    bool task2 = false;
    bool task3 = false;
    bool task4 = false;
    SqlText taskListStr;
    bool isShowRedOpint = false;

    static std::vector<PlayerCheckPassActivity> DefineDefault();
    REFLECT(PlayerCheckPassActivity, SqlData, checkPassActivityStartTime, checkPassActivityEndTime,
            currentDataTime, CheckPassScore, IsBuyCheckPassVIP, ordinaryReward, highReward, task1, task2,
            task3, task4, taskListStr, isShowRedOpint)
};

} // namespace game
