#include "game/battle/BattleTimerCtrl.h"

#include "engine/frame/Time.h"
#include "game/core/GameDebug.h"
#include "game/time/Timer.h"

namespace game {

namespace {

constexpr int kForced = -1;
constexpr float kPhysicsStep = 0.02f;

void Apply(float speed) {
    Time::scale = speed;
    Time::fixedStep = speed * kPhysicsStep;
}

// Returns whether a call with the priority `next` may end a change of speed that has the priority `current`.
bool MayReplace(int current, int next) {
    return next == kForced || (current != kForced && current <= next);
}

} // namespace

void BattleTimerCtrl::SetSpeed(float speed) {
    speed_ = speed;
    if (!isPause) Apply(speed);
}

void BattleTimerCtrl::FreezeEnvironment(float target, int order) {
    GameDebug::Log(FormatText("FreezeEnvironment:{0},Order:{1}", target, order));
    if (order < kForced) order = 0;
    if (!MayReplace(timeScaleOrder_, order)) return;
    change_.Kill();
    timeScaleOrder_ = order;
    SetSpeed(target);
}

void BattleTimerCtrl::UnFreezeEnvironment(int order) {
    if (!MayReplace(timeScaleOrder_, order)) return;
    change_.Kill();
    timeScaleOrder_ = 0;
    SetSpeed(1);
}

Tween BattleTimerCtrl::FreezeEnvironment(float target, int order, Curve curve, float seconds,
                                         std::function<void()> complete) {
    if (order < kForced) order = 0;
    if (!MayReplace(timeScaleOrder_, order)) return {};
    if (seconds <= 0) {
        FreezeEnvironment(target, order);
        return {};
    }
    change_.Kill();
    timeScaleOrder_ = order;
    change_ = TweenBetween(nullptr, speed_, target, seconds, [this](float speed) { SetSpeed(speed); })
                  .RealTime()
                  .Eased(std::move(curve))
                  .OnComplete([this, order, complete = std::move(complete)] {
                      UnFreezeEnvironment(order);
                      if (complete) complete();
                  });
    return change_;
}

void BattleTimerCtrl::OnPause() {
    if (std::exchange(isPause, true)) return;
    change_.Pause();
    Apply(0);
}

void BattleTimerCtrl::OnContinue() {
    if (!std::exchange(isPause, false)) return;
    Apply(speed_);
    change_.Play();
}

void BattleTimerCtrl::Reset() {
    isPause = false;
    UnFreezeEnvironment();
}

void BattleTimerCtrl::OnRestart(const LevelInfo&) {
    if (!timeClock) timeClock = Timer::Create(0);
    timeClock->Restart();
    timeClock->Pause();
    Reset();
}

void BattleTimerCtrl::OnExit(OutGameStation) {
    Reset();
    if (timeClock) timeClock->Dispose();
}

} // namespace game
