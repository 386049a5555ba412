#include "game/campaign/people/HumanInfo.h"

#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/spare/core/Conversions.h"
#include "game/spare/world/GameLevelInfo.h"

namespace game {

static Vector3 Place(const std::string& text) {
    return Util::ToVector(text, '_');
}
static float Number(const std::string& text) {
    return text.empty() ? 0 : Util::ToFloat(text);
}

HumanInfo::HumanInfo(const AIInfo& item)
    : killTime(Number(item.killTime)), callHelpTime(Number(item.callHelpTime)),
      stopDistance(Number(item.stopDistance)), createPoint(Place(item.createPoint)),
      createRotation(Place(item.createDir)), throwTargetPoint(Place(item.throwTargetPoint)),
      patrolPoints(GetPointList(item.patrolPoint)), attackPoints(GetPointList(item.attackPoint)),
      hidePoints(GetPointList(item.hidePoint)), retreatPoints(GetPointList(item.fleePoint)),
      ordinaryModelID(Util::ToInt(item.ordinaryModel)), modelID(static_cast<AIModelID>(item.model)),
      isDriverGod(item.isDriverGod), isPassengerGod(item.isPassengerGod) {
    const std::shared_ptr<BotProperty> bot = Row<BotProperty>(item.ID);
    if (!bot) return;
    walkSpeed = bot->WalkSpeed;
    runSpeed = bot->RunSpeed;
    damage = bot->Damage;
    shotSpeed = bot->ShotSpeed;
    hp = bot->hp;
    k1 = bot->k1;
    r1 = bot->r1;
    r2 = bot->r2;
    reloadTime = bot->ReloadTime;
    damageReduction = bot->DamageReduction;
    explosionDamage = bot->ExplosionDamage;
    explosionRange = bot->ExplosionRange;
    turnSpeed = bot->turnSpeed;
    fixedFireCount = bot->FixedFireCount;
    weaponPrefabName = bot->weaponprefabName;

    const std::shared_ptr<AIData> data = Row<AIData>(bot->DataID);
    if (!data) return;
    scareTime = data->scareTime;
    checkTime = data->checkTime;
    warnTime = data->warnTime;
    seekEnemyTime = data->seekEnemyTime;
    aimmingMinTime = data->aimmingMinTime;
    aimmingMaxTime = data->aimmingMaxTime;
    shootingMinTime = data->shootingMinTime;
    shootingMaxTime = data->shootingMaxTime;
    crouchTime = data->crouchTime;
    explorationSpeed = data->explorationSpeed;
    vigilanceTime = data->vigilanceTime;
    shootingTime = data->shootingTime;
    viewRange = data->viewRange;
    viewDistance = data->viewDistance;
    fieldOfViewAngle = data->fieldOfViewAngle;
}

void HumanInfo::Reset() {
    for (AIPointInfo& point : attackPoints) point.positionState = PositionState::UnUsed;
}

HumanInfo::Points HumanInfo::GetPointList(const Texts& points) {
    Points found;
    for (const std::string& point : points) found.push_back({.pos = Place(point)});
    return found;
}

std::vector<Vector3> HumanInfo::GetAllCreatePoint(const Older::GameTaskAIInfo& data) {
    std::vector<Vector3> points;
    for (const Older::GameTaskAiPointInfo& point : data.creatPoints)
        points.push_back(Util::ToPostion(point.pos));
    return points;
}

std::string HumanInfo::GetType(AISubType type) {
    return "Game.Monster.AI." + ToText(type);
}

} // namespace game
