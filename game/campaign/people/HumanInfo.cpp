#include "game/campaign/people/HumanInfo.h"

#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/spare/core/Conversions.h"
#include "game/spare/world/GameLevelInfo.h"

namespace game {

static Vector3 ParseVector(const std::string& text) {
    return Util::ToVector(text, '_');
}
static float ParseNumber(const std::string& text) {
    return text.empty() ? 0 : Util::ToFloat(text);
}

HumanInfo::HumanInfo(const AIInfo& aiInfo)
    : killTime(ParseNumber(aiInfo.killTime)), callHelpTime(ParseNumber(aiInfo.callHelpTime)),
      stopDistance(ParseNumber(aiInfo.stopDistance)), createPoint(ParseVector(aiInfo.createPoint)),
      createRotation(ParseVector(aiInfo.createDir)), throwTargetPoint(ParseVector(aiInfo.throwTargetPoint)),
      patrolPoints(GetPointList(aiInfo.patrolPoint)), attackPoints(GetPointList(aiInfo.attackPoint)),
      hidePoints(GetPointList(aiInfo.hidePoint)), retreatPoints(GetPointList(aiInfo.fleePoint)),
      ordinaryModelID(Util::ToInt(aiInfo.ordinaryModel)), modelID(static_cast<AIModelID>(aiInfo.model)),
      isDriverGod(aiInfo.isDriverGod), isPassengerGod(aiInfo.isPassengerGod) {
    const std::shared_ptr<BotProperty> bot = Row<BotProperty>(aiInfo.ID);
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

    const std::shared_ptr<AIData> aiData = Row<AIData>(bot->DataID);
    if (!aiData) return;
    scareTime = aiData->scareTime;
    checkTime = aiData->checkTime;
    warnTime = aiData->warnTime;
    seekEnemyTime = aiData->seekEnemyTime;
    aimmingMinTime = aiData->aimmingMinTime;
    aimmingMaxTime = aiData->aimmingMaxTime;
    shootingMinTime = aiData->shootingMinTime;
    shootingMaxTime = aiData->shootingMaxTime;
    crouchTime = aiData->crouchTime;
    explorationSpeed = aiData->explorationSpeed;
    vigilanceTime = aiData->vigilanceTime;
    shootingTime = aiData->shootingTime;
    viewRange = aiData->viewRange;
    viewDistance = aiData->viewDistance;
    fieldOfViewAngle = aiData->fieldOfViewAngle;
}

void HumanInfo::Reset() {
    for (AIPointInfo& point : attackPoints) point.positionState = PositionState::UnUsed;
}

HumanInfo::Points HumanInfo::GetPointList(const Texts& pointTexts) {
    Points parsedPoints;
    for (const std::string& pointText : pointTexts) parsedPoints.push_back({.pos = ParseVector(pointText)});
    return parsedPoints;
}

std::vector<Vector3> HumanInfo::GetAllCreatePoint(const Older::GameTaskAIInfo& aiInfo) {
    std::vector<Vector3> points;
    for (const Older::GameTaskAiPointInfo& point : aiInfo.creatPoints)
        points.push_back(Util::ToPostion(point.pos));
    return points;
}

std::string HumanInfo::GetType(AISubType type) {
    return "Game.Monster.AI." + ToText(type);
}

} // namespace game
