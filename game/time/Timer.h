// A countdown that TimerMgr ticks once a frame:
//
//     auto timer = Timer::Create(10);
//     timer->SetUpdateInterval(1); // whole seconds
//     timer->OnComplete.Add(this, &ChestSlot::OnReady);
//     timer->Start();
//
// The manager keeps it ticking, also when its owner lets go of it, until `Stop` or `Dispose`. One without a
// key that nobody holds leaves when it has run down.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Event.h"

namespace game {

class Timer : public std::enable_shared_from_this<Timer> {
  public:
    static constexpr float kNeverRunsDown = -1;
    static std::shared_ptr<Timer> Create(float seconds, std::string key = "");

    const std::string key; // for `TimerMgr::GetTimer`; most have none
    engine::Event<> OnStart, OnPause, OnStop, OnUpdate, OnComplete;
    float remainTime;
    float defaultTime; // what `Restart` goes back to
    bool isActive = false;
    bool isTimeScale = true; // counts the game's time, which slows and stands still; else real time

    void Start();
    void Pause();
    void Resume() { isActive = true; }
    void Restart(); // may be called inside OnComplete: the timer then runs again
    void Stop();    // for good, without OnComplete
    void Dispose(); // for good, and silently

    void SetDefaultTime(float seconds); // also the remaining time of a timer that has not run yet
    void SetUpdate(bool timeScale) { isTimeScale = timeScale; }
    void SetUpdateInterval(int seconds); // 0: OnUpdate on every tick

  private:
    friend class TimerMgr;
    Timer(float seconds, std::string name)
        : key(std::move(name)), remainTime(seconds), defaultTime(seconds) {}
    void Update();

    int interval_ = 0;
    int lastUpdateSecond_ = 0;
};

} // namespace game
