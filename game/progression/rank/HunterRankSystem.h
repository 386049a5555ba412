// The player's tier and place on the leaderboard. Newcomers compete with simulated hunters, without a server.
// After that, they take part in the server's seasons.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Ref.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Common.h"
#include "game/data/config/RankTables.h"
#include "game/data/player/TaskTables.h"
#include "game/progression/chests/HunterChestInfo.h"
#include "game/progression/rank/Leaderboard.h"
#include "game/time/Deadline.h"

namespace game {

struct HunterRankSeasonInfo;
class SeasonServer;

class HunterRankSystem : public Object {
  public:
    explicit HunterRankSystem(AsyncLoadProcess process); // completes `process` when the leaderboard is loaded
    ~HunterRankSystem();

    bool IsNewPlayeRank = true;                     // the player is still a newcomer, among simulated hunters
    std::shared_ptr<HunterRank> CurPlayerRankdData; // the player's tier
    Leaderboard HunterRankDataInfos;
    bool CurPlayerInRankList = false;

    bool CheckCanEnterBattle() const; // misnamed: true = no hunt may start, because the season is ending
    bool IsSeasonKnown() const;       // false for newcomers, and until the server has answered
    int64_t SecondsToSeasonEnd() const;
    // Call it after a hunt. Opens a window if the player's place has improved.
    void CheckBattleEndRefreshRank();
    // A newcomer has just reached the first place, and has moved up at once. The window that shows it resets
    // this to false.
    bool NewPlayerRankIsRankUP = false;
    void GetServiceRankList(std::function<void()> onReceived);
    void RefreshList(std::function<void()> onRefreshed); // if it is older than 30 seconds
    void BindEndRefreshRankList();                       // call it after an account was bound

    // ---- A season has ended ----

    // The main screen checks this when it opens and at "Event_HunterRankTimeEndRafresh". If the player is on
    // the leaderboard, the main screen resets this to false and opens `HunterRankSeasonEndPopup`.
    bool IsNewSeason = false;
    SeasonEndState CurSeasonEndState{};
    int LastSeasonEndPlayerRank = 0, SeasonEndPlayeRanking = 0; // tier and place at the end
    Leaderboard GetLocalSeasonData() const;                     // leaderboard at the end
    // Call it when the player has seen the result. Grants the reward. If the player has just left the
    // newcomers' tiers, also enters the server's season, and waits a few seconds for it. Then calls
    // `onFinished` with the chest and its contents. `chestID` is 0 if the player gets no chest, for example
    // after a move down.
    void FinishSeason(std::function<void(int chestID, const std::vector<HunterChestInfo>&)> onFinished);

  private:
    using Callback = std::function<void()>;

    // ---- Newcomers, among simulated hunters ----
    Leaderboard UpdateNewcomerPlace(); // returns the list if the place has improved, else an empty one
    void EndNewcomerPeriod();
    Leaderboard MoveUpFromFirstPlace(const Leaderboard& list);

    // ---- Seasons, on the server's leaderboard ----
    void EnterSeason(Callback onEntered); // sends the player, gets the season, sends the score, gets the list
    void ApplySeason(const HunterRankSeasonInfo& seasonInfo);
    void ScheduleNextSeason(int64_t endTime);

    // ---- Newcomers and seasons ----
    void SetTierAndScore(int tierId, int season, int score);
    void SetLeaderboardPlace(int place);
    void RecordSeasonEnd(SeasonEndState state, int place); // in the player's current tier
    void LoadSeasonEnd();
    static bool HasUnseenSeasonEnd();
    void StoreLeaderboard(const Leaderboard& list) const;

    std::unique_ptr<SeasonServer> server_;
    Deadline nextSeasonStart_;
    double listFetchTime_ = -1e9; // `Time::WithMissed()` when the list was fetched; -1e9 = never
    bool isFinishingSeason_ = false;
};

} // namespace game
