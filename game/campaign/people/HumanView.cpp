#include "game/campaign/people/HumanView.h"

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/navigation/NavAgent.h"
#include "engine/physics/Physics.h"
#include "game/battle/BattleController.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanBase.h"
#include "game/campaign/people/HumanParticalBase.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/player/PlayerSetting.h"
#include "game/spare/core/GameUtil.h"
#include "game/world/WorldEvents.h"

namespace game {

REGISTER_COMPONENT(HumanView)

HumanBase& HumanView::person() const {
    return static_cast<HumanBase&>(*parent);
}

// Returns a place that the level's designer has marked in the scene. `pointNumber` counts from 1.
static Ref<SceneObject> ScenePoint(int pointNumber) {
    const Ref<SceneObject> peopleParent = BattleController::Instance().aiTransform();
    const Ref<SceneObject> scenePoints =
        peopleParent && peopleParent->Parent() ? peopleParent->Parent()->Child("BattleScenePoint") : nullptr;
    Ref<SceneObject> point = scenePoints ? scenePoints->Child(pointNumber - 1) : nullptr;
    if (!point) Log::Error("the ground has no scene point " + std::to_string(pointNumber));
    return point;
}

void HumanView::Init(HumanBase& person) {
    parent = &person;
    transform->SetPosition(person.Info.createPoint);
    transform->SetEulerAngles(person.Info.createRotation);
    for (const Ref<Collider>& collider : Colliders) collider->SetEnabled(true);
    for (const Ref<HumanParticalBase>& part : object->AllBelow<HumanParticalBase>()) part->OnEnabled();
    const int pointNumber = person.AiInfo.scenePointIndex;
    if (Ref<SceneObject> point = pointNumber > 0 ? ScenePoint(pointNumber) : nullptr) SetParent(point);
}

// ---- Death ----

void HumanView::Die(Ref<IHitObject> hitPart, Vector3 hitVelocity) {
    if (backAnimator && BackAcc) {
        backAnimator->object->SetActive(false);
        BackAcc->SetActive(true);
    }
    if (Puppet) {
        if (person().IgnorePuppetDead() == person().changeIgnorePuppetDead)
            deathRoutine_ = StartRoutine(this, Wait(hitPart, hitVelocity));
        else
            // Falls by an animation clip, not as a ragdoll.
            person().PlayDieAnim(hitPart ? hitPart->hitMaterial : HitMaterial::Body);
    }
    CloseShadow();
    EventCenter::Dispatch(ConstKey::Event_Ai_Remove_Icon, parent);
}

Routine HumanView::Wait(Ref<IHitObject> hitPart, Vector3 hitVelocity) {
    const std::shared_ptr<AIDieWayBase> dieWay = aiDieWay.empty() ? nullptr : DieWays::Make(aiDieWay);
    if (dieWay) {
        dieWay->owner = parent;
        co_await dieWay->OnDie();
    }
    co_await NextFrame();
    if (!hitPart) { // no hit has pushed the body, so it falls by itself
        const bool hasGroundBelow =
            bool(Physics::Ray(transform->Position() + kUp, -kUp, 2, Util::BuildLayer()));
        if (!hasGroundBelow)
            Puppet->Fall(nullptr, Vector3(0)); // there is no ground below
        else if (!dieWay)
            person().PlayDieAnim(HitMaterial::Body);
        co_await Seconds(hasGroundBelow ? 1 : 4);
        Puppet->Freeze();
        co_return;
    }
    if (person().isFreeze) co_return;
    const Ref<HumanParticalBase> bodyPart = hitPart.As<HumanParticalBase>();
    const Ref<Rigidbody> struckRigidbody = bodyPart ? bodyPart->ForceRigidbody : nullptr;
    if (Ref<NavAgent> agent = Get<NavAgent>()) agent->SetEnabled(false);
    // Bones that copy the rotation of other bones now follow the fall.
    for (const Ref<Component>& component : object->AllBelow<Component>())
        if (component->ClassInfo().name == "UpdateBonesRotation") component->SetEnabled(true);
    if (DeathBlowFly) {
        transform->SetPosition(transform->Position() + kUp);
        Puppet->Fall(nullptr, Vector3(0));
        co_await EndOfFrame();
        if (struckRigidbody) struckRigidbody->SetVelocity({hitVelocity.x * 0.5f, 0, hitVelocity.z * 0.5f});
        co_return;
    }
    co_await NextFrame();
    while (person().isFreezeOnLastArrow) co_await NextFrame();

    for (const Ref<Collider>& collider : Colliders) collider->SetEnabled(false);
    Puppet->Fall(struckRigidbody, hitVelocity * 70.0f);
    co_await Seconds(2);
    const double deadline = Time::time + 5; // the blood must not wait for a body that rolls down a hill
    while (!Puppet->AtRest() && Time::time < deadline) co_await NextFrame();

    const Vector3 woundPosition = bodyPart ? bodyPart->transform->Position() : transform->Position();
    const std::optional<RayHit> groundHit = Physics::Ray(woundPosition, -kUp, 2, Util::BuildLayer());
    if (!PlayerSetting::playerSetting || PlayerSetting::playerSetting->OpenBlood)
        person().PlayBloodEffect(groundHit ? groundHit->point + kUp * 0.001f : woundPosition - kUp * 0.01f,
                                 groundHit ? groundHit->collider : nullptr);
    co_await Seconds(3);
    Puppet->Freeze();
    AfterDie();
}

void HumanView::FreeAiPuppet() {
    if (!Puppet) return;
    Puppet->Freeze();
    for (const Ref<Rigidbody>& muscle : Puppet->muscles)
        if (muscle && muscle->object->name == "Bip001 Pelvis") muscle->object->SetActive(false);
}

void HumanView::AfterDie() {
    if (AiController* ctrl = person().Ctrl()) ctrl->ClearCtrls();
}

void HumanView::Remove() {
    deathRoutine_.Stop();
}

// ---- Small things ----

void HumanView::SetParent(Ref<SceneObject> newParent) {
    Util::SetParentZero(object, newParent);
}

void HumanView::HideObj() {
    for (const Ref<SceneObject>& each : needHideObj) each->SetActive(false);
}

void HumanView::SetShadowVisible(bool isVisible) {
    if (Ref<SceneObject> shadow = object->Child("Npc_shadow")) shadow->SetActive(isVisible);
}
void HumanView::CloseShadow() {
    SetShadowVisible(false);
}
void HumanView::OpenShadow() {
    SetShadowVisible(true);
}

void HumanView::RotateTarget(Ref<AIBase> target) {
    if (target && target->view())
        transform->SetForward(target->view()->transform->Position() - transform->Position());
}

void HumanView::OnEnabled() {
    if (!material && Render) material = Render->OwnMaterial();
}

void HumanView::FlashLight() {
    if (!material) return;
    auto setGlow = [this](float strength) {
        material->SetColor("_EmissionColor", {strength, strength, strength, 1});
    };
    glowTween_.Kill();
    glowTween_ = TweenBetween(this, 0.0f, 1.0f, bbTime, setGlow).Loops(2, true);
}

void HumanView::OnLoadTextureComplete(std::shared_ptr<Texture> texture) {
    if (material) material->SetTexture("_MainTex", std::move(texture));
}

} // namespace game
