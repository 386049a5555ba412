// The player's hunting career: balances, equipment, rank, and results by ground and mission.
#pragma once

#include "game/data/SqlData.h"

namespace game {

// One row. Times are in Unix seconds.
struct HunterPlayerData : SqlData {
    int64_t HunterCurrency = 0; // gold
    int32_t EquipWeapon = 0;
    int32_t EquipBullet = 0;
    int32_t HunterScore = 0; // opens hunting grounds; never below 0
    int32_t HunterGuideTimes = 0;
    int32_t HunterDiamond = 0;
    int32_t HunterWinningStreak = 0;
    int64_t HunterDailyTaskRefreshTime = 0;
    int64_t HunterWeekTaskRefreshTime = 0;
    int64_t HunterRankRefreshTime = 0; // end of the season
    int32_t CurSeasonID = 0;
    int32_t MaxRank = 0;          // highest tier so far
    int32_t AccumulativeGold = 0; // all gold that was ever earned
    int32_t BattleCount = 0;
    int32_t BattleWinCount = 0;
    float BattleWinRate = 0;
    int32_t MaxBattleWS = 0; // longest winning streak
    int32_t KillPreyCount = 0;
    int32_t PerfectKillCount = 0;
    int32_t HeadKillCount = 0;
    int32_t HeartKillCount = 0;
    float PerfectKillRate = 0;
    int32_t PlayerRank = 0;    // the tier: ID in HunterRank
    int32_t PlayerRanking = 0; // place on the leaderboard
    int32_t PlayerRankScore = 0;
    int32_t PlayerRankSeason = 0; // the season of PlayerRank and PlayerRankScore
    int32_t CurLockChapter = 0;   // newest ground that HunterScore reaches
    int32_t Guide = 0;            // 1 once the guided first hunt is done
    int32_t ChestGuide = 0;

    static std::vector<HunterPlayerData> DefineDefault();
    REFLECT(HunterPlayerData, SqlData, HunterCurrency, EquipWeapon, EquipBullet, HunterScore,
            HunterGuideTimes, HunterDiamond, HunterWinningStreak, HunterDailyTaskRefreshTime,
            HunterWeekTaskRefreshTime, HunterRankRefreshTime, CurSeasonID, MaxRank, AccumulativeGold,
            BattleCount, BattleWinCount, BattleWinRate, MaxBattleWS, KillPreyCount, PerfectKillCount,
            HeadKillCount, HeartKillCount, PerfectKillRate, PlayerRank, PlayerRanking, PlayerRankScore,
            PlayerRankSeason, CurLockChapter, Guide, ChestGuide)
};

// The player's score on a hunting ground.
struct HunterPlayerChapterData : SqlData {
    int32_t ChapterID = 0; // ID in HuntingGround
    int32_t Score = 0;

    REFLECT(HunterPlayerChapterData, SqlData, ChapterID, Score)
};

// What the running hunt has cost the player. The row is deleted when the hunt has a result. If the game ends
// before, the next start tells the player about it. Not part of the cloud archive.
struct HuntStake : SqlData {
    int32_t Gold = 0;
    int32_t Score = 0;

    REFLECT(HuntStake, SqlData, Gold, Score)
};

// The results of the last hunts of a mission. The game chooses the rival by them.
struct HunterPlayerLevelScoreData : SqlData {
    int32_t MissionID = 0;
    SqlText Scores;      // "310_275", oldest first
    float ScoreRate = 0; // average of Scores
    SqlText Results;     // "1_0_1", 1 for a win
    float WinRate = 0;
    int32_t WinningStreak = 0; // wins at the end of Results

    static std::vector<HunterPlayerLevelScoreData> DefineDefault();
    REFLECT(HunterPlayerLevelScoreData, SqlData, MissionID, Scores, ScoreRate, Results, WinRate,
            WinningStreak)
};

} // namespace game
