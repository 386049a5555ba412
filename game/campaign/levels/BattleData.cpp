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
        ->Register(this, &BattleStatistics::OnAiChangeStation);
    EventCenter::GetEvent(ConstKey::Event_PropsEvent)->Register(this, &BattleStatistics::OnPropsEvent);
}

BattleStatistics::~BattleStatistics() {
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Unregister(this, &BattleStatistics::OnAiDead);
    EventCenter::GetEvent(ConstKey::Event_Ai_Change_Station)
        ->Unregister(this, &BattleStatistics::OnAiChangeStation);
    EventCenter::GetEvent(ConstKey::Event_PropsEvent)->Unregister(this, &BattleStatistics::OnPropsEvent);
}

void BattleStatistics::StartBattle(const LevelInfo&) {
    Data = {};
    begun_ = Time::time;
}

void BattleStatistics::OnRestart(const LevelInfo&) {
    IsResult = false;
    Data.IsUseEagleEye = false;
}

void BattleStatistics::OnTaskResult(bool) {
    IsResult = true;
    Data.VictoryTime = static_cast<float>(Time::time - begun_);
}

void BattleStatistics::OnAddBuff(Ref<Buff> buff) {
    const BuffID state = buff->buffID;
    const Ref<Role> hunter = Player::player->role;
    if (state == BuffID::UseEagleEyeSkill || state == BuffID::FalconEye) {
        Data.IsUseEagleEye = true;
        if (hunter) hunter->usedEagleEye = true;
    }
    if (state != BuffID::GunFire && state != BuffID::HuntGunFire) return;
    ++Data.AmmoCount;
    if (hunter && hunter->gun) Data.UseWeaponType = hunter->gun->WeaponInfo.type;
}

static HitMaterial PartOf(const IHitObject& hit) {
    const auto* animal = dynamic_cast<const HuntAnimalPart*>(&hit);
    if (!animal) return hit.hitMaterial;
    const bool isHead = animal->PartType == E_BodyPort::Head || animal->PartType == E_BodyPort::Brain;
    return isHead ? HitMaterial::Head : HitMaterial::Body;
}

void BattleStatistics::OnAiDead(Ref<AIBase>, Ref<IHitObject> part, const std::vector<KillWayInfo>& ways) {
    ++Data.KillCount;
    const Ref<Role> hunter = Player::player->role;
    if (hunter && hunter->usedEagleEye &&
        std::ranges::find(ways, KillWay::ThroughHead, &KillWayInfo::killWay) != ways.end())
        hunter->EagleHeadShot = true;
    if (!part) {
        ++Data.PropKillCount; // not killed by a bullet
        return;
    }
    switch (PartOf(*part)) {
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

void BattleStatistics::OnAiChangeStation(Ref<AIBase> ai, AIState state, AIState) {
    const bool isAlert = state == AIState::Alert || state == AIState::Warning || state == AIState::Attack;
    if (isAlert && ai->AiInfo.camp == AIType::Enemy) Data.IsAlertEnemy = true;
}

} // namespace game
