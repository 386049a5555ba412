// Updates all timers and keeps the game clock: the device's time at the start, plus the real seconds since
// then. Changing the device's clock during the game doesn't affect it.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/frame/Tween.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/DateTime.h"
#include "game/core/Singleton.h"

namespace game {

class Timer;

class TimerMgr : public Singleton<TimerMgr> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);

    DateTime GetNow() const;                                     // year 1 before `Init`; changes once a frame
    std::shared_ptr<Timer> GetTimer(std::string_view key) const; // the first one with this key, or null
    void RemoveTimer(std::string_view key);                      // removes all timers with this key
    void ClearTimer();
    void Update();

    // Seconds by which the device's clock was set back.
    double OffsetTime() const { return GetNow() - GetNowSystemTime(); }
    static DateTime GetNowSystemTime() { return DateTime::Now(); }

    // Sets the speed of game time; 1 = normal. Has no effect after a call with a higher `order` in this run.
    // The hunt controls its speed itself.
    void SetTimeScale(float target, int order);
    // Changes the speed along the curve, within `duation` real seconds, then returns to normal speed.
    void SetTimeScale(float target, const Curve& curve, float duation, int order);

  private:
    friend class Timer;
    void Add(std::shared_ptr<Timer> timer) { timers_.push_back(std::move(timer)); }
    void Remove(const Timer& timer);
    void InitNewDay();               // raises the event of a new day
    bool ClaimTimeScale(int& order); // false after a call with a higher `order`

    std::vector<std::shared_ptr<Timer>> timers_; // null where one was removed during the update
    bool isUpdating_ = false;
    DateTime deviceTimeAtStart_;
    double realSecondsAtStart_ = 0, realSecondsNow_ = 0;
    int timeScaleOrder_ = 0; // the highest `order`, a priority, so far
    Tween timeScaleAnimator_;
};

} // namespace game
