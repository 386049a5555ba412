// The player's tier and place. Newcomers climb among robots, without a server; later a season's leaderboard
// decides.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Ref.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/data/config/RankTables.h"
#include "game/data/player/TaskTables.h"
#include "game/progression/chests/HunterChestInfo.h"
#include "game/progression/rank/Leaderboard.h"
#include "game/time/Deadline.h"

namespace game {

struct HunterRankSeasonInfo;
class SeasonServer;

class HunterRankSystem : public engine::Object {
  public:
    explicit HunterRankSystem(AsyncLoadProcess process); // completed when the leaderboard is there
    ~HunterRankSystem();

    bool IsNewPlayeRank = true;                     // among robots
    std::shared_ptr<HunterRank> CurPlayerRankdData; // the tier
    Leaderboard HunterRankDataInfos;
    bool CurPlayerInRankList = false;

    bool CheckCanEnterBattle() const; // true: the season is being settled, no hunt may start
    bool IsSeasonKnown() const;       // not yet to a newcomer, nor to who has just left the robots
    int64_t SecondsToSeasonEnd() const;
    // After a hunt. Opens the window of a better place by itself.
    void CheckBattleEndRefreshRank();
    bool NewPlayerRankIsRankUP = false; // a newcomer's tier was just won; that window clears it
    void GetServiceRankList(std::function<void()> then);
    void RefreshList(std::function<void()> then); // when older than 30 seconds
    void BindEndRefreshRankList();                // for an account that was just bound

    // ---- A season has ended ----
    // The main screen asks as it opens and at "Event_HunterRankTimeEndRafresh". If the player was in the
    // list, it clears this and opens `HunterRankSeasonEndPopup` with `GetLocalSeasonData`.
    bool IsNewSeason = false;
    SeasonEndState CurSeasonEndState{};
    int LastSeasonEndPlayerRank = 0, SeasonEndPlayeRanking = 0; // tier and place then
    Leaderboard GetLocalSeasonData() const;                     // the list then
    // Once it was seen: into the new one, by way of the server if need be. `then` hears the chest for that
    // place, 0 for none and after a move down, and what was in it.
    void FinishSeason(std::function<void(int chestID, const std::vector<HunterChestInfo>&)> then);

  private:
    using Then = std::function<void()>;

    // ---- Among robots ----
    Leaderboard LookAtRivals(); // the list to show when the place is a better one
    void EndPeriod();
    Leaderboard WinTier(const Leaderboard& list);

    // ---- On the server's list ----
    void EnterSeason(Then then); // player, season, score, list
    void Apply(const HunterRankSeasonInfo& season);
    void SettleAt(int64_t end);

    // ---- Both ----
    void SetTier(int tier, int season, int score);
    void SetPlace(int place);
    void NoteEnd(SeasonEndState state, int place); // of the tier that the player is in
    void TakeUpEnd();
    static bool IsEndUnseen();
    void KeepList(const Leaderboard& list) const;

    std::unique_ptr<SeasonServer> server_;
    Deadline seasonEnd_;
    double listTime_ = -1e9; // when it was fetched, in the run's seconds; long ago: never
    bool finishing_ = false;
};

} // namespace game
