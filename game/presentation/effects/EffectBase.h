// An effect made of particles: over when they are.
#pragma once

#include "engine/render/effects/ParticleSystem.h"
#include "game/presentation/effects/EffectPlay.h"

namespace game {

class EffectBase : public EffectAbstract {
  public:
    Ref<ParticleSystem> particle; // with those below it

    bool isComplete() const override;
    void Restart() override; // the first run began when the effect was shown, and goes on
    void Pause() override { particle->Pause(); }
    void Stop() override { particle->Clear(); }

    REFLECT(EffectBase, EffectAbstract, particle)
};

} // namespace game
