// The camera effects of bows: the view zooms in while the hunter draws, trembles at full draw, and zooms out
// after the shot. The hunter's buffs trigger them. With a gun, the view only sways while the hunter walks
// (`StartMoveFireAnim`).
#pragma once

#include "engine/frame/Tween.h"
#include "game/world/role/Buff.h"
#include "game/world/role/IRole.h"
#include "game/world/role/PlayerCameraCtrl.h"

namespace game {

class Role;

// Settings of the effects, in degrees and seconds.
struct EyeSettings {
    float targetFov = 35; // at full draw
    // Duration of zooming out. `backDelay` has no effect: after a shot, `FireShake` zooms out at once.
    float fovBackTime = 0.3f, backDelay = 0.4f;
    bool FixedFOV = false;        // drawing doesn't zoom in; only holding the breath does
    Vector3 shakeAffect{4, 3, 2}; // when the hunter is hit
    float shakeTime = 0.4f;
};

class EyeStates : public Object, public IElement {
  public:
    explicit EyeStates(Role& role, const EyeSettings& settings = {});
    ~EyeStates() override; // resets the cameras

    void FovForward();           // zooms in while the hunter draws
    void FovForwardHoldbreath(); // the same, but slower
    void FovForward(float seconds, float targetFov);
    void FovBackward(float delay);
    void FovBackwardPause();  // pauses the zoom
    void FovBackwardToPlay(); // continues it
    void FireShake();
    void FullShake();
    void PlayHurtShake();
    void StartLastArrow(); // switches the cameras off
    void StopLastArrow();
    void StartMoveFireAnim(); // sways the view while the hunter walks and fires
    void StopMoveFireAnim();

  private:
    void OnAddBuff(Buff& buff);
    void OnRemoveBuff(Buff& buff);
    void ZoomTo(float targetFov, float seconds, float delay = 0);

    struct View {
        Ref<BattleCamera> camera;
        Tween zoomTween, swayTween;
    };
    Ref<Role> role_;
    EyeSettings settings_;
    View views_[2]; // of `playerCamera` and `environCamera`
};

} // namespace game
