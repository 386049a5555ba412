// The older format of levels, which `LevelInfo` has replaced. Many of its numbers and names are stored as
// texts.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "game/data/levels/LevelEnums.h"

namespace game::Older {

REFLECT_ENUM(PropsCreatState, CreatWorld, CreatLocal, CurrentExit)

struct GamePropsData_3 {
    std::string ID, rate, count, arg1, arg2;
    REFLECT(GamePropsData_3, void, ID, rate, count, arg1, arg2)
};
struct GamePropsData_2 {
    std::string ID, arg1, arg2, count;
    std::vector<GamePropsData_3> eventArgs;
    REFLECT(GamePropsData_2, void, ID, arg1, arg2, count, eventArgs)
};
struct GamePropsData_1 {
    int32_t ID = 0;
    std::string propName, pos, dir, inheritState, arg1, arg2, arg3, groupID, creatParentID;
    PropsCreatState creatState{};
    bool isHide = false;
    std::vector<GamePropsData_2> dispatchProps, registerProps;
    REFLECT(GamePropsData_1, void, ID, propName, pos, dir, inheritState, arg1, arg2, arg3, groupID,
            creatParentID, creatState, isHide, dispatchProps, registerProps)
};
struct GamePropsData {
    std::vector<GamePropsData_1> propsData;
    REFLECT(GamePropsData, void, propsData)
};

struct GameTaskData_2 {
    int32_t ID = 0;
    std::string taskID, arg1, arg2, descritpion, tips;
    REFLECT(GameTaskData_2, void, ID, taskID, arg1, arg2, descritpion, tips)
};
struct GameTaskData_1 {
    std::vector<GameTaskData_2> item;
    REFLECT(GameTaskData_1, void, item)
};
struct GameTaskData {
    std::vector<GameTaskData_1> predicate; // [0]: conditions to win, [1]: conditions to lose
    REFLECT(GameTaskData, void, predicate)
};

struct GameAIDate_3 {
    std::string functionName, functionArg1, functionArg2;
    REFLECT(GameAIDate_3, void, functionName, functionArg1, functionArg2)
};
struct GameAIData_2 {
    std::string pointVector; // position, angles and scale
    std::vector<GameAIDate_3> functions;
    REFLECT(GameAIData_2, void, pointVector, functions)
};
struct GameAiGoodData {
    std::string part, goodID, color;
    REFLECT(GameAiGoodData, void, part, goodID, color)
};
struct GameAIData_1 {
    int32_t ID = 0;
    std::string inheritState, dataID, AiID, AiType, behaviorID, behaviorIndex, sendEvents, recivedEvents,
        eventsRecivederIDs, triggerDistance;
    bool isTimeControl = false;
    double interval = 0;
    int32_t maxCount = 0;
    bool isRandom = false, isKey = false;
    double delay = 0, killTime = 0;
    std::string killQueue;
    bool isDead = false, isHide = false;
    std::string subType;
    std::vector<GamePropsData_2> registerEvent;
    std::vector<GameAIData_2> creatPoints, attackPoints, hidePoints, retreatPoints, patrolPoints;
    std::vector<GameAiGoodData> goodData;
    REFLECT(GameAIData_1, void, ID, inheritState, dataID, AiID, AiType, behaviorID, behaviorIndex, sendEvents,
            recivedEvents, eventsRecivederIDs, triggerDistance, isTimeControl, interval, maxCount, isRandom,
            isKey, delay, killTime, killQueue, isDead, isHide, subType, registerEvent, creatPoints,
            attackPoints, hidePoints, retreatPoints, patrolPoints, goodData)
};
struct GameAIData {
    std::vector<GameAIData_1> AiItem;
    REFLECT(GameAIData, void, AiItem)
};

struct GamePlayerData {
    std::string playerPos, playerTargetPos, playerDir, playerTargetDir;
    double Llimit = 0, Rlimit = 0, Ulimit = 0, Dlimit = 0;
    bool includeView = false, limiteRevert = false;
    std::string enterAnima, moveToSpeed;
    PlayerMoveAnim playerMoveAnim{};
    bool canFireOnMove = false;
    std::string fovBackTime;
    bool isActive = false;
    std::vector<GamePropsData_2> registerEvent;
    REFLECT(GamePlayerData, void, playerPos, playerTargetPos, playerDir, playerTargetDir, Llimit, Rlimit,
            Ulimit, Dlimit, includeView, limiteRevert, enterAnima, moveToSpeed, playerMoveAnim, canFireOnMove,
            fovBackTime, isActive, registerEvent)
};

struct GameNodeData {
    int32_t ID = 0, nodeType = 0;
    std::string animatorKey, title, discription;
    std::vector<int32_t> previousNode, nextNode;
    bool isTeachNode = false;
    std::string teachID;
    bool isMissionStart = false;
    std::string timeMax, musicName;
    GamePlayerData playerInfo;
    GameAIData AiInfo;
    GameTaskData taskInfo;
    GamePropsData propsData;
    REFLECT(GameNodeData, void, ID, nodeType, animatorKey, title, discription, previousNode, nextNode,
            isTeachNode, teachID, isMissionStart, timeMax, musicName, playerInfo, AiInfo, taskInfo, propsData)
};

struct GameLevelData {
    int32_t levelID = 0;
    std::string title, sceneName, discription, enterAnimator;
    std::vector<GameNodeData> nodeData;
    std::string playerPos, target;
    REFLECT(GameLevelData, void, levelID, title, sceneName, discription, enterAnimator, nodeData, playerPos,
            target)
};

} // namespace game::Older
