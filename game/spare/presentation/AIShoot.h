// The tracer of a bullet. Flies from the muzzle to a metre below the end of the shot, and disappears if
// something is in its way.
#pragma once

#include "engine/frame/Tween.h"
#include "game/presentation/effects/EffectPlay.h"

namespace game {

class AIShoot : public EffectAbstract {
  public:
    float bulletSpeed = 100; // metres per second
    void SetPos(Vector3 start, Vector3 end);

    bool isComplete() const override { return m_isComplete; }
    void Restart() override { m_isComplete = !flight_.Playing(); }
    void Pause() override { flight_.Pause(); }
    void Stop() override;
    void OnLateUpdate() override;

    REFLECT(AIShoot, EffectAbstract, bulletSpeed)

  private:
    bool m_isComplete = false;
    Vector3 lastPos{0}; // position at the last check for an obstacle
    Tween flight_;
};

} // namespace game
