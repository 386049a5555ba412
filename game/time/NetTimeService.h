// Asks the time server for the time, at the start and whenever the player comes back. The start doesn't wait
// for it: until it has answered, TimeUtil gives the device's time. Who must know for certain waits with
// `GetNetTime`.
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
    void GetServerTime(); // ends a fetch that is under way and begins anew

    // One of the two is called: with the server's time, or with why there is none. At once when a fetch has
    // ended before.
    void GetNetTime(Answer SucceTime, Answer FailTime);
    // Called with the next good answer, and also at once when there was one before.
    void RegSuccessNotify(Answer success);

    std::function<void()> GetTimeSuccessCallBack, GetTimeFailedCallBack; // after each answer
    bool IsServerTime = false; // no fetch is under way, and the last one succeeded

  private:
    struct TimeWaiter {
        Answer succeeded, failed;
    };

    Routine Fetch();
    void OnBackApplication(double) { GetServerTime(); }
    void OnAnswer(const std::string& reply);
    void OnGetTimeFail(const std::string& error);

    RoutineHandle fetch_;
    int triesLeft_ = 0;
    bool hasEnded_ = false; // at least once in this run
    std::vector<TimeWaiter> waiters_;
    std::vector<Answer> listeners_;
};

} // namespace game
