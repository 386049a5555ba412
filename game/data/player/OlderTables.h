// Portraits, and tables of older features: those of earlier versions of the game, such as the campaign and
// its talents. Players can't reach them any more, but their files still have the tables.
#pragma once

#include "game/data/SqlData.h"

namespace game {

// A portrait that the player owns.
struct PlayerHeadsData : SqlData {
    int32_t headID = 0;

    REFLECT(PlayerHeadsData, SqlData, headID)
};

// How often the player has completed a mode of a chapter of the campaign.
struct ModePassData : SqlData {
    int32_t chapterID = 0;
    int32_t modeType = 0;
    int32_t passTimes = 0;

    REFLECT(ModePassData, SqlData, chapterID, modeType, passTimes)
};

struct PlayerGeniusData : SqlData {
    int32_t skillID = 0;
    int32_t num = 0;

    REFLECT(PlayerGeniusData, SqlData, skillID, num)
};

struct PlayerMissionRewardData : SqlData {
    int32_t chapterID = 0;
    SqlText isReceived;

    REFLECT(PlayerMissionRewardData, SqlData, chapterID, isReceived)
};

struct PlayerGetSealsData : SqlData {
    int32_t sealID = 0;

    REFLECT(PlayerGetSealsData, SqlData, sealID)
};

struct PlayerNewbieTaskData : SqlData {
    int32_t taskID = 0;
    bool unlocked = false;
    bool receiveReward = false;
    bool completed = false;
    int32_t param1 = 0;

    REFLECT(PlayerNewbieTaskData, SqlData, taskID, unlocked, receiveReward, completed, param1)
};

} // namespace game
