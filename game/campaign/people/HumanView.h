// A person's looks: the named places that others hang things on, and how he falls.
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
    void Init(HumanBase& person); // stands where his entry says
    HumanBase& person() const;

    // ---- Places of the model ----
    AITransformType AiTransformType{};
    MaybeRef<Transform> FacePoint, RightHandPoint, LeftHandPoint, BackPoint, RealBackPoint, BodyPoint,
        EyePoint, Waist, WeaponPoint, PartRoot;
    std::vector<Ref<Transform>> arrowInsertPoints;
    MaybeRef<SceneObject> head, sceneItem;       // `sceneItem` vanishes when he dies
    MaybeRef<engine::StateMachine> backAnimator; // what he wears on his back, and
    MaybeRef<SceneObject> BackAcc;               // what is seen of it when he is dead
    std::vector<Ref<SceneObject>> needHideObj;
    void HideObj();

    // ---- His fall ----
    MaybeRef<engine::Puppet> Puppet;
    std::vector<Ref<Collider>> Colliders; // only while he lives
    bool DeathBlowFly = false;            // he is thrown through the air
    std::string aiDieWay;                 // of `DieWays`: what happens before he lies
    void Die(Ref<IHitObject> part, Vector3 velocity);
    void FreeAiPuppet(); // he stays as he lies, and nothing of him is in anybody's way
    void AfterDie();
    void Remove(); // the fall is over, however far it has come
    std::shared_ptr<EffectPlay> bloodEffect;
    std::shared_ptr<Material> DecalMaterial; // blood on his clothes

    // ---- Small things ----
    void Hurt() { SplashWhite(1, 0.2f, 0.05f); }
    void SetParent(Ref<SceneObject> parent);
    void CloseShadow();
    void OpenShadow();
    void RotateTarget(Ref<AIBase> target);
    std::shared_ptr<Material> material; // the first of `Render`, unless the model names another
    float bbTime = 0.3f;
    void FlashLight(); // glows up and fades, `bbTime` each
    void OnLoadTextureComplete(std::shared_ptr<Texture> texture);
    void OnEnabled() override;
    void OnDisabled() override { glow_.Kill(); }

    REFLECT(HumanView, AITransform, AiTransformType, FacePoint, RightHandPoint, LeftHandPoint, BackPoint,
            RealBackPoint, BodyPoint, EyePoint, Waist, WeaponPoint, PartRoot, arrowInsertPoints, head,
            sceneItem, backAnimator, BackAcc, needHideObj, Puppet, Colliders, DeathBlowFly, aiDieWay, bbTime,
            DecalMaterial)

  private:
    Routine Wait(Ref<IHitObject> part, Vector3 velocity);
    void ShowShadow(bool show);
    RoutineHandle dieCoroutine_;
    engine::Tween glow_;
};

} // namespace game
