// Turns the hunter while the player drags, as far as the node lets him look. Whatever the frame rate, the
// same drag ends at the same place. His arms sway when somebody asks for it.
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

class DragAim : public BattlePlayerCtrl, public engine::Object {
  public:
    DragAim();
    ~DragAim() override;

    // ---- The node's view: pitch and yaw in degrees, and how far he may leave it ----
    void SetReferenceLine(Vector3 degrees) override;
    void SetReferenceLine(Vector3 degrees, Vector2 yaw, Vector2 pitch);
    Vector2 GetAddAngle() const { return addAngle; }
    void SetAddAngleX(float pitch);
    void SetAddAngleY(float yaw);

    // ---- A drag, in pixels since the last one ----
    void RotateRole(Vector3 way);
    void RotateRoleNotdpi(Vector3 way, float sensitivity); // slower the closer the scope; arms lag behind
    void OnScrollDragUp(Vector2) {}
    void SertPlayerRotate();                                // at once where the drags have led
    RoutineHandle AimToPoint(Vector3 point, float seconds); // somebody else turns him

    // ---- Sway ----
    void PlayerShake();
    void SwitchPlayerShake(bool on) override { on ? PlayerShake() : StopPlayerShake(); }
    void StopPlayerShake();
    void ShakeRole(float seconds); // as by an explosion near by

    // ---- Whom he looks at ----
    Ref<IRole> target;
    std::function<void(Ref<IRole>)> OnTargetChanged;
    void SwitchTarget(Ref<IRole> role);

    void OnRestart(const LevelInfo& level) override;
    void OnNextEvent(const NodeInfo* last, const NodeInfo& node) override;
    void OnTaskResult(bool result) override;
    void OnExit(OutGameStation station) override;

  private:
    void Turn(Vector2 way, float share);
    void TakeOver(); // from what keeps the view on an animal
    void Follow();
    Quaternion Wanted() const;
    void OnControl(bool can);

    Vector2 referenceLine{0}, addAngle{0};    // pitch, yaw
    Vector2 xlimit{-60, 60}, ylimit{-30, 30}; // least and most that is added
    std::string horLimit_, verLimit_;         // of the node
    std::unique_ptr<CameraShakeTools> cameraShakeTools;
    engine::Tween shake_;
    Vector3 shaken_{0};
    bool turns_ = false, tookOver_ = false;
    std::weak_ptr<GunBase> gun_; // that he held last
};

} // namespace game
