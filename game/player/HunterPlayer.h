// The player as a hunter: gold, diamonds, scores, rank and what happened in all hunts so far. Every change is
// in the database when the call returns.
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
    // How award lists write gold and diamonds.
    static constexpr int Gold = 888888, Diamond = 999999;

    static inline OfThisRun<HunterPlayer> hunterPlayer; // none before `Init`
    static void Init(AsyncLoadProcess process);         // leaves the step open: the windows complete it
    HunterPlayer();

    const std::shared_ptr<HunterPlayerData> data; // the row; the numbers below are its own

    // ---- Money ----
    game::HunterGold HunterGold{data->HunterCurrency};
    int& HunterDiamond = data->HunterDiamond; // no floor: look before you spend
    void UpdateHunterCurrency(int valueChange);
    void UpdateHunterDiamond(int changeValue);

    // ---- Scores: they open the grounds ----
    int& HunterScore = data->HunterScore;
    int& CurLockChapter = data->CurLockChapter;                   // grounds unlocked so far
    int HunterScore_InBattleShow = 0, LoseScore_InBattleShow = 0; // of the hunt that runs; the HUD's own
    // The tables' own rows: a score for each ground, and how the last hunts of each mission went.
    std::vector<std::shared_ptr<HunterPlayerChapterData>>& HunterPlayerChapterDatas;
    std::vector<std::shared_ptr<HunterPlayerLevelScoreData>>& HunterPlayerLevelScoreDatas;
    void CheckLockChapter();
    void OpenGrounds(); // that the score reaches
    // A ground stays open for this player, also when the score falls again.
    bool IsGroundOpen(const HuntingGround& ground) const;
    int NewGround = 0; // was opened by the last hunts; its card on the main screen shows it and clears this
    // `isSetRoundScore`: a score that may still change, so no task counts it yet.
    void UpdateHunterScore(int valueChange, bool isSetRoundScore);
    void UpdateHunterChapterScore(int chapter, int valueChange, bool isSetRoundScore);
    // For developers: sets the score; adds to a ground's and makes the score the sum of all grounds.
    void UpdateHunterScoreTest(int score) { SetScore(score); }
    void UpdateHunterChapterScoreTest(int chapter, int valueChange);
    void UpdateHunterPlayerLevelScoreDatas(int missionID, int playerScoreAll, bool isWin);

    // ---- Career ----
    int &HunterWinningStreak = data->HunterWinningStreak, &MaxBattleWS = data->MaxBattleWS;
    int &BattleCount = data->BattleCount, &BattleWinCount = data->BattleWinCount;
    int &KillPreyCount = data->KillPreyCount, &PerfectKillCount = data->PerfectKillCount;
    int &HeadKillCount = data->HeadKillCount, &HeartKillCount = data->HeartKillCount;
    int &MaxRank = data->MaxRank, &AccumulativeGold = data->AccumulativeGold;
    float &BattleWinRate = data->BattleWinRate, &PerfectKillRate = data->PerfectKillRate;
    void UpdatePlayerShowData(E_PlayerShowData what, int value); // adds

    // ---- Season ----
    int &PlayerRank = data->PlayerRank, &PlayerRankScore = data->PlayerRankScore;
    int& PlayerRankSeason = data->PlayerRankSeason;
    int& PlayerRanking = data->PlayerRanking; // place on the leaderboard
    int LastPlayerRanking = PlayerRanking;
    void UpdateRankScore(int score);
    void UpdatePlayerRankData(const std::array<int, 3>& rankSeasonScore);
    void UpdatePlayerMaxRankData(int updataRank);
    void UpdatePlayerRanking(int rank);

    // ---- Guide ----
    int& HunterGuideTimes = data->HunterGuideTimes; // a HunterGuide
    int& Guide = data->Guide;                       // 1 once the guided first hunt is done
    int ChestGuide = 0;                             // 1 once the way to the chests was shown in this run
    void UpdateHunterGuide(int hunterGuide);
    void UpdatePlayerGuide();
    void UpdatePlayerChestGuide();

  private:
    void CompleteGrounds();
    void SetScore(int score);
    void CountStreak(bool isWin);
    std::shared_ptr<HunterPlayerLevelScoreData> RecordOf(int missionID) const;
};

} // namespace game
