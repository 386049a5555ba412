// Turns the hunter while the player drags, within the limits of the node. The frame rate doesn't change where
// a drag ends. Can also make the hunter's arms sway.
#pragma once

#include <functional>

#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/campaign/aim/CameraShakeTools.h"
#include "game/data/levels/LevelInfo.h"
#include "game/world/role/IRole.h"

namespace game {

class GunBase;

class DragAim : public BattlePlayerCtrl, public Object {
  public:
    DragAim();
    ~DragAim() override;

    // ---- The node's direction of view, and the limits around it: pitch and yaw in degrees ----
    void SetReferenceLine(Vector3 degrees) override;
    void SetReferenceLine(Vector3 degrees, Vector2 yawLimits, Vector2 pitchLimits);
    Vector2 GetAddAngle() const { return addAngle; }
    void SetAddAngleX(float pitch);
    void SetAddAngleY(float yaw);

    // ---- A drag, in pixels since the last event ----
    void RotateRole(Vector3 drag);
    void RotateRoleNotdpi(Vector3 drag, float sensitivity); // ignores the screen's DPI
    void OnScrollDragUp(Vector2) {}
    void SertPlayerRotate();                                // turns the hunter at once, without smoothing
    RoutineHandle AimToPoint(Vector3 point, float seconds); // turns the hunter without a drag

    // ---- Sway ----
    void PlayerShake();
    void SwitchPlayerShake(bool isOn) override { isOn ? PlayerShake() : StopPlayerShake(); }
    void StopPlayerShake();
    void ShakeRole(float seconds); // like an explosion nearby

    // ---- The hunter's target ----
    Ref<IRole> target;
    std::function<void(Ref<IRole>)> OnTargetChanged;
    void SwitchTarget(Ref<IRole> newTarget);

    void OnRestart(const LevelInfo& level) override;
    void OnNextEvent(const NodeInfo* previousNode, const NodeInfo& node) override;
    void OnTaskResult(bool isWon) override;
    void OnExit(OutGameStation exitReason) override;

  private:
    void TurnByDrag(Vector2 drag, float halfDegreesPerPixel);
    void TakeViewControl(); // stops the hunt's code from keeping the view on an animal
    void TurnTowardsAim();
    Quaternion AimRotation() const;
    void OnControlChanged(bool canControl);

    Vector2 referenceLine{0}, addAngle{0};        // pitch and yaw: the node's view; the player's turn from it
    Vector2 xlimit{-60, 60}, ylimit{-30, 30};     // minimum and maximum of `addAngle`: pitch; yaw
    std::string yawLimitsText_, pitchLimitsText_; // as in the node's data, like "-60_60"
    std::unique_ptr<CameraShakeTools> cameraShakeTools;
    Tween shakeTween_;
    Vector3 shakeAngles_{0};
    bool isTurning_ = false, hasViewControl_ = false;
    std::weak_ptr<GunBase> lastHeldGun_; // in the last frame
};

} // namespace game
