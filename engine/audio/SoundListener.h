// The ears of the player, usually on a camera. The one enabled last hears; placed sounds need one, flat ones
// don't.
#pragma once

#include "engine/scene/Component.h"

namespace engine {

class SoundListener : public Component {
  public:
    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(SoundListener, Component)
};

} // namespace engine
