// Ticks all timers and keeps the game clock: the device's date and time as it was at the start, plus the real
// seconds since. Turning the device's clock while playing doesn't move it.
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

    DateTime GetNow() const; // the zero date before `Init`; moves once a frame
    std::shared_ptr<Timer> GetTimer(std::string_view key) const; // the first of that name, or none
    void RemoveTimer(std::string_view key);                      // all of that name
    void ClearTimer();
    void Update();

    double OffsetTime() const { return GetNow() - GetNowSystemTime(); } // seconds the device was put back
    static DateTime GetNowSystemTime() { return DateTime::Now(); }

    // How fast the game's time passes. A request counts only if none of a higher order came before it in this
    // run. The hunt keeps a scale of its own.
    void SetTimeScale(float target, int order);
    // Gets there by the curve, in real seconds, and then back to normal speed.
    void SetTimeScale(float target, const engine::Curve& curve, float duation, int order);

  private:
    friend class Timer;
    void Add(std::shared_ptr<Timer> timer) { timers_.push_back(std::move(timer)); }
    void Remove(const Timer& timer);
    void InitNewDay();
    bool Outranks(int& order); // and ends what runs

    std::vector<std::shared_ptr<Timer>> timers_; // null where one left during the tick
    bool ticking_ = false;
    DateTime startTime_;
    double startRealtime_ = 0, realtime_ = 0;
    int timeScaleOrder_ = 0;
    engine::Tween timeScaleAnimator_;
};

} // namespace game
