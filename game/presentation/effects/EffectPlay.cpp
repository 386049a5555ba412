#include "game/presentation/effects/EffectPlay.h"

#include "engine/frame/Time.h"
#include "game/presentation/effects/EffectController.h"

namespace game {

std::shared_ptr<EffectPlay> EffectAbstract::Play() {
    ++playCount_;
    auto play = std::make_shared<EffectPlay>(*this);
    StartRoutine(this, EffectPlay::RunLoops(play));
    return play;
}

Routine EffectPlay::RunLoops(std::shared_ptr<EffectPlay> self) {
    EffectAbstract& effect = *self->effect; // the routine runs on the effect and ends with it
    co_await EndOfFrame();
    if (auto onStart = std::move(self->onStart_)) onStart();
    for (; self->remainLoops_ > 0; --self->remainLoops_) {
        effect.Restart();
        float loopSeconds = 0;
        do {
            co_await NextFrame();
            effect.Simulate(loopSeconds += self->ignoreTimeScale_ ? Time::realDt : Time::dt);
        } while (!effect.isComplete());
    }
    if (auto onComplete = std::move(self->onComplete_)) onComplete();
    if (self->returnsToPoolAtEnd_) self->Recover();
}

void EffectPlay::Recover() {
    if (effect && effect->PlayCount() == playCountAtStart_) EffectController::Instance().Recover(effect);
}

} // namespace game
