// Sits beside a sound source of a scene, such as wind or water, and sets its volume to the player's volume
// for effects. Mutes it while a cutscene with its own sounds plays.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class EffectevoCtrl : public Component {
  public:
    void OnCreated() override;
    void OnDestroyed() override;

    REFLECT(EffectevoCtrl, Component)

  private:
    void ApplyVolume();
    void SetMuted(bool isMuted);
    bool isMuted_ = false;
};

} // namespace game
