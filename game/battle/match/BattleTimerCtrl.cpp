#include "game/battle/BattleTimerCtrl.h"

#include "engine/frame/Time.h"
#include "game/time/Timer.h"

namespace game {

namespace {

constexpr int kForced = -1;
constexpr float kPhysicsStep = 0.02f;

void SetSpeed(float speed) {
    engine::Time::scale = speed;
    engine::Time::fixedStep = speed * kPhysicsStep;
}

// A forced change gives way only to another one, any other also to a higher order.
bool Yields(int inForce, int asked) {
    return asked == kForced || (inForce != kForced && inForce <= asked);
}

} // namespace

void BattleTimerCtrl::FreezeEnvironment(float target, int order) {
    if (order < kForced) order = 0;
    if (!Yields(timeScaleOrder_, order)) return;
    timeScaleOrder_ = order;
    SetSpeed(target);
}

void BattleTimerCtrl::UnFreezeEnvironment(int order) {
    if (!Yields(timeScaleOrder_, order)) return;
    timeScaleOrder_ = 0;
    SetSpeed(1);
}

void BattleTimerCtrl::OnRestart(const LevelInfo&) {
    if (!timeClock) timeClock = Timer::Create(0);
    timeClock->Restart();
    timeClock->Pause();
    UnFreezeEnvironment();
}

void BattleTimerCtrl::OnExit(OutGameStation) {
    UnFreezeEnvironment();
    if (timeClock) timeClock->Dispose();
}

} // namespace game
