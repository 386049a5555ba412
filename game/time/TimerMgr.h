// Ticks all timers and keeps the game clock: the device's date and time as it was at the start, plus the real
// seconds since. Turning the device's clock while playing doesn't move it.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/DateTime.h"
#include "game/core/Singleton.h"

namespace game {

class Timer;

class TimerMgr : public Singleton<TimerMgr> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);

    DateTime GetNow() const; // the zero date before `Init`; moves once a frame
    std::shared_ptr<Timer> GetTimer(std::string_view key) const; // the first of that name, or none
    void Update();

  private:
    friend class Timer;
    void Add(std::shared_ptr<Timer> timer) { timers_.push_back(std::move(timer)); }
    void Remove(const Timer& timer);
    void InitNewDay();

    std::vector<std::shared_ptr<Timer>> timers_; // null where one left during the tick
    bool ticking_ = false;
    DateTime startTime_;
    double startRealtime_ = 0, realtime_ = 0;
};

} // namespace game
