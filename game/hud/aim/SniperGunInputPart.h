// Aims the hunt's rifle with one finger: pressing opens the scope on the animal, dragging moves the
// crosshair, and lifting the finger fires.
//
// Lifting the finger doesn't fire before the scope is open, over the button that closes the scope, or after
// the time to aim has run out. The rival aims through the same functions.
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
    Ref<SceneObject> OpenAimAnim;          // the black area around the scope's picture
    Ref<SceneObject> aimContent, AimLines; // the crosshair; its lines, which lie below the black area
    Ref<CloseAimDiffuse> FireAnimClose;    // shown instead while the scope is closed
    Ref<SceneObject> Zoomed;               // shows the magnification
    Ref<Text> Zoom;
    std::vector<Ref<RectTransform>> OverPicture; // parts of the HUD that cover the top of the picture

    // ---- The time to aim, shown as the hunter's breath ----
    std::vector<Ref<Image>> AimTimeSlider;
    Color Red, Yellow, Green;
    MaybeRef<SceneObject> BreathEnds; // shown in the last seconds
    Event<bool> OnBreath; // true: out of breath while the player aims; false: the finger has lifted

    // ---- The button that closes the scope without a shot, if the finger slides onto it ----
    Ref<SceneObject> CloseScope;
    Ref<Image> CloseAimBtn;
    std::shared_ptr<Sprite> CloseAimTexture, CloseAimEnterTexture; // the latter while the finger is on it
    void CloseAimBtnEnterEvent() { SetFingerOverCloseButton(true); }
    void CloseAimBtnExitEvent() { SetFingerOverCloseButton(false); }

    // ---- A shot ----
    Ref<Text> FireHint;                         // tells how to fire
    Ref<RectTransform> FireButtonPlace;         // preferred place of the fire button
    std::vector<Ref<RectTransform>> AroundFire; // controls that the fire button must not cover
    Ref<TweenComponent> Hud_Shot_Fire, sniperGunFireContent2;
    Ref<SceneObject> ShootAimEffect;

    // ---- `AimInput`, for the player's finger and the rival ----
    void OnDragDown(Vector2 position, bool isAi) override;
    void OnDragCb(Vector2 position, bool isAi) override;
    void OnDragUp(Vector2 position, bool isAi) override;
    void AICancleFire() override { isCloseAim = true; }
    void changSlider(float zoomFraction) override;

    void OnChildStart() override;
    void OnUpdate() override;
    void OnLateUpdate() override { FollowPrey(); }
    // The match hides this input while it shows a hit.
    void OnDisabled() override { FadeControlsNearCrosshair(); }

    REFLECT(SniperGunInputPart, GunInputUIPartBase, OpenAimAnim, aimContent, AimLines, FireAnimClose, Zoomed,
            Zoom, OverPicture, FireHint, FireButtonPlace, AroundFire, AimTimeSlider, Red, Yellow, Green,
            BreathEnds, CloseScope, CloseAimBtn, CloseAimTexture, CloseAimEnterTexture, Hud_Shot_Fire,
            sniperGunFireContent2, ShootAimEffect, CloseAimBtnEnterEvent, CloseAimBtnExitEvent)

  private:
    // The player's finger. It only counts if it went down in this turn, while the player was allowed to aim.
    void OnFingerDown(PointerEvent& event);
    void OnFingerMove(PointerEvent& event);
    void OnFingerUp(PointerEvent& event);
    void OnFingerLost();
    void EndAimingTouch(Vector2 position);
    std::optional<int> aimingFinger_;
    // Real time of the player's last shot. Fingers that were down then must lift before they can aim again.
    double lastShotTime_ = -1;

    Vector2 SetAimPos(Vector2 touchPosition); // returns the crosshair's position in canvas units
    void PlaceCrosshair(Vector2 localPosition);
    void OnPointDown() override; // the fire button is pressed
    void OnDragFire();           // fires at the crosshair
    void SetFingerOverCloseButton(bool isFingerOver);
    void LeaveScope(); // closes the scope without a shot
    void CloseScopeAutomatically();

    void OnAddBuff(Ref<Buff> buff) override;
    void OnRemoveBuff(Ref<Buff> buff) override;
    void ShowScope(bool isOpen);
    void ScaleCrosshair();
    float lastCanvasHeight_ = 0; // for which the crosshair is scaled
    void FadeControlsNearCrosshair();
    void ShowCloseButton(bool isShown);
    void ShowFireButton(bool isShown);
    void LowerRifle();
    void ShowReticleIfScopeClosed();
    void InitHuntTimeSlider(bool isOpenAim); // starts or stops the time to aim
    void OnLastBreath();
    void OnAimTimeOver();

    void FollowPrey();
    void HunterBattleTimeOut();           // the time of the turn is up
    void HunterBattleStart(bool);         // the turn's banner is over, and touches work again
    void CanBeController(bool isAllowed); // whether the player may aim
    // Sets whether the view follows an animal, from now on slowly again. `isLockTargetNull`: a new one.
    void HunterRestLockSpeed(bool isLockAim, bool isLockTargetNull);
    void HunterBattleRoundSwitch(bool isTurnOver);

    LockOn lockOn_;
    bool unintended = false;          // the scope hasn't opened since the finger went down
    bool isCloseAim = false;          // lifting the finger doesn't fire
    bool isTimeOut = false;           // the time of the turn is up
    bool isRoundEnd = false;          // the turn is over
    bool IsPlayFightIdleAnim = false; // the hunter has raised the rifle
    Vector2 TouchStart{0};            // where the finger went down, in screen pixels
    // The finger is on the scope's picture. The mouse pointer is hidden there: it would cover the animal, and
    // isn't where the shot goes.
    bool isFingerOnPicture_ = false;
    std::vector<Tween> animSliders; // move the bars that show the time to aim
    Cancellable breathWarningTimer_;
};

} // namespace game
