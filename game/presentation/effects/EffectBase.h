// An effect made of particles. It is complete when no particles play any more.
#pragma once

#include "engine/render/effects/ParticleSystem.h"
#include "game/presentation/effects/EffectPlay.h"

namespace game {

class EffectBase : public EffectAbstract {
  public:
    Ref<ParticleSystem> particle; // the root; its children belong to the effect, too

    bool isComplete() const override;
    void Restart() override; // does nothing while the particles still play
    void Pause() override { particle->Pause(); }
    void Stop() override { particle->Clear(); }

    REFLECT(EffectBase, EffectAbstract, particle)
};

} // namespace game
