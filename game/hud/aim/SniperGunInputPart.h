// Aims the hunt's rifle with one finger: down opens the scope on the animal, moving moves the crosshair, up
// fires there.
//
// Nothing is shot when the finger comes up before the scope is open, over the button that closes it, or after
// the time to aim has run out. The robot aims through the same calls.
#pragma once

#include <optional>

#include "engine/base/Event.h"
#include "engine/frame/Timers.h"
#include "engine/frame/TweenComponent.h"
#include "game/battle/AimInput.h"
#include "game/hud/aim/CloseAimDiffuse.h"
#include "game/hud/aim/GunInputUIPartBase.h"
#include "game/hud/aim/LockOn.h"

namespace game {

class PlayPreyAnim;

class SniperGunInputPart : public GunInputUIPartBase, public AimInput {
  public:
    // ---- The scope ----
    Ref<SceneObject> OpenAimAnim;          // what is black around it
    Ref<SceneObject> aimContent, AimLines; // the crosshair, and its lines below the black
    Ref<CloseAimDiffuse> FireAnimClose;    // in its place while the scope is shut
    Ref<SceneObject> Zoomed;               // how often it magnifies
    Ref<Text> Zoom;
    std::vector<Ref<RectTransform>> OverPicture; // lies before its upper edge

    // ---- How long the hunter can hold still ----
    std::vector<Ref<Image>> AimTimeSlider;
    Color Red, Yellow, Green;
    MaybeRef<SceneObject> BreathEnds; // the last seconds of it
    engine::Event<bool> OnBreath;     // true: it has run out under the player's finger; false: that is up

    // ---- A button to leave the scope: the finger slides there ----
    Ref<SceneObject> CloseScope;
    Ref<Image> CloseAimBtn;
    std::shared_ptr<Sprite> CloseAimTexture, CloseAimEnterTexture; // the second one with the finger on it
    void CloseAimBtnEnterEvent() { Cancel(true); }
    void CloseAimBtnExitEvent() { Cancel(false); }

    // ---- A shot ----
    Ref<Text> FireHint;                         // with what
    Ref<RectTransform> FireButtonPlace;         // if nothing lies there
    std::vector<Ref<RectTransform>> AroundFire; // what may
    Ref<TweenComponent> Hud_Shot_Fire, sniperGunFireContent2;
    Ref<SceneObject> ShootAimEffect;

    // ---- The finger, the player's and the robot's ----
    void OnDragDown(Vector2 position, bool isAi) override;
    void OnDragCb(Vector2 position, bool isAi) override;
    void OnDragUp(Vector2 position, bool isAi) override;
    void AICancleFire() override { isCloseAim = true; }
    void changSlider(float share) override;

    void OnChildStart() override;
    void OnUpdate() override;
    void OnLateUpdate() override { FollowPrey(); }
    void OnDisabled() override { ClearPicture(); } // the hit is shown

    REFLECT(SniperGunInputPart, GunInputUIPartBase, OpenAimAnim, aimContent, AimLines, FireAnimClose, Zoomed,
            Zoom, OverPicture, FireHint, FireButtonPlace, AroundFire, AimTimeSlider, Red, Yellow, Green,
            BreathEnds, CloseScope, CloseAimBtn, CloseAimTexture, CloseAimEnterTexture, Hud_Shot_Fire,
            sniperGunFireContent2, ShootAimEffect, CloseAimBtnEnterEvent, CloseAimBtnExitEvent)

  private:
    // The player's finger. Only one that went down while he could aim, in this turn, counts.
    void OnFingerDown(PointerEvent& finger);
    void OnFingerMove(PointerEvent& finger);
    void OnFingerUp(PointerEvent& finger);
    void OnFingerLost();
    void Lift(Vector2 position);
    std::optional<int> finger_;
    // Fingers that were down at his last shot open no scope until they were up.
    double shotAt_ = -1;

    Vector2 SetAimPos(Vector2 touch); // gives the crosshair's place in the aim area
    void PlaceCrosshair(Vector2 local);
    void OnPointDown() override;
    void OnDragFire();
    void Cancel(bool isOver);
    void LeaveScope(); // without a shot
    void CloseByItself();

    void OnAddBuff(Ref<Buff> buff) override;
    void OnRemoveBuff(Ref<Buff> buff) override;
    void ShowScope(bool isOpen);
    void FitCrosshair();
    float fitted_ = 0; // to a canvas of that height
    void ClearPicture();
    void ShowCloseButton(bool isShown);
    void ShowFireButton(bool isShown);
    void LowerRifle();
    void ShowShutReticle();
    void InitHuntTimeSlider(bool isOpenAim);
    void OnAimTimeEnds();
    void OnAimTimeOver();

    void FollowPrey();
    void HunterBattleTimeOut();
    void HunterBattleStart(bool);
    void CanBeController(bool can);
    void HunterRestLockSpeed(bool isLockAim, bool isLockTargetNull);
    void HunterBattleRoundSwitch(bool isOver);

    LockOn lock_;
    bool unintended = false; // the scope hasn't been open yet since the finger went down
    bool isCloseAim = false; // the finger's release is no shot
    bool isTimeOut = false;  // of the turn
    bool isRoundEnd = false;
    bool IsPlayFightIdleAnim = false; // the hunter has taken up his rifle
    Vector2 TouchStart{0};
    bool isOnPicture_ = false; // the finger: a mouse's arrow would cover the prey, and point beside the shot
    std::vector<engine::Tween> animSliders;
    engine::Cancellable lastBreath_;
};

} // namespace game
