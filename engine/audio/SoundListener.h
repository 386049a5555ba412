// The point from which `placed` sounds are heard, usually on a camera. If several are enabled, the latest one
// counts.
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
