// Script step that draws a marker wherever a level places something:
//
//     markers   for the current node, until the battle ends
//
// Also draws markers for the level of the same number in the older format, if there is one.
#include "engine/scene/World.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/levels/Markers.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/spare/core/Conversions.h"
#include "game/spare/world/GameLevelInfo.h"
#include "tools/src/shared/proving/Steps.h"

using namespace engine;
using namespace game;

namespace proving {

namespace {

PointOwner OwnerOf(AIType camp) {
    switch (camp) {
    case AIType::Enemy: return PointOwner::Enemy;
    case AIType::Friend: return PointOwner::Friend;
    case AIType::Player: return PointOwner::Player;
    default: return PointOwner::Neutral;
    }
}

Ref<SceneObject> At(Ref<SceneObject> parent, Vector3 position, Vector3 degrees = Vector3(0)) {
    Ref<SceneObject> point = Create("point", parent);
    point->transform->SetPosition(position);
    point->transform->SetEulerAngles(degrees);
    return point;
}

void Put(Ref<SceneObject> parent, PointItemType type, PointOwner owner, const Texts& places) {
    for (const std::string& place : places) {
        Ref<PointItem> point = At(parent, Util::ToVector(place, '_'))->Add<PointItem>();
        point->type = type;
        point->pointOwner = owner;
    }
}

void PutWay(Ref<SceneObject> parent, PointOwner owner, const std::vector<std::pair<Vector3, Vector3>>& way) {
    Ref<PointLine> line = Create("way", parent)->Add<PointLine>();
    line->pointOwner = owner;
    for (const auto& [position, degrees] : way) At(line->object, position, degrees);
}

void PutNode(Ref<SceneObject> parent, const NodeInfo& node) {
    const PlayerInfo& hunter = node.playerInfo;
    std::vector<std::pair<Vector3, Vector3>> walk{
        {Util::ToVector(hunter.createPoint, '_'), Util::ToVector(hunter.createDir, '_')}};
    for (const PlayerMoveItem& leg : hunter.playerMoveItems)
        walk.emplace_back(Util::ToVector(leg.pointData, '_'), Util::ToVector(leg.pointDir, '_'));
    PutWay(parent, PointOwner::Player, walk);
    for (const GameData::AIItem& entry : node.aiInfo.aiItems) {
        if (!entry.PathName.empty()) continue; // an animal, which has a route instead of points
        const PointOwner owner = OwnerOf(entry.camp);
        Put(parent, PointItemType::Create, owner, {entry.createPoint});
        Put(parent, PointItemType::Attack, owner, entry.attackPoint);
        Put(parent, PointItemType::Hide, owner, entry.hidePoint);
        Put(parent, PointItemType::Flee, owner, entry.fleePoint);
        std::vector<std::pair<Vector3, Vector3>> patrol;
        for (const std::string& place : entry.patrolPoint)
            patrol.emplace_back(Util::ToVector(place, '_'), Vector3(0));
        PutWay(parent, owner, patrol);
    }
}

void PutOlder(Ref<SceneObject> parent, const Older::GameLevelInfo& level) {
    const auto put = [&](const Older::GameTaskAIInfo& who, MapPointType type, const auto& points) {
        for (const Older::GameTaskAiPointInfo& place : points) {
            Ref<MapPoint> point = At(parent, Util::ToPostion(place.pos))->Add<MapPoint>();
            point->AiType = who.AiType;
            point->PointType = type;
        }
    };
    for (const auto& node : level.nodes) {
        for (const Older::GameTaskAIInfo& who : node->aiInfo) {
            put(who, MapPointType::Creat, who.creatPoints);
            put(who, MapPointType::Attack, who.attackPoints);
            put(who, MapPointType::Hide, who.hidePoints);
            put(who, MapPointType::Retreat, who.retreatPoints);
            put(who, MapPointType::Patro, who.patroPoints);
        }
        for (const Older::PropsInfoItem& prop : node->propsInfo)
            At(parent, prop.pos, prop.dir)->Add<MapProps>();
    }
}

Routine Show(Program&, const Script::Step& step) {
    const MissionBattle& battle = MissionBattle::Instance();
    const Ref<SceneObject> ground = Find("BattleController");
    if (!battle.Node() || !ground) throw ScriptError(step.where + ": no node is played");
    const Ref<SceneObject> markers = Create("Markers", ground);
    PutNode(markers, *battle.Node());
    if (const auto older = Older::GetLevelData(static_cast<int>(battle.Level()->ID)))
        PutOlder(markers, *older);
    GameDebug::ActiveLog(true);
    Marker::areShown = true;
    co_return;
}

[[maybe_unused]] const bool knowsLevelMarkers = Script::Register("markers", Script::kNoArguments, Show);

} // namespace

} // namespace proving
