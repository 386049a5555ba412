#include "game/campaign/levels/BattleData.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/levels/KillWay.h"
#include "game/core/EventCenter.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/world/WorldEvents.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAnimalPart.h"

namespace game {

BattleStatistics::BattleStatistics() {
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Register(this, &BattleStatistics::OnAiDead);
    EventCenter::GetEvent(ConstKey::Event_Ai_Change_Station)
        ->Register(this, &BattleStatistics::OnAiStateChanged);
    EventCenter::GetEvent(ConstKey::Event_PropsEvent)->Register(this, &BattleStatistics::OnPropsEvent);
}

BattleStatistics::~BattleStatistics() {
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Unregister(this, &BattleStatistics::OnAiDead);
    EventCenter::GetEvent(ConstKey::Event_Ai_Change_Station)
        ->Unregister(this, &BattleStatistics::OnAiStateChanged);
    EventCenter::GetEvent(ConstKey::Event_PropsEvent)->Unregister(this, &BattleStatistics::OnPropsEvent);
}

void BattleStatistics::StartBattle(const LevelInfo&) {
    Data = {};
    battleStartTime_ = Time::time;
}

void BattleStatistics::OnRestart(const LevelInfo&) {
    IsResult = false;
    Data.IsUseEagleEye = false;
}

void BattleStatistics::OnTaskResult(bool) {
    IsResult = true;
    Data.VictoryTime = static_cast<float>(Time::time - battleStartTime_);
}

void BattleStatistics::OnAddBuff(Ref<Buff> buff) {
    const BuffID buffID = buff->buffID;
    const Ref<Role> hunter = Player::player->role;
    if (buffID == BuffID::UseEagleEyeSkill || buffID == BuffID::FalconEye) {
        Data.IsUseEagleEye = true;
        if (hunter) hunter->usedEagleEye = true;
    }
    if (buffID != BuffID::GunFire && buffID != BuffID::HuntGunFire) return;
    ++Data.AmmoCount;
    if (hunter && hunter->gun) Data.UseWeaponType = hunter->gun->WeaponInfo.type;
}

static HitMaterial HitMaterialOf(const IHitObject& hitObject) {
    const auto* animalPart = dynamic_cast<const HuntAnimalPart*>(&hitObject);
    if (!animalPart) return hitObject.hitMaterial;
    const bool isHead = animalPart->PartType == E_BodyPort::Head || animalPart->PartType == E_BodyPort::Brain;
    return isHead ? HitMaterial::Head : HitMaterial::Body;
}

void BattleStatistics::OnAiDead(Ref<AIBase>, Ref<IHitObject> hitPart,
                                const std::vector<KillWayInfo>& killWays) {
    ++Data.KillCount;
    const Ref<Role> hunter = Player::player->role;
    if (hunter && hunter->usedEagleEye &&
        std::ranges::find(killWays, KillWay::ThroughHead, &KillWayInfo::killWay) != killWays.end())
        hunter->EagleHeadShot = true;
    if (!hitPart) {
        ++Data.PropKillCount; // not killed by a bullet
        return;
    }
    switch (HitMaterialOf(*hitPart)) {
    case HitMaterial::Head:
    case HitMaterial::EyeL:
    case HitMaterial::EyeR: ++Data.HeadKillCount; break;
    case HitMaterial::Arm:
    case HitMaterial::ArmL:
    case HitMaterial::ArmR:
    case HitMaterial::Leg:
    case HitMaterial::LegL:
    case HitMaterial::LegR: ++Data.LimbsKillCount; break;
    default: ++Data.BodyKillCount;
    }
}

void BattleStatistics::OnAiStateChanged(Ref<AIBase> ai, AIState state, AIState) {
    const bool isAlert = state == AIState::Alert || state == AIState::Warning || state == AIState::Attack;
    if (isAlert && ai->AiInfo.camp == AIType::Enemy) Data.IsAlertEnemy = true;
}

} // namespace game
