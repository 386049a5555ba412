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

PointOwner PointOwnerOf(AIType camp) {
    switch (camp) {
    case AIType::Enemy: return PointOwner::Enemy;
    case AIType::Friend: return PointOwner::Friend;
    case AIType::Player: return PointOwner::Player;
    default: return PointOwner::Neutral;
    }
}

Ref<SceneObject> CreatePointObject(Ref<SceneObject> parent, Vector3 position, Vector3 degrees = Vector3(0)) {
    Ref<SceneObject> point = Create("point", parent);
    point->transform->SetPosition(position);
    point->transform->SetEulerAngles(degrees);
    return point;
}

void AddPointMarkers(Ref<SceneObject> parent, PointItemType type, PointOwner owner, const Texts& positions) {
    for (const std::string& position : positions) {
        Ref<PointItem> point = CreatePointObject(parent, Util::ToVector(position, '_'))->Add<PointItem>();
        point->type = type;
        point->pointOwner = owner;
    }
}

void AddPathMarkers(Ref<SceneObject> parent, PointOwner owner,
                    const std::vector<std::pair<Vector3, Vector3>>& path) {
    Ref<PointLine> line = Create("way", parent)->Add<PointLine>();
    line->pointOwner = owner;
    for (const auto& [position, degrees] : path) CreatePointObject(line->object, position, degrees);
}

void AddNodeMarkers(Ref<SceneObject> parent, const NodeInfo& node) {
    const PlayerInfo& hunter = node.playerInfo;
    std::vector<std::pair<Vector3, Vector3>> hunterPath{
        {Util::ToVector(hunter.createPoint, '_'), Util::ToVector(hunter.createDir, '_')}};
    for (const PlayerMoveItem& move : hunter.playerMoveItems)
        hunterPath.emplace_back(Util::ToVector(move.pointData, '_'), Util::ToVector(move.pointDir, '_'));
    AddPathMarkers(parent, PointOwner::Player, hunterPath);
    for (const GameData::AIItem& person : node.aiInfo.aiItems) {
        if (!person.PathName.empty()) continue; // an animal, which has a route instead of points
        const PointOwner owner = PointOwnerOf(person.camp);
        AddPointMarkers(parent, PointItemType::Create, owner, {person.createPoint});
        AddPointMarkers(parent, PointItemType::Attack, owner, person.attackPoint);
        AddPointMarkers(parent, PointItemType::Hide, owner, person.hidePoint);
        AddPointMarkers(parent, PointItemType::Flee, owner, person.fleePoint);
        std::vector<std::pair<Vector3, Vector3>> patrolPath;
        for (const std::string& position : person.patrolPoint)
            patrolPath.emplace_back(Util::ToVector(position, '_'), Vector3(0));
        AddPathMarkers(parent, owner, patrolPath);
    }
}

void AddOlderLevelMarkers(Ref<SceneObject> parent, const Older::GameLevelInfo& level) {
    const auto addPointMarkers = [&](const Older::GameTaskAIInfo& person, MapPointType type,
                                     const auto& points) {
        for (const Older::GameTaskAiPointInfo& point : points) {
            Ref<MapPoint> marker = CreatePointObject(parent, Util::ToPostion(point.pos))->Add<MapPoint>();
            marker->AiType = person.AiType;
            marker->PointType = type;
        }
    };
    for (const auto& node : level.nodes) {
        for (const Older::GameTaskAIInfo& person : node->aiInfo) {
            addPointMarkers(person, MapPointType::Creat, person.creatPoints);
            addPointMarkers(person, MapPointType::Attack, person.attackPoints);
            addPointMarkers(person, MapPointType::Hide, person.hidePoints);
            addPointMarkers(person, MapPointType::Retreat, person.retreatPoints);
            addPointMarkers(person, MapPointType::Patro, person.patroPoints);
        }
        for (const Older::PropsInfoItem& prop : node->propsInfo)
            CreatePointObject(parent, prop.pos, prop.dir)->Add<MapProps>();
    }
}

Routine ShowLevelMarkers(Program&, const Script::Step& step) {
    const MissionBattle& battle = MissionBattle::Instance();
    const Ref<SceneObject> battleObject = Find("BattleController");
    if (!battle.Node() || !battleObject) throw ScriptError(step.where + ": no node is played");
    const Ref<SceneObject> markerParent = Create("Markers", battleObject);
    AddNodeMarkers(markerParent, *battle.Node());
    if (const auto oldFormatLevel = Older::GetLevelData(static_cast<int>(battle.Level()->ID)))
        AddOlderLevelMarkers(markerParent, *oldFormatLevel);
    GameDebug::ActiveLog(true);
    Marker::areShown = true;
    co_return;
}

[[maybe_unused]] const bool isMarkersStepRegistered =
    Script::Register("markers", Script::kNoArguments, ShowLevelMarkers);

} // namespace

} // namespace proving
