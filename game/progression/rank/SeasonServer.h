// What a season asks of the game server. Each call answers once it was granted; until then a panel offers to
// try again, with a new session where the old one was refused. It holds the game's start. Later it comes only
// over the main screen, and once each time that the player gets there.
#pragma once

#include <functional>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/core/Common.h"
#include "game/http/ServerCall.h"
#include "game/progression/rank/Leaderboard.h"

namespace game {

struct HunterRankSeasonInfo { // moments are Unix seconds
    int64_t end = 0, start = 0;
    int season = 0, previous = 0;
};

class SeasonServer {
  public:
    using Then = std::function<void()>;
    void TellPlayer(Then then); // name and picture
    void GetSeason(std::function<void(const HunterRankSeasonInfo&)> then);
    void TellScore(Then then);
    void GetList(std::function<void(const Leaderboard&)> then);

  private:
    using Send = std::function<void(ServerCall::Then)>;
    using Take = std::function<bool(const nlohmann::ordered_json& data)>; // false: it can't be read
    void Ask(const Send& send, const Take& take);
    void Post(const std::string& path, const std::function<nlohmann::ordered_json()>& body, const Then& then);
    void OfferToTryAgain();
    void ShowPanel();
    Routine ShowPanelOnMainScreen();
    Routine TryAgain();

    std::vector<Then> failed_;
    RoutineHandle offer_;
    bool hasTried_ = false;
};

} // namespace game
