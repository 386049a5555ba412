#include "game/spare/core/RepeatingTimer.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "game/spare/core/SilentLog.h"

namespace game::Systems::Timer {

std::shared_ptr<Timer> Timer::SetOnStart(Handler handler) {
    OnStart = std::move(handler);
    return shared_from_this();
}
std::shared_ptr<Timer> Timer::SetOnRestart(Handler handler) {
    OnRestart = std::move(handler);
    return shared_from_this();
}
std::shared_ptr<Timer> Timer::SetOnComplete(Handler handler) {
    OnComplete = std::move(handler);
    return shared_from_this();
}
std::shared_ptr<Timer> Timer::SetOnTicking(std::function<void(float)> handler) {
    OnTickking = std::move(handler);
    return shared_from_this();
}

std::shared_ptr<Timer> Timer::Start() {
    if (OnStart) OnStart();
    auto& updateEvent = GM::Instance()->OnGameUpdate;
    updateEvent.Remove(tickHandlerId_);
    tickHandlerId_ = updateEvent.Add([self = shared_from_this()] { self->Tick(); });
    return shared_from_this();
}

void Timer::Tick() {
    const std::shared_ptr<Timer> self = shared_from_this(); // a handler may dispose of the timer
    delay -= ignoreTimeScale ? Time::realDt : Time::dt;
    if (OnTickking) OnTickking(delay);
    if (delay > 0) return;
    ++curRepeatCount;
    if (const Handler onComplete = OnComplete) onComplete();
    if (curRepeatCount == repeatCount) return Dispose();
    delay = recordDelay;
    if (OnRestart) OnRestart();
}

void Timer::Dispose() {
    const std::shared_ptr<Timer> self = shared_from_this();
    Ref<GM> gameManager = GM::Instance();
    if (!gameManager) return;
    gameManager->OnGameUpdate.Remove(tickHandlerId_);
    OnStart = OnComplete = nullptr;
    OnTickking = nullptr;
    if (TimerMgr* timers = gameManager->GetMgr<TimerMgr>()) timers->RemoveTimer(*this);
    GameUtils::GameDebug::Log("Timer Dispose");
}

AsyncProcess TimerMgr::Init(AsyncProcess process) {
    process.Reset();
    timers.clear();
    process.SetComplete();
    GameUtils::GameDebug::Log("计时器系统初始化完毕...");
    return process;
}

std::shared_ptr<Timer> TimerMgr::CreateTimer(float delay, int repeatCount, bool ignoreTimeScale) {
    auto timer = std::make_shared<Timer>(delay, repeatCount, ignoreTimeScale);
    AddTimer(timer);
    return timer;
}

void TimerMgr::AddTimer(const std::shared_ptr<Timer>& timer) {
    if (std::ranges::find(timers, timer) == timers.end()) timers.push_back(timer);
}

void TimerMgr::RemoveTimer(const Timer& timer) {
    std::erase_if(timers, [&](const auto& each) { return each.get() == &timer; });
}

void TimerMgr::Dispose() {
    for (const auto& timer : std::exchange(timers, {})) timer->Dispose();
}

AsyncProcess GameTimeMgr::Init(AsyncProcess process) {
    process.SetComplete();
    return process;
}

} // namespace game::Systems::Timer
