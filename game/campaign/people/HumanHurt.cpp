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

void HumanBase::Hurt(Ref<IHitObject> part, Ref<IAttackObject> attacker, Vector3 velocity) {
    const Ref<IArrow> arrow = attacker.As<IArrow>();
    Hurt(GetHurtDamage(part ? part->hitMaterial : HitMaterial::Body, arrow.Get()), part, attacker, velocity);
}

void HumanBase::Hurt(float value, Ref<IHitObject> part, Ref<IAttackObject> attacker, Vector3 velocity) {
    if (part && part->hitMaterial == HitMaterial::Head) BeHeadShot = true;
    if (view_) view_->SplashWhite(1, 0.2f, 0.05f);
    if (isDead()) return;
    ChangeHp(value);
    if (BattleController::Instance().CurrentBattleType() != BattleType::Hunt) {
        if (OnHurt) OnHurt();
        if (AiCtrl) AiCtrl->OnHurt(part);
        if (state() != AIState::Hurt) beforeHit_ = state();
        ChangeStation(AIState::Hurt);
        EventCenter::Dispatch(ConstKey::Event_AiHurt, part, this);
        EventCenter::Dispatch(ConstKey::Event_AiBeHurt, part, this, attacker);
    }
    if (isDead())
        BeDead(part, attacker, velocity);
    else if (view_ && state() == AIState::Hurt)
        StartRoutine(view_.Get(), GetOverHit());
}

// After the clip of the last hit, resumes what the person did before.
Routine HumanBase::GetOverHit() {
    const int hit = ++hits_;
    const AnimController* clips = Ctrl() ? Ctrl()->AnimCtrl.get() : nullptr;
    co_await Seconds(clips ? clips->GetCurrentAnimLength() : 0);
    while (isFreeze || isFreezeOnLastArrow) co_await NextFrame();
    if (hit != hits_ || isDead() || state() != AIState::Hurt) co_return;
    ChangeStation(beforeHit_);
    if (Ctrl()) Ctrl()->OnHurtEnd();
}

void HumanBase::HurtOnCripple(Ref<IHitObject> part) {
    if (AiCtrl) AiCtrl->OnHurt(part);
    EventCenter::Dispatch(ConstKey::Event_AiHurt, part, this);
}

// ---- Death ----

void HumanBase::BeDead(Ref<IHitObject> part, Ref<IAttackObject> attacker, Vector3 velocity) {
    if (state() == AIState::Die) return;
    if (view_) {
        if (view_->sceneItem) view_->sceneItem->SetActive(false);
        Ref<SceneObject> dead = BattleController::Instance().aiTransform();
        if (dead && !AiInfo.ignorePuppet && !AiInfo.isUnFreeParent) view_->object->SetParent(dead);
        Util::SetTag(view_->object, ConstKey::Tag_Ai_Dead, true);
    }
    if (Ctrl() && Ctrl()->MoveCtrl) Ctrl()->MoveCtrl->DisableNavMesh();
    const HitMaterial by = part ? part->hitMaterial : RandomBodyPart();
    if (part && by == HitMaterial::Head) EventCenter::Dispatch(ConstKey::Newbie_HeadShot);

    hp = 0;
    isDead_ = true;
    killer = attacker;
    if (const auto* roster = Battle().animals) BeKilledWays = roster->GetKillWay(this, part, attacker);
    EventCenter::Dispatch(ConstKey::Event_AiDead, this, part, BeKilledWays);
    EventCenter::Dispatch(ConstKey::Event_Ai_Remove_Icon, this);
    ChangeStation(AIState::Die);
    if (AiCtrl) AiCtrl->OnDie(by);
    PuppetDead(part, velocity);
}

void HumanBase::PuppetDead(Ref<IHitObject> part, Vector3 velocity) {
    if (OnDie) OnDie(velocity);
    if (!view_) return;
    ThrowHandObj(velocity);
    for (const Ref<Component>& each : view_->object->AllBelow<Component>())
        if (auto* item = dynamic_cast<IThrowable*>(each.Get())) item->Throw(*this, velocity * 0.1f);
    if (view_) view_->Die(part, velocity);
}

void HumanBase::PlayDieAnim(HitMaterial part) {
    if (!view_ || !Ctrl() || !Ctrl()->AnimCtrl) return;
    std::string where;
    switch (part) {
    case HitMaterial::Arm: where = "Arm"; break;
    case HitMaterial::Leg: where = "Leg"; break;
    case HitMaterial::Head: where = "Head"; break;
    case HitMaterial::Body: where = view_->AiTransformType == AITransformType::Man ? "Head" : "Chest"; break;
    default: return;
    }
    if (view_->AiTransformType == AITransformType::Man)
        Ctrl()->AnimCtrl->PlayAnim(AIAnimType::Die, "Death_" + where + "_Man", true, 0);
    else if (view_->AiTransformType == AITransformType::Lady)
        Ctrl()->AnimCtrl->PlayAnim(AIAnimType::Die, "Death_" + where + "_Women", true, 0);
}

// ---- Dropped things, and blood ----

void HumanBase::ThrowHandObj(Vector3 force) {
    if (!view_) return;
    for (const Ref<Transform>& hand : {view_->LeftHandPoint, view_->RightHandPoint}) {
        Ref<SceneObject> held = hand ? hand->object->Child(0) : nullptr;
        if (!held) continue;
        DroppedProps::Drop(held);
        for (const Ref<Collider>& collider : held->AllBelow<Collider>(true)) collider->SetEnabled(true);
        for (const Ref<Rigidbody>& body : held->AllBelow<Rigidbody>(true)) {
            body->SetEnabled(true);
            body->gravity = true;
            body->kinematic = false;
            body->AddForce(force);
        }
        deathObjs.push_back(held);
    }
}

static std::shared_ptr<EffectPlay> Play(EffectName name, Vector3 point, Ref<SceneObject> parent) {
    auto* effects = Battle().effects;
    return effects ? effects->Play(name, point, Vector3(0), parent) : nullptr;
}

void HumanBase::PlayHurtBloodEffect(Ref<Collider> collider, Vector3 point, Vector3 direction) {
    if (view_)
        ShowWound(*view_->object, collider ? collider->object : view_->object, view_->DecalMaterial, point,
                  direction);
}

void HumanBase::PlayBloodEffect(Vector3 point, Ref<Collider> ground) {
    if (!view_) return;
    view_->bloodEffect = Play(EffectName::SiWang_Xue, point,
                              ground ? Ref(ground->object) : BattleController::Instance().aiTransform());
    if (!view_->bloodEffect) return;
    view_->bloodEffect->SetDispear(false);
    deathObjs.push_back(view_->bloodEffect->effect->object);
}

} // namespace game
