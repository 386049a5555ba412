#include "game/spare/presentation/ParticlesEndEvent.h"

#include "engine/render/effects/ParticleSystem.h"
#include "game/core/GameDebug.h"

namespace game {

REGISTER_COMPONENT(ParticlesEndEvent)

void ParticlesEndEvent::OnCreated() {
    if (Ref<ParticleSystem> particle = Get<ParticleSystem>())
        delayTime = particle->seconds + particle->startDelay;
    GameDebug::Log("特效延时关闭时间:", delayTime);
}

void ParticlesEndEvent::OnEnabled() {
    end_ = After(delayTime, engine::Clock::Scaled, [self = Ref(this)] {
        if (self) self->OnEndEvent.Raise();
    });
}

} // namespace game
