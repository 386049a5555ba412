#include "game/spare/world/MapEditorData.h"

#include "game/core/Util.h"

namespace game::Older {

namespace {

template <class From>
auto ConvertRecords(const std::vector<From>& records) {
    std::vector<decltype(std::declval<const From&>().Convert())> convertedRecords;
    for (const From& record : records) convertedRecords.push_back(record.Convert());
    return convertedRecords;
}

template <class From>
auto ConvertActiveRecords(const std::vector<From>& records) {
    std::vector<decltype(std::declval<const From&>().Convert())> convertedRecords;
    for (const From& record : records)
        if (record.isActive) convertedRecords.push_back(record.Convert());
    return convertedRecords;
}

double ToNumber(const std::string& text) {
    return text.empty() ? 0 : static_cast<double>(Util::ToFloat(text));
}

} // namespace

GamePropsData_2 PropsEventData::Convert() const {
    return {ID, arg1, arg2, count, ConvertRecords(eventArgs)};
}

GamePropsData_1 MapEditorProps_0::Convert() const {
    return {ID,
            propName,
            pos,
            dir,
            inheritState,
            arg1,
            arg2,
            arg3,
            groupID,
            creatParentID,
            creatState,
            isHide,
            ConvertRecords(dispitchData),
            ConvertRecords(registerData)};
}
GamePropsData MapEditorProps::Convert() const {
    return {ConvertActiveRecords(Props)};
}

GameTaskData_1 MapEditorTask_1::Convert() const {
    return {ConvertActiveRecords(item)};
}
GameTaskData MapEditorTask_0::Convert() const {
    GameTaskData tasks{ConvertRecords(predicate)};
    tasks.predicate.resize(2);
    return tasks;
}

GameAIData_2 MapEditorAIPoint::Convert() const {
    GameAIData_2 point{pointVector, {}};
    for (const MapEditorAiPointFunction& function : functions)
        point.functions.push_back({function.functionName, function.functionArg1, function.functionArg2});
    return point;
}

std::vector<MapEditorAiGood> UsualGoods() {
    std::vector<MapEditorAiGood> goods;
    for (const char* part : {"Head", "RightHand", "LeftHand", "Back", "RealBack", "Body", "Face"})
        goods.push_back({.part = part});
    return goods;
}

GameAIData_1 MapEditorAI_1::Convert() const {
    GameAIData_1 ai;
    ai.ID = ID;
    ai.inheritState = inheritState;
    ai.dataID = dataID;
    ai.AiID = AiID;
    ai.AiType = AiType;
    ai.behaviorID = behaviorID;
    ai.behaviorIndex = behaviorIndex;
    ai.sendEvents = sendEvents;
    ai.recivedEvents = recivedEvents;
    ai.eventsRecivederIDs = eventsRecivederIDs;
    ai.triggerDistance = triggerDistance;
    ai.isTimeControl = isTimeControl;
    ai.interval = interval;
    ai.maxCount = maxCount;
    ai.isRandom = isRandom;
    ai.isKey = isKey;
    ai.delay = delay;
    ai.killTime = ToNumber(killTime);
    ai.killQueue = killQueue;
    ai.isDead = isDead;
    ai.isHide = isHide;
    ai.subType = subType;
    ai.registerEvent = ConvertRecords(registerData);
    ai.creatPoints = ConvertRecords(creatPoints);
    ai.attackPoints = ConvertRecords(attackPoints);
    ai.hidePoints = ConvertRecords(hidePoints);
    ai.retreatPoints = ConvertRecords(retreatPoints);
    ai.patrolPoints = ConvertRecords(patrolPoints);
    ai.goodData = ConvertRecords(goodData.empty() ? UsualGoods() : goodData);
    return ai;
}
GameAIData MapEditorAI_0::Convert() const {
    return {ConvertActiveRecords(AiItem)};
}

GamePlayerData MapEditorPlayer::Convert() const {
    return {playerPos,
            playerTargetPos,
            playerDir,
            playerTargetDir,
            ToNumber(Llimit),
            ToNumber(Rlimit),
            ToNumber(Ulimit),
            ToNumber(Dlimit),
            includeView,
            limiteRevert,
            enterAnim,
            moveToSpeed,
            playerMoveAnim,
            canFireOnMove,
            fovBackTime,
            isActive,
            ConvertRecords(registerData)};
}

GameNodeData MapEditorNodeData::Convert() const {
    return {ID,
            nodeType,
            animatorKey,
            title,
            discription,
            previousNode,
            nextNode,
            isTeachNode,
            teachID,
            isMissionStart,
            timeMax,
            musicName,
            playerInfo.Convert(),
            AiInfo.Convert(),
            taskInfo.Convert(),
            propsInfo.Convert()};
}

GameLevelData MapEditorData::Convert(int32_t levelID) const {
    return {levelID,   title, sceneName, discription, enterAnimator, ConvertActiveRecords(nodeData),
            playerPos, target};
}

} // namespace game::Older
