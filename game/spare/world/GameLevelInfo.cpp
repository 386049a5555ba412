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

Vector3 ParseVector(const std::string& text) {
    return Util::ToVector(text, '_');
}

template <class To, class From>
std::vector<To> ConvertAll(const std::vector<From>& records) {
    std::vector<To> convertedRecords;
    for (const From& record : records) convertedRecords.emplace_back(record);
    return convertedRecords;
}

std::vector<GameTaskAiPointInfo> ConvertPoints(const std::vector<GameAIData_2>& records) {
    std::vector<GameTaskAiPointInfo> points;
    for (const GameAIData_2& record : records) points.emplace_back(record.pointVector, record.functions);
    return points;
}

std::vector<GameTaskAiGoodInfo> ConvertBodyParts(const std::vector<GameAiGoodData>& records) {
    if (!records.empty()) return ConvertAll<GameTaskAiGoodInfo>(records);
    std::vector<GameTaskAiGoodInfo> defaultGoods;
    for (int part = static_cast<int>(PartType::Head); part <= static_cast<int>(PartType::Face); ++part)
        defaultGoods.emplace_back(part);
    return defaultGoods;
}

float TimeLimit(const GameNodeData& data) {
    if (!data.isMissionStart) return 0;
    return data.timeMax.empty() ? -1 : Util::ToFloat(data.timeMax);
}

GameTaskTaskPredicate ConditionsAt(const GameTaskData& tasks, size_t index) {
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
      eventArgs(ConvertAll<PropsEventArgs>(data.eventArgs)) {}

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
      isDead(data.isDead), registerEvent(ConvertAll<PropsEvent>(data.registerEvent)),
      creatPoints(ConvertPoints(data.creatPoints)), attackPoints(ConvertPoints(data.attackPoints)),
      hidePoints(ConvertPoints(data.hidePoints)), retreatPoints(ConvertPoints(data.retreatPoints)),
      patroPoints(ConvertPoints(data.patrolPoints)), goodInfo(ConvertBodyParts(data.goodData)) {}

GameTaskPlayerInfo::GameTaskPlayerInfo(const GamePlayerData& data)
    : pos(ParseVector(data.playerPos)), dir(ParseVector(data.playerDir)),
      targetPos(ParseVector(data.playerTargetPos)), targetDir(ParseVector(data.playerTargetDir)),
      Llimit(static_cast<float>(data.Llimit)), Rlimit(static_cast<float>(data.Rlimit)),
      Ulimit(static_cast<float>(data.Ulimit)), Dlimit(static_cast<float>(data.Dlimit)),
      includeView(data.includeView), limiteRevert(data.limiteRevert), enterAnim(data.enterAnima),
      moveToSpeed(data.moveToSpeed), playerMoveAnim(data.playerMoveAnim), canFireOnMove(data.canFireOnMove),
      fovBackTime(data.fovBackTime), isActive(data.isActive),
      registerEvent(ConvertAll<PropsEvent>(data.registerEvent)) {}

PropsInfoItem::PropsInfoItem(const GamePropsData_1& data)
    : ID(data.ID), name(data.propName), inHeristate(Util::ToEnum<InHeritState>(data.inheritState)),
      pos(ParseVector(data.pos)), dir(ParseVector(data.dir)), arg1(data.arg1), arg2(data.arg2),
      arg3(data.arg3), groupID(NumberOr(data.groupID, -1)), creatParentID(NumberOr(data.creatParentID, -1)),
      creatState(data.creatState), isHide(data.isHide),
      disptchEvent(ConvertAll<PropsEvent>(data.dispatchProps)),
      registerEvent(ConvertAll<PropsEvent>(data.registerProps)) {}

// ---- Conditions to win and to lose ----

void GameTaskInfo::Init(const GameTaskData_2& data) {
    ID = data.ID;
    arg1 = data.arg1;
    arg2 = data.arg2;
    description = data.descritpion;
    tips = data.tips;
}

GameTaskTaskPredicate::GameTaskTaskPredicate(const std::vector<GameTaskData_2>& items) {
    for (const GameTaskData_2& item : items) {
        auto condition = TaskConditions::Make(item.taskID); // logs unknown ones
        if (!condition) continue;
        condition->Init(item);
        cells.push_back(std::move(condition));
    }
    areAllUnknown = !items.empty() && cells.empty();
}

GameNodeEvent::GameNodeEvent(const GameNodeData& data)
    : m_data(data), timeMax(TimeLimit(data)), aiInfo(ConvertAll<GameTaskAIInfo>(data.AiInfo.AiItem)),
      taskInfo{ConditionsAt(data.taskInfo, 0), ConditionsAt(data.taskInfo, 1)}, playerInfo(data.playerInfo),
      propsInfo(ConvertAll<PropsInfoItem>(data.propsData.propsData)) {}

bool GameNodeEvent::IsSuccess() const {
    return !taskInfo[0].areAllUnknown && std::ranges::all_of(taskInfo[0].cells, [](const auto& condition) {
        return condition->IsReachPredicate();
    });
}

bool GameNodeEvent::isPreSuccess() const {
    return std::ranges::count_if(taskInfo[0].cells, [](const auto& condition) {
               return !condition->IsReachPredicate() && condition->isPreReach();
           }) == 1;
}

std::shared_ptr<GameTaskInfo> GameNodeEvent::IsFail() const {
    const auto& cells = taskInfo[1].cells;
    auto metCondition =
        std::ranges::find_if(cells, [](const auto& condition) { return condition->IsReachPredicate(); });
    return metCondition == cells.end() ? nullptr : *metCondition;
}

// ---- The level ----

GameLevelInfo::GameLevelInfo(const GameLevelData& data)
    : levelID(data.levelID), title(data.title), target(data.target),
      sceneName(Util::ToEnum<SceneName>(data.sceneName)), discription(data.discription),
      enterAnimator(data.enterAnimator) {
    const Matrix4 playerMatrix = Util::ToMatrix4x4(data.playerPos, '#', '_');
    pos = Util::ToPostion(playerMatrix);
    dir = Util::ToRotation(playerMatrix);
    for (const GameNodeData& node : data.nodeData) nodes.push_back(std::make_unique<GameNodeEvent>(node));
}

std::unique_ptr<GameLevelInfo> GetLevelData(int levelID) {
    const std::string location = "LevelData/" + std::to_string(levelID);
    auto textAsset = Assets::LoadBuiltIn<TextAsset>(location);
    if (!textAsset) return nullptr;
    GameLevelData data;
    for (const std::string& error : FromJson(textAsset->text, data, false))
        Log::Error(location + ": " + error);
    return std::make_unique<GameLevelInfo>(data);
}

} // namespace game::Older
