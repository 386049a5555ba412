#include "game/spare/presentation/ParticlesEndEvent.h"

#include "engine/render/effects/ParticleSystem.h"
#include "game/core/GameDebug.h"

namespace game {

REGISTER_COMPONENT(ParticlesEndEvent)

void ParticlesEndEvent::OnCreated() {
    if (Ref<engine::ParticleSystem> particle = Get<engine::ParticleSystem>())
        delayTime = particle->seconds + particle->startDelay;
    GameDebug::Log("特效延时关闭时间:", delayTime);
}

void ParticlesEndEvent::OnEnabled() {
    end_ = engine::After(delayTime, engine::Clock::Scaled, [self = Ref(this)] {
        if (self) self->OnEndEvent.Raise();
    });
}

} // namespace game
