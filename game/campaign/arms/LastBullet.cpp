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

void LastBullet::Fire(BulletInfo info, Ref<IHitObject> ignore) {
    startPos_ = transform->Position();
    bulletInfo_ = std::move(info);
    ignoreObj_ = ignore;
}

void LastBullet::ShotBy(FieldGun& gun, float share) {
    gun_ = &gun;
    share_ = share;
}

void LastBullet::SetMove(float moveSpeed) {
    moveSpeed_ = moveSpeed;
    dir_ = Normalized(bulletInfo_.endPoint - startPos_);
}

void LastBullet::OnUpdate() {
    transform->SetPosition(transform->Position() + dir_ * (Time::dt * moveSpeed_));
}

void LastBullet::OnLateUpdate() {
    const float flown = glm::distance(startPos_, transform->Position());
    for (; index_ < bulletInfo_.targets.size(); ++index_) {
        const RayHit& hit = bulletInfo_.raycastHits[index_];
        if (flown <= glm::distance(startPos_, hit.point)) return;
        const Ref<IHitObject> target = bulletInfo_.targets[index_];
        if (!target || target == ignoreObj_) continue;
        if (gun_)
            gun_->ApplyHit(bulletInfo_, index_, share_);
        else
            target->OnHit(*bulletInfo_.bullet, hit);
        if (const Ref<HumanParticalBase> person = target.As<HumanParticalBase>(); person)
            person->LastBulletPlayClothBlood(hit.point, bulletInfo_.bullet->velocity);
    }
}

// ---- All bullets ----

const BulletInfo* MainShot(const std::vector<BulletInfo>& shots) {
    const BulletInfo* main = nullptr;
    for (const BulletInfo& shot : shots) {
        if (shot.isLastArrow) return &shot;
        for (const RayHit& hit : shot.raycastHits)
            if (const Ref<AIBase> met = CreatureOf(hit); met && met->AiInfo.isKey) main = &shot;
    }
    return main;
}

std::vector<Ref<LastBullet>> FireLastBullt(FieldGun& gun, const std::vector<BulletInfo>& shots) {
    constexpr float kHidden = 4;
    gun.StopFire();
    GameDebug::Log("触发最后一击");
    const BulletInfo* main = MainShot(shots);
    auto model = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>(gun.WeaponInfo.type == WeaponType::Hidden
                                                                         ? "LastBullet/LastBulletObj_Shut"
                                                                         : "LastBullet/LastBulletObj");
    std::vector<Ref<LastBullet>> flying;
    for (const BulletInfo& shot : shots) {
        if (!model) continue;
        Ref<SceneObject> bullet = Instantiate(model, BattleController::Instance().effectTransform());
        bullet->transform->SetPosition(gun.gunView->bulletFirePoint->Position());
        bullet->transform->SetForward(Normalized(shot.endPoint - bullet->transform->Position()));
        flying.push_back(bullet->Add<LastBullet>());
        flying.back()->Fire(shot, nullptr);
        flying.back()->ShotBy(gun, 1 / static_cast<float>(shots.size()));
        if (&shot == main) std::swap(flying.front(), flying.back());
    }
    if (!shots.empty())
        After(kHidden, engine::Clock::Scaled, [shooter = shots.front().bullet->owner] {
            if (const Ref<Role> hunter = shooter.As<Role>()) hunter->ShowSelf(false);
        });
    GameDebug::Log("最后一击");
    GameDebug::Log("玩家开枪");
    if (const Ref<BattleMoveItems> items = ScenePlaces::battleMoveItems()) items->DisableItems();
    if (auto* aim = Battle().player) aim->SwitchPlayerShake(false);
    if (auto* animals = Battle().animals) animals->FreezeAllAIOnLastArrow();
    EventCenter::Dispatch(ConstKey::Event_LastBullt);
    return flying;
}

} // namespace game
