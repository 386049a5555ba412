// The player's profile: name, settings, countdowns that go on while the game is closed, and progress in the
// campaign, which players can't reach any more.
#pragma once

#include "game/data/SqlData.h"

namespace game {

// One row.
struct PlayerData : SqlData {
    SqlText nickName;
    SqlText HeadImage; // a portrait's icon
    int64_t diamond = 0;
    SqlText UID;               // created at the first start
    int32_t UserVersion = 0;   // game version that last opened the profile; 1210 = 1.2.10
    SqlText UpDateDataVersion; // upload time of the cloud save that was restored; else empty
    int32_t adsAllNum = 0;     // videos watched
    int32_t MaxStage = 0;
    int32_t buyPrice = 0;                 // sum of all purchases, in dollars
    int64_t NewPlayerRankRefreshTime = 0; // Unix seconds; end of the newcomers' leaderboard

    static std::vector<PlayerData> DefineDefault();
    REFLECT(PlayerData, SqlData, nickName, HeadImage, diamond, UID, UserVersion, UpDateDataVersion, adsAllNum,
            MaxStage, buyPrice, NewPlayerRankRefreshTime)
};

// One row.
struct PlayerSettingData : SqlData {
    bool openAudio = false;
    bool openEffect = false;
    double sensitivity = 0;
    SqlText language;
    bool openBlood = false; // inverted: true hides the blood

    static std::vector<PlayerSettingData> DefineDefault();
    REFLECT(PlayerSettingData, SqlData, openAudio, openEffect, sensitivity, language, openBlood)
};

// A mission of the campaign that the player has reached.
struct PlayerProgressData : SqlData {
    int32_t missionID = 0;
    int32_t station = 0; // 1 locked, 2 running, 3 complete
    int32_t chapterID = 0;
    SqlText completeTaskIDs;   // "1_2_3"
    SqlText completeTaskParas; // a parameter for each task in `completeTaskIDs`
    bool adsSkip = false;      // skipped by watching a video

    static std::vector<PlayerProgressData> DefineDefault();
    REFLECT(PlayerProgressData, SqlData, missionID, station, chapterID, completeTaskIDs, completeTaskParas,
            adsSkip)
};

struct PlayerGuideData : SqlData {
    int32_t guideID = 0;
    int32_t station = 0;

    static std::vector<PlayerGuideData> DefineDefault();
    REFLECT(PlayerGuideData, SqlData, guideID, station)
};

// A countdown that goes on while the game is closed.
struct PlayerTimeData : SqlData {
    SqlText timeID; // its name
    DateTime time;  // when it started; year 1 after a reset
    double totalSeconds = 0;

    REFLECT(PlayerTimeData, SqlData, timeID, time, totalSeconds)
};

struct PlayerFileData : SqlData {
    int32_t fileID = 0;

    REFLECT(PlayerFileData, SqlData, fileID)
};

} // namespace game
