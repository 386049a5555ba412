// A countdown that TimerMgr updates once a frame:
//
//     auto timer = Timer::Create(10);
//     timer->SetUpdateInterval(1); // whole seconds
//     timer->OnComplete.Add(this, &ChestSlot::OnReady);
//     timer->Start();
//
// The manager keeps the timer alive until `Stop` or `Dispose` is called. It also removes a timer that has run
// out, if the timer has no key and nothing else refers to it.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Event.h"
#include "game/core/Common.h"

namespace game {

class Timer : public std::enable_shared_from_this<Timer> {
  public:
    static constexpr float kNeverRunsDown = -1;
    static std::shared_ptr<Timer> Create(float seconds, std::string key = "");

    const std::string key; // for `TimerMgr::GetTimer`; most have none
    Event<> OnStart, OnPause, OnStop, OnUpdate, OnComplete;
    float remainTime;
    float defaultTime; // the value that `Restart` restores
    bool isActive = false;
    bool isTimeScale = true; // counts game time, which can slow down or stop; else real time

    void Start();
    void Pause();
    void Resume() { isActive = true; }
    void Restart(); // may be called inside OnComplete: the timer then runs again
    void Stop();    // ends it for good, without OnComplete
    void Dispose(); // ends it for good, without any event

    void SetDefaultTime(float seconds); // also sets the remaining time if the timer hasn't run yet
    void SetUpdate(bool timeScale) { isTimeScale = timeScale; } // true = game time
    void SetUpdateInterval(int seconds);                        // 0 = raises OnUpdate in each frame

  private:
    friend class TimerMgr;
    Timer(float seconds, std::string timerKey)
        : key(std::move(timerKey)), remainTime(seconds), defaultTime(seconds) {}
    void Update();

    int updateIntervalSeconds_ = 0; // 0 = each frame
    int secondsLeftAtUpdate_ = 0;   // seconds that were left at the last OnUpdate
};

} // namespace game
