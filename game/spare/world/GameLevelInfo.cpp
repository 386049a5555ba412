#include "game/spare/world/GameLevelInfo.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "game/core/Util.h"
#include "game/spare/core/Conversions.h"

namespace game::Older {

// ---- Conversions from texts ----

namespace {

int NumberOr(const std::string& text, int fallback) {
    return text.empty() ? fallback : Util::ToInt(text);
}

Vector3 Place(const std::string& text) {
    return Util::ToVector(text, '_');
}

template <class To, class From>
std::vector<To> Each(const std::vector<From>& records) {
    std::vector<To> made;
    for (const From& record : records) made.emplace_back(record);
    return made;
}

std::vector<GameTaskAiPointInfo> Points(const std::vector<GameAIData_2>& records) {
    std::vector<GameTaskAiPointInfo> points;
    for (const GameAIData_2& record : records) points.emplace_back(record.pointVector, record.functions);
    return points;
}

std::vector<GameTaskAiGoodInfo> Goods(const std::vector<GameAiGoodData>& records) {
    if (!records.empty()) return Each<GameTaskAiGoodInfo>(records);
    std::vector<GameTaskAiGoodInfo> usual;
    for (int part = static_cast<int>(PartType::Head); part <= static_cast<int>(PartType::Face); ++part)
        usual.emplace_back(part);
    return usual;
}

float TimeMax(const GameNodeData& data) {
    if (!data.isMissionStart) return 0;
    return data.timeMax.empty() ? -1 : Util::ToFloat(data.timeMax);
}

GameTaskTaskPredicate Predicate(const GameTaskData& tasks, size_t index) {
    return GameTaskTaskPredicate(index < tasks.predicate.size() ? tasks.predicate[index].item
                                                                : std::vector<GameTaskData_2>());
}

} // namespace

// ---- Events ----

PropsEventArgs::PropsEventArgs(const GamePropsData_3& data)
    : ID(data.ID), rate(Util::ToFloat(data.rate)), count(NumberOr(data.count, 1)), arg1(data.arg1),
      arg2(data.arg2) {}

PropsEvent::PropsEvent(const GamePropsData_2& data)
    : ID(data.ID), arg1(data.arg1), arg2(data.arg2), count(Util::ToInt(data.count)),
      eventArgs(Each<PropsEventArgs>(data.eventArgs)) {}

PropsEvent::PropsEvent(std::string key, const std::vector<std::pair<std::string, std::string>>& actions)
    : ID(std::move(key)) {
    for (const auto& action : actions) eventArgs.emplace_back(action.second);
}

// ---- Characters and props ----

GameTaskAiPointInfo::GameTaskAiPointInfo(const std::string& pointVector,
                                         const std::vector<GameAIDate_3>& actions)
    : pos(Util::ToMatrix4x4(pointVector, '#', '_')) {
    for (const GameAIDate_3& action : actions)
        functions.push_back(
            {PointActions::Make(action.functionName), action.functionArg1, action.functionArg2});
}

GameTaskAiGoodInfo::GameTaskAiGoodInfo(const GameAiGoodData& data)
    : partType(Util::ToEnum<PartType>(data.part)), partID(data.goodID),
      color(Util::ToColor(data.color, '_')) {}

GameTaskAIInfo::GameTaskAIInfo(const GameAIData_1& data)
    : ID(data.ID), dataID(NumberOr(data.dataID, 1)), isKey(data.isKey), isTimeControl(data.isTimeControl),
      interval(static_cast<float>(data.interval)), maxCount(data.maxCount),
      inheritState(Util::ToEnum<InHeritState>(data.inheritState)),
      modelID(Util::ToEnum<AIModelID>(data.AiID)), behaviorIndex(data.behaviorIndex),
      sendEvents(data.sendEvents), recivedEvents(data.recivedEvents),
      eventsRecivederIDs(data.eventsRecivederIDs), triggerDistance(data.triggerDistance),
      isRandom(data.isRandom), delay(static_cast<float>(data.delay)),
      AiType(Util::ToEnum<game::AIType>(data.AiType)), subType(Util::ToEnum<AISubType>(data.subType)),
      isHide(data.isHide), killTime(static_cast<float>(data.killTime)), killQueue(data.killQueue),
      isDead(data.isDead), registerEvent(Each<PropsEvent>(data.registerEvent)),
      creatPoints(Points(data.creatPoints)), attackPoints(Points(data.attackPoints)),
      hidePoints(Points(data.hidePoints)), retreatPoints(Points(data.retreatPoints)),
      patroPoints(Points(data.patrolPoints)), goodInfo(Goods(data.goodData)) {}

GameTaskPlayerInfo::GameTaskPlayerInfo(const GamePlayerData& data)
    : pos(Place(data.playerPos)), dir(Place(data.playerDir)), targetPos(Place(data.playerTargetPos)),
      targetDir(Place(data.playerTargetDir)), Llimit(static_cast<float>(data.Llimit)),
      Rlimit(static_cast<float>(data.Rlimit)), Ulimit(static_cast<float>(data.Ulimit)),
      Dlimit(static_cast<float>(data.Dlimit)), includeView(data.includeView), limiteRevert(data.limiteRevert),
      enterAnim(data.enterAnima), moveToSpeed(data.moveToSpeed), playerMoveAnim(data.playerMoveAnim),
      canFireOnMove(data.canFireOnMove), fovBackTime(data.fovBackTime), isActive(data.isActive),
      registerEvent(Each<PropsEvent>(data.registerEvent)) {}

PropsInfoItem::PropsInfoItem(const GamePropsData_1& data)
    : ID(data.ID), name(data.propName), inHeristate(Util::ToEnum<InHeritState>(data.inheritState)),
      pos(Place(data.pos)), dir(Place(data.dir)), arg1(data.arg1), arg2(data.arg2), arg3(data.arg3),
      groupID(NumberOr(data.groupID, -1)), creatParentID(NumberOr(data.creatParentID, -1)),
      creatState(data.creatState), isHide(data.isHide), disptchEvent(Each<PropsEvent>(data.dispatchProps)),
      registerEvent(Each<PropsEvent>(data.registerProps)) {}

// ---- Conditions to win and to lose ----

void GameTaskInfo::Init(const GameTaskData_2& cell) {
    ID = cell.ID;
    arg1 = cell.arg1;
    arg2 = cell.arg2;
    description = cell.descritpion;
    tips = cell.tips;
}

GameTaskTaskPredicate::GameTaskTaskPredicate(const std::vector<GameTaskData_2>& items) {
    for (const GameTaskData_2& item : items) {
        auto condition = TaskConditions::Make(item.taskID); // logs unknown ones
        if (!condition) continue;
        condition->Init(item);
        cells.push_back(std::move(condition));
    }
    lacksAll = !items.empty() && cells.empty();
}

GameNodeEvent::GameNodeEvent(const GameNodeData& data)
    : m_data(data), timeMax(TimeMax(data)), aiInfo(Each<GameTaskAIInfo>(data.AiInfo.AiItem)),
      taskInfo{Predicate(data.taskInfo, 0), Predicate(data.taskInfo, 1)}, playerInfo(data.playerInfo),
      propsInfo(Each<PropsInfoItem>(data.propsData.propsData)) {}

bool GameNodeEvent::IsSuccess() const {
    return !taskInfo[0].lacksAll &&
           std::ranges::all_of(taskInfo[0].cells, [](const auto& cell) { return cell->IsReachPredicate(); });
}

bool GameNodeEvent::isPreSuccess() const {
    return std::ranges::count_if(taskInfo[0].cells, [](const auto& cell) {
               return !cell->IsReachPredicate() && cell->isPreReach();
           }) == 1;
}

std::shared_ptr<GameTaskInfo> GameNodeEvent::IsFail() const {
    const auto& cells = taskInfo[1].cells;
    auto failed = std::ranges::find_if(cells, [](const auto& cell) { return cell->IsReachPredicate(); });
    return failed == cells.end() ? nullptr : *failed;
}

// ---- The level ----

GameLevelInfo::GameLevelInfo(const GameLevelData& data)
    : levelID(data.levelID), title(data.title), target(data.target),
      sceneName(Util::ToEnum<SceneName>(data.sceneName)), discription(data.discription),
      enterAnimator(data.enterAnimator) {
    const Matrix4 placement = Util::ToMatrix4x4(data.playerPos, '#', '_');
    pos = Util::ToPostion(placement);
    dir = Util::ToRotation(placement);
    for (const GameNodeData& node : data.nodeData) nodes.push_back(std::make_unique<GameNodeEvent>(node));
}

std::unique_ptr<GameLevelInfo> GetLevelData(int levelID) {
    const std::string location = "LevelData/" + std::to_string(levelID);
    auto text = Assets::LoadBuiltIn<TextAsset>(location);
    if (!text) return nullptr;
    GameLevelData data;
    for (const std::string& fault : FromJson(text->text, data, false)) Log::Error(location + ": " + fault);
    return std::make_unique<GameLevelInfo>(data);
}

} // namespace game::Older
