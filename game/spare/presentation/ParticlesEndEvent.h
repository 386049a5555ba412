// Tells when a burst is over: so long after it was shown, in the game's time.
#pragma once

#include "engine/frame/Timers.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class ParticlesEndEvent : public engine::Component {
  public:
    Event<> OnEndEvent;
    float delayTime = 0; // its particle system's length
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { end_.Cancel(); }

    REFLECT(ParticlesEndEvent, Component, OnEndEvent)

  private:
    engine::Cancellable end_;
};

} // namespace game
