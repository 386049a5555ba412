#include "game/time/Timer.h"

#include "engine/frame/Time.h"
#include "game/time/TimerMgr.h"

namespace game {

std::shared_ptr<Timer> Timer::Create(float seconds, std::string key) {
    std::shared_ptr<Timer> timer(new Timer(seconds, std::move(key)));
    TimerMgr::Instance().Add(timer);
    return timer;
}

void Timer::Start() {
    isActive = true;
    OnStart.RaiseOrThrow();
}

void Timer::Pause() {
    isActive = false;
    OnPause.RaiseOrThrow();
}

void Timer::Restart() {
    remainTime = defaultTime;
    isActive = true;
    secondsLeftAtUpdate_ = static_cast<int>(defaultTime);
}

void Timer::Stop() {
    std::shared_ptr<Timer> self = shared_from_this(); // a handler may release the last other reference
    isActive = false;
    remainTime = 0;
    OnStop.RaiseOrThrow();
    OnComplete.Clear();
    TimerMgr::Instance().Remove(*this);
}

void Timer::Dispose() {
    std::shared_ptr<Timer> self = shared_from_this();
    OnComplete.Clear();
    OnStart.Clear();
    OnPause.Clear();
    OnStop.Clear();
    TimerMgr::Instance().Remove(*this);
}

void Timer::SetDefaultTime(float seconds) {
    if (remainTime == defaultTime) {
        remainTime = seconds;
        if (updateIntervalSeconds_ > 0) secondsLeftAtUpdate_ = static_cast<int>(seconds);
    }
    defaultTime = seconds;
}

void Timer::SetUpdateInterval(int seconds) {
    updateIntervalSeconds_ = seconds;
    secondsLeftAtUpdate_ = static_cast<int>(remainTime);
}

void Timer::Update() {
    if (!isActive || remainTime == kNeverRunsDown) return;
    remainTime -= isTimeScale ? Time::dt : Time::realDt;
    int secondsLeft = static_cast<int>(remainTime);
    if (updateIntervalSeconds_ <= 0) {
        OnUpdate.RaiseEveryFrame();
    } else if (secondsLeftAtUpdate_ - secondsLeft >= updateIntervalSeconds_) {
        secondsLeftAtUpdate_ = secondsLeft;
        OnUpdate.RaiseEveryFrame();
    }
    if (remainTime > 0) return;
    OnComplete.Raise();
    if (remainTime <= 0) isActive = false;
}

} // namespace game
