// What the hunter's eyes do while he draws a bow, holds it and looses: they close in, tremble and widen
// again, each by a state of his. Guns ask for none of it.
#pragma once

#include "engine/frame/Tween.h"
#include "game/world/role/Buff.h"
#include "game/world/role/IRole.h"
#include "game/world/role/PlayerCameraCtrl.h"

namespace game {

class Role;

// How far and how fast. Degrees and seconds.
struct EyeSettings {
    float targetFov = 35;                       // fully drawn
    float fovBackTime = 0.3f, backDelay = 0.4f; // to the view at rest; after a shot
    bool FixedFOV = false;                      // they tremble only
    Vector3 shakeAffect{4, 3, 2};               // by a blow
    float shakeTime = 0.4f;
};

class EyeStates : public engine::Object, public IElement {
  public:
    explicit EyeStates(Role& role, const EyeSettings& settings = {});
    ~EyeStates() override; // they are at rest again

    void FovForward();           // while he draws
    void FovForwardHoldbreath(); // slower
    void FovForward(float seconds, float degrees);
    void FovBackward(float delay);
    void FovBackwardPause();  // they stay as they are …
    void FovBackwardToPlay(); // … and go on
    void FireShake();
    void FullShake();
    void PlayHurtShake();
    void StartLastArrow(); // nothing is seen through them
    void StopLastArrow();
    void StartMoveFireAnim(); // he fires as he walks
    void StopMoveFireAnim();

  private:
    void OnAddBuff(Buff& buff);
    void OnRemoveBuff(Buff& buff);
    void Zoom(float degrees, float seconds, float delay = 0);

    struct Eye {
        Ref<BattleCamera> camera;
        engine::Tween zoom, sway;
    };
    Ref<Role> role_;
    EyeSettings settings_;
    Eye eyes_[2];
};

} // namespace game
