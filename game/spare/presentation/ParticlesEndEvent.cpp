#include "game/spare/presentation/ParticlesEndEvent.h"

#include "engine/render/effects/ParticleSystem.h"
#include "game/core/GameDebug.h"

namespace game {

REGISTER_COMPONENT(ParticlesEndEvent)

void ParticlesEndEvent::OnCreated() {
    if (Ref<ParticleSystem> particles = Get<ParticleSystem>())
        delayTime = particles->seconds + particles->startDelay;
    GameDebug::Log("特效延时关闭时间:", delayTime);
}

void ParticlesEndEvent::OnEnabled() {
    endTimer_ = After(delayTime, engine::Clock::Scaled, [self = Ref(this)] {
        if (self) self->OnEndEvent.Raise();
    });
}

} // namespace game
