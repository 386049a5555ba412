// Stands beside a sound source of a scene, wind or water, and keeps it as loud as the player wants effects to
// be. While a great moment is shown, it is silent.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class EffectevoCtrl : public engine::Component {
  public:
    void OnCreated() override;
    void OnDestroyed() override;

    REFLECT(EffectevoCtrl, Component)

  private:
    void Apply();
    void Mute(bool mute);
    bool muted_ = false;
};

} // namespace game
