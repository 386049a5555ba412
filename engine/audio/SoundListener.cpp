#include "engine/audio/SoundListener.h"

#include "engine/audio/Sounds.h"

namespace engine {

void SoundListener::OnEnabled() {
    Sounds::Current().Listen(*this, true);
}
void SoundListener::OnDisabled() {
    Sounds::Current().Listen(*this, false);
}

REGISTER_COMPONENT(SoundListener)

} // namespace engine
