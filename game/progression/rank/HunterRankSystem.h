// The player's tier and place. Newcomers climb among robots, without a server; later a season's leaderboard
// decides.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/core/AsyncLoadProcess.h"
#include "game/data/config/RankTables.h"
#include "game/data/player/TaskTables.h"
#include "game/progression/chests/HunterChestInfo.h"
#include "game/time/Deadline.h"

namespace game {

REFLECT_ENUM(SeasonEndState, None, Up, Down, Mid)

struct HunterRankDataInfo { // names and pictures come from other players
    int Rank = 0, Value = 0;
    std::string PlayerId, Name, Avatar;
};
using Leaderboard = std::vector<HunterRankDataInfo>;

class HunterRankSystem {
  public:
    explicit HunterRankSystem(AsyncLoadProcess process); // completed when the leaderboard is there

    bool IsNewPlayeRank = true;                     // among robots
    std::shared_ptr<HunterRank> CurPlayerRankdData; // the tier
    Leaderboard HunterRankDataInfos;
    bool CurPlayerInRankList = false;

    bool CheckCanEnterBattle() const; // true: the season is being settled, no hunt may start
    // After a hunt. Opens the window of a better place by itself.
    void CheckBattleEndRefreshRank();
    void RefreshList(std::function<void()> then); // when older than 30 seconds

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
    Deadline seasonEnd_;
};

} // namespace game
