// Raises an event when a particle effect is over: `delayTime` seconds of game time after it was enabled.
#pragma once

#include "engine/frame/Timers.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class ParticlesEndEvent : public Component {
  public:
    Event<> OnEndEvent;
    float delayTime = 0; // duration of the particle system on the same object
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { endTimer_.Cancel(); }

    REFLECT(ParticlesEndEvent, Component, OnEndEvent)

  private:
    Cancellable endTimer_;
};

} // namespace game
