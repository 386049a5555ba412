#include "game/presentation/effects/EffectBase.h"

#include "engine/scene/SceneObject.h"

namespace game {

REGISTER_COMPONENT(EffectBase)

bool EffectBase::isComplete() const {
    for (const Ref<ParticleSystem>& system : particle->object->AllBelow<ParticleSystem>())
        if (system->IsPlaying()) return false;
    return true;
}

void EffectBase::Restart() {
    if (isComplete()) particle->Play();
}

} // namespace game
