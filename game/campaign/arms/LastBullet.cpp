#include "game/campaign/arms/LastBullet.h"

#include "engine/assets/Template.h"
#include "engine/frame/Time.h"
#include "engine/frame/Timers.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleController.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/arms/FieldGun.h"
#include "game/campaign/levels/ScenePlaces.h"
#include "game/campaign/people/HumanParticalBase.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/gun/Role.h"
#include "game/resources/ResMgr.h"
#include "game/world/animals/AIBase.h"

namespace game {

REGISTER_COMPONENT(LastBullet)

void LastBullet::Fire(BulletInfo info, Ref<IHitObject> ignoredObject) {
    startPosition_ = transform->Position();
    bulletInfo_ = std::move(info);
    ignoredObject_ = ignoredObject;
}

void LastBullet::SetShooter(FieldGun& gun, float damageFraction) {
    gun_ = &gun;
    damageFraction_ = damageFraction;
}

void LastBullet::SetMove(float moveSpeed) {
    moveSpeed_ = moveSpeed;
    flightDirection_ = Normalized(bulletInfo_.endPoint - startPosition_);
}

void LastBullet::OnUpdate() {
    transform->SetPosition(transform->Position() + flightDirection_ * (Time::dt * moveSpeed_));
}

void LastBullet::OnLateUpdate() {
    const float flownDistance = glm::distance(startPosition_, transform->Position());
    for (; nextTargetIndex_ < bulletInfo_.targets.size(); ++nextTargetIndex_) {
        const RayHit& hit = bulletInfo_.raycastHits[nextTargetIndex_];
        if (flownDistance <= glm::distance(startPosition_, hit.point)) return;
        const Ref<IHitObject> target = bulletInfo_.targets[nextTargetIndex_];
        if (!target || target == ignoredObject_) continue;
        if (gun_)
            gun_->ApplyHit(bulletInfo_, nextTargetIndex_, damageFraction_);
        else
            target->OnHit(*bulletInfo_.bullet, hit);
        if (const Ref<HumanParticalBase> bodyPart = target.As<HumanParticalBase>(); bodyPart)
            bodyPart->LastBulletPlayClothBlood(hit.point, bulletInfo_.bullet->velocity);
    }
}

// ---- All bullets ----

const BulletInfo* MainShot(const std::vector<BulletInfo>& shots) {
    const BulletInfo* mainShot = nullptr;
    for (const BulletInfo& shot : shots) {
        if (shot.isLastArrow) return &shot;
        for (const RayHit& hit : shot.raycastHits)
            if (const Ref<AIBase> creature = CreatureOf(hit); creature && creature->AiInfo.isKey)
                mainShot = &shot;
    }
    return mainShot;
}

std::vector<Ref<LastBullet>> FireLastBullt(FieldGun& gun, const std::vector<BulletInfo>& shots) {
    constexpr float kHideHunterDelay = 4;
    gun.StopFire();
    GameDebug::Log("触发最后一击");
    const BulletInfo* mainShot = MainShot(shots);
    auto bulletTemplate = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>(
        gun.WeaponInfo.type == WeaponType::Hidden ? "LastBullet/LastBulletObj_Shut"
                                                  : "LastBullet/LastBulletObj");
    std::vector<Ref<LastBullet>> bullets;
    for (const BulletInfo& shot : shots) {
        if (!bulletTemplate) continue;
        Ref<SceneObject> bulletObject =
            Instantiate(bulletTemplate, BattleController::Instance().effectTransform());
        bulletObject->transform->SetPosition(gun.gunView->bulletFirePoint->Position());
        bulletObject->transform->SetForward(Normalized(shot.endPoint - bulletObject->transform->Position()));
        bullets.push_back(bulletObject->Add<LastBullet>());
        bullets.back()->Fire(shot, nullptr);
        bullets.back()->SetShooter(gun, 1 / static_cast<float>(shots.size()));
        if (&shot == mainShot) std::swap(bullets.front(), bullets.back());
    }
    if (!shots.empty())
        After(kHideHunterDelay, engine::Clock::Scaled, [shooter = shots.front().bullet->owner] {
            if (const Ref<Role> hunter = shooter.As<Role>()) hunter->ShowSelf(false);
        });
    GameDebug::Log("最后一击");
    GameDebug::Log("玩家开枪");
    if (const Ref<BattleMoveItems> movingItems = ScenePlaces::battleMoveItems()) movingItems->DisableItems();
    if (auto* playerCtrl = Battle().player) playerCtrl->SwitchPlayerShake(false);
    if (auto* animals = Battle().animals) animals->FreezeAllAIOnLastArrow();
    EventCenter::Dispatch(ConstKey::Event_LastBullt);
    return bullets;
}

} // namespace game
