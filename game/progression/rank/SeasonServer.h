// The calls to the game server for seasons. Each function calls its callback only after success. After an
// error, a panel offers to try again, with a new session if the server refused the old one. While the game
// starts, the start waits at this panel. Later, the panel only appears on the main screen, once per visit.
#pragma once

#include <functional>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/core/Common.h"
#include "game/http/ServerCall.h"
#include "game/progression/rank/Leaderboard.h"

namespace game {

struct HunterRankSeasonInfo { // times are Unix seconds
    int64_t end = 0, start = 0;
    int season = 0, previous = 0;
};

class SeasonServer {
  public:
    using Callback = std::function<void()>;
    void SendPlayer(Callback onSent); // name and portrait
    void GetSeason(std::function<void(const HunterRankSeasonInfo&)> onReceived);
    void SendScore(Callback onSent);
    void GetList(std::function<void(const Leaderboard&)> onReceived);

  private:
    using SendRequest = std::function<void(ServerCall::Then)>;
    // Returns false if it can't read the data.
    using ReadAnswer = std::function<bool(const nlohmann::ordered_json& data)>;
    void RequestWithRetry(const SendRequest& sendRequest, const ReadAnswer& readAnswer);
    void PostWithRetry(const std::string& path, const std::function<nlohmann::ordered_json()>& makeBody,
                       const Callback& onSent);
    void OfferRetry();
    void ShowRetryPanel();
    Routine ShowRetryPanelOnMainScreen();
    Routine RetryFailedRequests();

    std::vector<Callback> failedRequests_;
    RoutineHandle retryPanelRoutine_;
    bool hasJustRetried_ = false;
};

} // namespace game
