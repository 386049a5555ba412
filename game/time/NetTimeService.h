// Asks the time server for the time, at the start and whenever the player returns to the game. The start
// doesn't wait for the answer: until it comes, TimeUtil uses the device's time. Code that needs the server's
// time waits for it with `GetNetTime`.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class NetTimeService : public Singleton<NetTimeService> {
  public:
    using Answer = std::function<void(const std::string&)>;

    AsyncLoadProcess Init(AsyncLoadProcess process);
    void GetServerTime(); // stops a running fetch and starts a new one

    // Calls `SucceTime` with the server's time, or `FailTime` with the reason why there is none. Does so at
    // once if a fetch has already ended or there is no network.
    void GetNetTime(Answer SucceTime, Answer FailTime);
    // Calls `success` with the next valid answer, and also at once if there already was one.
    void RegSuccessNotify(Answer success);

    // Called when a request succeeds or fails. Without a network, the second is called every 4 seconds.
    std::function<void()> GetTimeSuccessCallBack, GetTimeFailedCallBack;
    bool IsServerTime = false; // no fetch is running, and the last one succeeded

  private:
    struct TimeWaiter {
        Answer onSuccess, onFailure;
    };

    Routine FetchTime();
    void OnBackApplication(double) { GetServerTime(); } // the player has returned to the game
    void OnTimeReply(const std::string& reply);
    void OnGetTimeFail(const std::string& error);

    RoutineHandle fetchRoutine_;
    int triesLeft_ = 0;
    bool hasFetchEnded_ = false; // a fetch has ended at least once in this run
    std::vector<TimeWaiter> timeWaiters_;
    std::vector<Answer> successListeners_;
};

} // namespace game
