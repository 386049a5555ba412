// Repeating timers, used by the pools in KeyedPools.h. The rest of the game uses time/Timer.h.
//
//     TimerMgr& timers = *GM::Instance()->GetMgr<Systems::Timer::TimerMgr>();
//     timers.CreateTimer(2, 3, false)->SetOnComplete([] { … })->Start(); // three times, every two seconds
//
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/core/DateTime.h"
#include "game/core/GM.h"

namespace game::Systems::Timer {

class Timer : public std::enable_shared_from_this<Timer> {
  public:
    Timer(float delay, int repeatCount, bool ignoreTimeScale)
        : delay(delay), recordDelay(delay), repeatCount(repeatCount), ignoreTimeScale(ignoreTimeScale) {}

    float delay;             // seconds left of the current interval
    const float recordDelay; // the interval in seconds
    const int repeatCount;   // 0 or less = until `Dispose`
    const bool ignoreTimeScale;
    int curRepeatCount = 0;

    using Handler = std::function<void()>;
    std::shared_ptr<Timer> SetOnStart(Handler handler);
    std::shared_ptr<Timer> SetOnRestart(Handler handler);
    std::shared_ptr<Timer> SetOnComplete(Handler handler); // at the end of each interval
    // Called each frame, with the seconds left.
    std::shared_ptr<Timer> SetOnTicking(std::function<void(float)> handler);
    std::shared_ptr<Timer> Start();
    void Tick();
    // Stops the timer for good. If `OnComplete` calls it, `OnRestart` is still called once.
    void Dispose();

  private:
    Handler OnStart, OnRestart, OnComplete; // `OnRestart`: the next interval begins
    std::function<void(float)> OnTickking;  // called each frame, with the seconds left
    int tickHandlerId_ = 0;                 // ID of its callback in `OnGameUpdate`
};

class TimerMgr : public GameSystemManager {
  public:
    AsyncProcess Init(AsyncProcess process) override;
    std::shared_ptr<Timer> CreateTimer(float delay, int repeatCount, bool ignoreTimeScale); // not started
    void AddTimer(const std::shared_ptr<Timer>& timer);
    void RemoveTimer(const Timer& timer);
    void Dispose() override;

    std::vector<std::shared_ptr<Timer>> timers;
};

class GameTimeMgr : public GameSystemManager {
  public:
    AsyncProcess Init(AsyncProcess process) override;
    void GetNetworkNowTime() {}
    void Dispose() override {}

    DateTime curNetworkTime; // never set
};

} // namespace game::Systems::Timer
