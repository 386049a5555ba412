// How a person is hurt, and how they die.
#include "engine/base/Log.h"
#include "engine/physics/Rigidbody.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/levels/DroppedProps.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanBase.h"
#include "game/campaign/people/HumanView.h"
#include "game/campaign/people/Throwable.h"
#include "game/core/ConstKey.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/presentation/effects/EffectPlay.h"
#include "game/world/WorldEvents.h"
#include "game/world/animals/Wound.h"

namespace game {

// ---- Hurt ----

void HumanBase::Hurt(Ref<IHitObject> hitPart, Ref<IAttackObject> attacker, Vector3 hitVelocity) {
    const Ref<IArrow> arrow = attacker.As<IArrow>();
    Hurt(GetHurtDamage(hitPart ? hitPart->hitMaterial : HitMaterial::Body, arrow.Get()), hitPart, attacker,
         hitVelocity);
}

void HumanBase::Hurt(float damage, Ref<IHitObject> hitPart, Ref<IAttackObject> attacker,
                     Vector3 hitVelocity) {
    if (hitPart && hitPart->hitMaterial == HitMaterial::Head) BeHeadShot = true;
    if (view_) view_->SplashWhite(1, 0.2f, 0.05f);
    if (isDead()) return;
    ChangeHp(damage);
    if (BattleController::Instance().CurrentBattleType() != BattleType::Hunt) {
        if (OnHurt) OnHurt();
        if (AiCtrl) AiCtrl->OnHurt(hitPart);
        if (state() != AIState::Hurt) stateBeforeHit_ = state();
        ChangeStation(AIState::Hurt);
        EventCenter::Dispatch(ConstKey::Event_AiHurt, hitPart, this);
        EventCenter::Dispatch(ConstKey::Event_AiBeHurt, hitPart, this, attacker);
    }
    if (isDead())
        BeDead(hitPart, attacker, hitVelocity);
    else if (view_ && state() == AIState::Hurt)
        StartRoutine(view_.Get(), ResumeAfterHit());
}

// After the clip of the last hit, resumes what the person did before.
Routine HumanBase::ResumeAfterHit() {
    const int hitNumber = ++hitCount_;
    const AnimController* animController = Ctrl() ? Ctrl()->AnimCtrl.get() : nullptr;
    co_await Seconds(animController ? animController->GetCurrentAnimLength() : 0);
    while (isFreeze || isFreezeOnLastArrow) co_await NextFrame();
    if (hitNumber != hitCount_ || isDead() || state() != AIState::Hurt) co_return;
    ChangeStation(stateBeforeHit_);
    if (Ctrl()) Ctrl()->OnHurtEnd();
}

void HumanBase::HurtOnCripple(Ref<IHitObject> hitPart) {
    if (AiCtrl) AiCtrl->OnHurt(hitPart);
    EventCenter::Dispatch(ConstKey::Event_AiHurt, hitPart, this);
}

// ---- Death ----

void HumanBase::BeDead(Ref<IHitObject> hitPart, Ref<IAttackObject> attacker, Vector3 hitVelocity) {
    if (state() == AIState::Die) return;
    if (view_) {
        if (view_->sceneItem) view_->sceneItem->SetActive(false);
        Ref<SceneObject> corpseParent = BattleController::Instance().aiTransform();
        if (corpseParent && !AiInfo.ignorePuppet && !AiInfo.isUnFreeParent)
            view_->object->SetParent(corpseParent);
        Util::SetTag(view_->object, ConstKey::Tag_Ai_Dead, true);
    }
    if (Ctrl() && Ctrl()->MoveCtrl) Ctrl()->MoveCtrl->DisableNavMesh();
    const HitMaterial hitMaterial = hitPart ? hitPart->hitMaterial : RandomBodyPart();
    if (hitPart && hitMaterial == HitMaterial::Head) EventCenter::Dispatch(ConstKey::Newbie_HeadShot);

    hp = 0;
    isDead_ = true;
    killer = attacker;
    if (const auto* roster = Battle().animals) BeKilledWays = roster->GetKillWay(this, hitPart, attacker);
    EventCenter::Dispatch(ConstKey::Event_AiDead, this, hitPart, BeKilledWays);
    EventCenter::Dispatch(ConstKey::Event_Ai_Remove_Icon, this);
    ChangeStation(AIState::Die);
    if (AiCtrl) AiCtrl->OnDie(hitMaterial);
    PuppetDead(hitPart, hitVelocity);
}

void HumanBase::PuppetDead(Ref<IHitObject> hitPart, Vector3 hitVelocity) {
    if (OnDie) OnDie(hitVelocity);
    if (!view_) return;
    ThrowHandObj(hitVelocity);
    for (const Ref<Component>& component : view_->object->AllBelow<Component>())
        if (auto* throwable = dynamic_cast<IThrowable*>(component.Get()))
            throwable->Throw(*this, hitVelocity * 0.1f);
    if (view_) view_->Die(hitPart, hitVelocity);
}

void HumanBase::PlayDieAnim(HitMaterial hitMaterial) {
    if (!view_ || !Ctrl() || !Ctrl()->AnimCtrl) return;
    std::string bodyPart;
    switch (hitMaterial) {
    case HitMaterial::Arm: bodyPart = "Arm"; break;
    case HitMaterial::Leg: bodyPart = "Leg"; break;
    case HitMaterial::Head: bodyPart = "Head"; break;
    case HitMaterial::Body:
        bodyPart = view_->AiTransformType == AITransformType::Man ? "Head" : "Chest";
        break;
    default: return;
    }
    if (view_->AiTransformType == AITransformType::Man)
        Ctrl()->AnimCtrl->PlayAnim(AIAnimType::Die, "Death_" + bodyPart + "_Man", true, 0);
    else if (view_->AiTransformType == AITransformType::Lady)
        Ctrl()->AnimCtrl->PlayAnim(AIAnimType::Die, "Death_" + bodyPart + "_Women", true, 0);
}

// ---- Dropped things, and blood ----

void HumanBase::ThrowHandObj(Vector3 force) {
    if (!view_) return;
    for (const Ref<Transform>& hand : {view_->LeftHandPoint, view_->RightHandPoint}) {
        Ref<SceneObject> heldObject = hand ? hand->object->Child(0) : nullptr;
        if (!heldObject) continue;
        DroppedProps::Drop(heldObject);
        for (const Ref<Collider>& collider : heldObject->AllBelow<Collider>(true)) collider->SetEnabled(true);
        for (const Ref<Rigidbody>& body : heldObject->AllBelow<Rigidbody>(true)) {
            body->SetEnabled(true);
            body->gravity = true;
            body->kinematic = false;
            body->AddForce(force);
        }
        deathObjs.push_back(heldObject);
    }
}

static std::shared_ptr<EffectPlay> PlayEffectAt(EffectName name, Vector3 point, Ref<SceneObject> parent) {
    auto* effects = Battle().effects;
    return effects ? effects->Play(name, point, Vector3(0), parent) : nullptr;
}

void HumanBase::PlayHurtBloodEffect(Ref<Collider> collider, Vector3 point, Vector3 direction) {
    if (view_)
        ShowWound(*view_->object, collider ? collider->object : view_->object, view_->DecalMaterial, point,
                  direction);
}

void HumanBase::PlayBloodEffect(Vector3 point, Ref<Collider> groundCollider) {
    if (!view_) return;
    view_->bloodEffect = PlayEffectAt(EffectName::SiWang_Xue, point,
                                      groundCollider ? Ref(groundCollider->object)
                                                     : BattleController::Instance().aiTransform());
    if (!view_->bloodEffect) return;
    view_->bloodEffect->SetDispear(false);
    deathObjs.push_back(view_->bloodEffect->effect->object);
}

} // namespace game
