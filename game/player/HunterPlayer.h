// The hunting profile: gold, diamonds, scores, rank and statistics of all hunts. The functions that change it
// also store the change.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"
#include "game/data/config/WorldTables.h"
#include "game/data/player/HuntingTables.h"
#include "game/player/goods/Currencies.h"

namespace game {

REFLECT_ENUM(E_PlayerShowData, MaxRank, AccumulativeGold, BattleCount, BattleWinCount, MaxBattleWS,
             KillPreyCount, PerfectKillCount, HeadKillCount, HeartKillCount)
REFLECT_ENUM(HunterGuide, Over = -1, Unguide = 0, OnBattle = 101, BattleStart, BattleAim, BulletFly,
             BattleEnd)

class HunterPlayer {
  public:
    // The IDs of gold and diamonds in lists of awards.
    static constexpr int Gold = 888888, Diamond = 999999;

    static inline OfThisRun<HunterPlayer> hunterPlayer; // null before `Init`
    static void Init(AsyncLoadProcess process);         // don't wait for `process`: it is never completed
    HunterPlayer();

    const std::shared_ptr<HunterPlayerData> data; // the database row; the references below point into it

    // ---- Money ----
    game::HunterGold HunterGold{data->HunterCurrency};
    int& HunterDiamond = data->HunterDiamond; // can become negative: check it before spending
    void UpdateHunterCurrency(int goldChange);
    void UpdateHunterDiamond(int diamondChange);

    // ---- Scores: they open the grounds ----
    int& HunterScore = data->HunterScore;
    int& CurLockChapter = data->CurLockChapter; // newest ground that the score reaches; can fall again
    // The total score before the current match, and what a loss adds to it: 0 or a negative number.
    int HunterScore_InBattleShow = 0, LoseScore_InBattleShow = 0;
    // The rows of two tables: the score on each ground, and the latest results of each mission.
    std::vector<std::shared_ptr<HunterPlayerChapterData>>& HunterPlayerChapterDatas;
    std::vector<std::shared_ptr<HunterPlayerLevelScoreData>>& HunterPlayerLevelScoreDatas;
    void CheckLockChapter(); // updates `CurLockChapter`
    void OpenGrounds();      // opens all grounds that the score reaches
    // An open ground stays open, even if the score falls again.
    bool IsGroundOpen(const HuntingGround& ground) const;
    // The ID of a ground that was just opened, or 0. The main screen sets it to 0 after it has shown the
    // ground's unlocking.
    int NewGround = 0;
    // `isProvisional`: the score may still change, so the tasks don't count it yet.
    void UpdateHunterScore(int scoreChange, bool isProvisional);
    void UpdateHunterChapterScore(int groundId, int scoreChange, bool isProvisional);
    // For developers. The second changes a ground's score and recalculates the total.
    void UpdateHunterScoreTest(int score) { SetHunterScore(score); }
    void UpdateHunterChapterScoreTest(int groundId, int scoreChange);
    void UpdateHunterPlayerLevelScoreDatas(int missionID, int matchScore, bool isWin);

    // ---- Career ----
    int &HunterWinningStreak = data->HunterWinningStreak, &MaxBattleWS = data->MaxBattleWS;
    int &BattleCount = data->BattleCount, &BattleWinCount = data->BattleWinCount;
    int &KillPreyCount = data->KillPreyCount, &PerfectKillCount = data->PerfectKillCount;
    int &HeadKillCount = data->HeadKillCount, &HeartKillCount = data->HeartKillCount;
    int &MaxRank = data->MaxRank, &AccumulativeGold = data->AccumulativeGold;
    float &BattleWinRate = data->BattleWinRate, &PerfectKillRate = data->PerfectKillRate;
    void UpdatePlayerShowData(E_PlayerShowData statistic, int addedValue);

    // ---- Season ----
    // The tier (ID in HunterRank), and the score in this season.
    int &PlayerRank = data->PlayerRank, &PlayerRankScore = data->PlayerRankScore;
    int& PlayerRankSeason = data->PlayerRankSeason;
    int& PlayerRanking = data->PlayerRanking; // place on the leaderboard
    int LastPlayerRanking = PlayerRanking;
    void UpdateRankScore(int scoreChange);
    void UpdatePlayerRankData(const std::array<int, 3>& rankSeasonScore);
    void UpdatePlayerMaxRankData(int tier);
    void UpdatePlayerRanking(int place);

    // ---- Guide ----
    int& HunterGuideTimes = data->HunterGuideTimes; // a `HunterGuide` value
    int& Guide = data->Guide;                       // 1 once the guided first hunt is done
    int ChestGuide = 0;                             // 1 once the guide to the chests has ended in this run
    void UpdateHunterGuide(int hunterGuide);
    void UpdatePlayerGuide();
    void UpdatePlayerChestGuide();

  private:
    void AddMissingGrounds();
    void SetHunterScore(int score);
    void UpdateWinningStreak(bool isWin);
    std::shared_ptr<HunterPlayerLevelScoreData> FindMissionRecord(int missionID) const;
};

} // namespace game
