// A person's model: the named places where things are attached, and the fall when the person dies.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/animation/StateMachine.h"
#include "engine/frame/Routine.h"
#include "engine/physics/Puppet.h"
#include "game/campaign/people/AIDieWay.h"
#include "game/world/animals/AITransform.h"

namespace game {

class EffectPlay;
class HumanBase;
class IHitObject;

REFLECT_ENUM(AITransformType, Man, Lady, Dog)

class HumanView : public AITransform {
  public:
    void Init(HumanBase& person); // puts the model where the level entry says
    HumanBase& person() const;

    // ---- Places of the model ----
    AITransformType AiTransformType{};
    MaybeRef<Transform> FacePoint, RightHandPoint, LeftHandPoint, BackPoint, RealBackPoint, BodyPoint,
        EyePoint, Waist, WeaponPoint, PartRoot;
    std::vector<Ref<Transform>> arrowInsertPoints;
    MaybeRef<SceneObject> head, sceneItem; // `sceneItem` is hidden when the person dies
    MaybeRef<StateMachine> backAnimator;   // worn on the back, until death
    MaybeRef<SceneObject> BackAcc;         // replaces `backAnimator` after death
    std::vector<Ref<SceneObject>> needHideObj;
    void HideObj();

    // ---- Death ----
    MaybeRef<Puppet> Puppet;
    std::vector<Ref<Collider>> Colliders; // enabled while the person lives
    bool DeathBlowFly = false;            // the body is thrown through the air
    std::string aiDieWay;                 // a name in `DieWays`: what happens before the fall
    void Die(Ref<IHitObject> hitPart, Vector3 hitVelocity);
    void FreeAiPuppet(); // freezes the body as it lies, and disables its colliders
    void AfterDie();
    void Remove(); // stops the fall
    std::shared_ptr<EffectPlay> bloodEffect;
    std::shared_ptr<Material> DecalMaterial; // blood on the clothes

    // ---- Small things ----
    void Hurt() { SplashWhite(1, 0.2f, 0.05f); }
    void SetParent(Ref<SceneObject> newParent);
    void CloseShadow();
    void OpenShadow();
    void RotateTarget(Ref<AIBase> target);
    std::shared_ptr<Material> material; // the first of `Render`, unless other code has set it before
    float bbTime = 0.3f;
    void FlashLight(); // lights up and fades, `bbTime` seconds each
    void OnLoadTextureComplete(std::shared_ptr<Texture> texture);
    void OnEnabled() override;
    void OnDisabled() override { glowTween_.Kill(); }

    REFLECT(HumanView, AITransform, AiTransformType, FacePoint, RightHandPoint, LeftHandPoint, BackPoint,
            RealBackPoint, BodyPoint, EyePoint, Waist, WeaponPoint, PartRoot, arrowInsertPoints, head,
            sceneItem, backAnimator, BackAcc, needHideObj, Puppet, Colliders, DeathBlowFly, aiDieWay, bbTime,
            DecalMaterial)

  private:
    // The death: waits for the person's way to die and for the fall, and then shows the blood.
    Routine Wait(Ref<IHitObject> hitPart, Vector3 hitVelocity);
    void SetShadowVisible(bool isVisible);
    RoutineHandle deathRoutine_;
    Tween glowTween_;
};

} // namespace game
