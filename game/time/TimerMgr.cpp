#include "game/time/TimerMgr.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "game/core/CoreEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/data/LocalFileMgr.h"
#include "game/time/Clock.h"
#include "game/time/Timer.h"

namespace game {

AsyncLoadProcess TimerMgr::Init(AsyncLoadProcess process) {
    process.Reset();
    // Added before the clocks, because their updates need the new time.
    GamePlay::Instance()->OnGameUpdate.Add(this, &TimerMgr::Update);
    deviceTimeAtStart_ = DateTime::Now();
    realSecondsAtStart_ = realSecondsNow_ = Time::WithMissed();
    Clock::Init();
    InitNewDay();
    process.SetComplete();
    return process;
}

// Raises the event `LastLoginDay` at the first start of each day. Setting the device's clock back doesn't
// make a new day.
void TimerMgr::InitNewDay() {
    const char* key = ConstKey::LastLoginDay.text;
    DateTime now = GetNow();
    bool isFirstStartEver = !LocalFileMgr::ContainKey(key);
    DateTime lastLogin = isFirstStartEver ? now : LocalFileMgr::GetDateTime(key);
    if (!isFirstStartEver && lastLogin.Date() >= now.Date()) return;
    LocalFileMgr::SetDateTime(key, now);
    EventCenter::WaitDispatch(ConstKey::LastLoginDay, lastLogin);
}

DateTime TimerMgr::GetNow() const {
    return deviceTimeAtStart_.AddSeconds(realSecondsNow_ - realSecondsAtStart_);
}

std::shared_ptr<Timer> TimerMgr::GetTimer(std::string_view key) const {
    if (key.empty()) return nullptr;
    for (const auto& timer : timers_)
        if (timer && timer->key == key) return timer;
    return nullptr;
}

void TimerMgr::RemoveTimer(std::string_view key) {
    for (const auto& timer : std::vector(timers_))
        if (timer && timer->key == key) Remove(*timer);
}

void TimerMgr::ClearTimer() {
    for (const auto& timer : std::vector(timers_))
        if (timer) Remove(*timer);
}

void TimerMgr::Remove(const Timer& timer) {
    auto found = std::ranges::find(timers_, &timer, &std::shared_ptr<Timer>::get);
    if (found == timers_.end()) return;
    if (isUpdating_)
        found->reset(); // the others keep their places, so that none misses its update
    else
        timers_.erase(found);
}

// ---- The speed of time ----

// Sets the speed of game time. The physics step changes with it, so that the number of steps in a real second
// stays the same.
static void SetGameSpeed(float scale) {
    constexpr float kPhysicsStep = 0.02f;
    Time::scale = std::max(scale, 0.0f);
    Time::fixedStep = Time::scale * kPhysicsStep;
}

bool TimerMgr::ClaimTimeScale(int& order) {
    order = std::max(order, 0);
    if (timeScaleOrder_ > order) return false;
    timeScaleAnimator_.Kill();
    timeScaleOrder_ = order;
    return true;
}

void TimerMgr::SetTimeScale(float target, int order) {
    if (ClaimTimeScale(order)) SetGameSpeed(target);
}

void TimerMgr::SetTimeScale(float target, const Curve& curve, float duation, int order) {
    if (!ClaimTimeScale(order)) return;
    timeScaleAnimator_ = TweenTo(nullptr, [] { return Time::scale; }, SetGameSpeed, target, duation);
    timeScaleAnimator_.Eased(curve).RealTime().OnComplete([this, order] { SetTimeScale(1, order); });
}

void TimerMgr::Update() {
    realSecondsNow_ = Time::WithMissed();
    struct UpdateScope {
        TimerMgr& manager;
        explicit UpdateScope(TimerMgr& timerMgr) : manager(timerMgr) { manager.isUpdating_ = true; }
        ~UpdateScope() { // a destructor, because this must also run if a handler throws
            manager.isUpdating_ = false;
            // Also removes timers that have ended and that nothing can restart.
            std::erase_if(manager.timers_, [](const std::shared_ptr<Timer>& timer) {
                return !timer || (timer.use_count() == 1 && !timer->isActive && timer->remainTime <= 0 &&
                                  timer->key.empty());
            });
        }
    } updateScope(*this);
    for (size_t i = 0; i < timers_.size(); ++i)
        if (std::shared_ptr<Timer> timer = timers_[i]) timer->Update();
}

} // namespace game
