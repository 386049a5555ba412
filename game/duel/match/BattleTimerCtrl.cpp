#include "game/battle/BattleTimerCtrl.h"

#include "engine/frame/Time.h"
#include "game/core/GameDebug.h"
#include "game/time/Timer.h"

namespace game {

namespace {

constexpr int kForcedOrder = -1;
constexpr float kPhysicsStep = 0.02f;

void ApplySpeed(float speed) {
    Time::scale = speed;
    Time::fixedStep = speed * kPhysicsStep;
}

// Returns whether a call with the priority `newOrder` may end a change of speed that has the priority
// `currentOrder`.
bool MayChangeSpeed(int currentOrder, int newOrder) {
    return newOrder == kForcedOrder || (currentOrder != kForcedOrder && currentOrder <= newOrder);
}

} // namespace

void BattleTimerCtrl::SetSpeed(float speed) {
    gameSpeed_ = speed;
    if (!isPause) ApplySpeed(speed);
}

// `target` is the speed to set, `order` the priority of the change.
void BattleTimerCtrl::FreezeEnvironment(float target, int order) {
    GameDebug::Log(FormatText("FreezeEnvironment:{0},Order:{1}", target, order));
    if (order < kForcedOrder) order = 0;
    if (!MayChangeSpeed(speedPriority_, order)) return;
    speedTween_.Kill();
    speedPriority_ = order;
    SetSpeed(target);
}

void BattleTimerCtrl::UnFreezeEnvironment(int order) {
    if (!MayChangeSpeed(speedPriority_, order)) return;
    speedTween_.Kill();
    speedPriority_ = 0;
    SetSpeed(1);
}

Tween BattleTimerCtrl::FreezeEnvironment(float target, int order, Curve curve, float seconds,
                                         std::function<void()> onComplete) {
    if (order < kForcedOrder) order = 0;
    if (!MayChangeSpeed(speedPriority_, order)) return {};
    if (seconds <= 0) {
        FreezeEnvironment(target, order);
        return {};
    }
    speedTween_.Kill();
    speedPriority_ = order;
    speedTween_ = TweenBetween(nullptr, gameSpeed_, target, seconds, [this](float speed) { SetSpeed(speed); })
                      .RealTime()
                      .Eased(std::move(curve))
                      .OnComplete([this, order, onComplete = std::move(onComplete)] {
                          UnFreezeEnvironment(order);
                          if (onComplete) onComplete();
                      });
    return speedTween_;
}

void BattleTimerCtrl::OnPause() {
    if (std::exchange(isPause, true)) return;
    speedTween_.Pause();
    ApplySpeed(0);
}

void BattleTimerCtrl::OnContinue() {
    if (!std::exchange(isPause, false)) return;
    ApplySpeed(gameSpeed_);
    speedTween_.Play();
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
