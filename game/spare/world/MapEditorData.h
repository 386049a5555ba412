// The files of the editor for levels in the older format, and their conversion to that format
// (GameLevelData.h):
//
//     MapEditorData map;
//     FromJson(text, map);
//     GameLevelData level = map.Convert(100101); // leaves out inactive entries
//
// The default values are those of a new entry in the editor.
#pragma once

#include <string>
#include <vector>

#include "game/spare/world/GameLevelData.h"

namespace game::Older {

struct PropsEventArgsData {
    std::string ID, rate, count, arg1, arg2;
    GamePropsData_3 Convert() const { return {ID, rate, count, arg1, arg2}; }
    REFLECT(PropsEventArgsData, void, ID, rate, count, arg1, arg2)
};
struct PropsEventData {
    std::string ID, count = "1", arg1, arg2;
    std::vector<PropsEventArgsData> eventArgs;
    GamePropsData_2 Convert() const;
    REFLECT(PropsEventData, void, ID, count, arg1, arg2, eventArgs)
};

struct MapEditorProps_0 {
    int32_t ID = 0;
    bool isActive = true;
    std::string propName;
    PropsCreatState creatState{};
    std::string creatParentID, pos = "0_0_0", dir = "0_0_0", inheritState = "Stay", arg1, arg2, arg3, groupID;
    bool isHide = false;
    std::vector<PropsEventData> dispitchData, registerData;
    GamePropsData_1 Convert() const;
    REFLECT(MapEditorProps_0, void, ID, isActive, propName, creatState, creatParentID, pos, dir, inheritState,
            arg1, arg2, arg3, groupID, isHide, dispitchData, registerData)
};
struct MapEditorProps {
    std::vector<MapEditorProps_0> Props;
    GamePropsData Convert() const;
    REFLECT(MapEditorProps, void, Props)
};

struct MapEditorTask_2 {
    int32_t ID = 0;
    bool isActive = true;
    std::string taskID = "KillSpecialNpc", arg1, arg2, description, tips;
    GameTaskData_2 Convert() const { return {ID, taskID, arg1, arg2, description, tips}; }
    REFLECT(MapEditorTask_2, void, ID, isActive, taskID, arg1, arg2, description, tips)
};
struct MapEditorTask_1 {
    std::vector<MapEditorTask_2> item;
    GameTaskData_1 Convert() const;
    REFLECT(MapEditorTask_1, void, item)
};
struct MapEditorTask_0 {
    std::vector<MapEditorTask_1> predicate{2}; // [0]: conditions to win, [1]: conditions to lose
    GameTaskData Convert() const;              // the result has both lists, even if `predicate` has fewer
    REFLECT(MapEditorTask_0, void, predicate)
};

struct MapEditorAiPointFunction {
    std::string functionName, functionArg1, functionArg2;
    REFLECT(MapEditorAiPointFunction, void, functionName, functionArg1, functionArg2)
};
struct MapEditorAIPoint {
    std::string pointVector;
    std::vector<MapEditorAiPointFunction> functions;
    GameAIData_2 Convert() const;
    REFLECT(MapEditorAIPoint, void, pointVector, functions)
};
struct MapEditorAiGood {
    std::string part, goodId = "Relax", color = "1_1_1_1";
    GameAiGoodData Convert() const { return {part, goodId, color}; }
    REFLECT(MapEditorAiGood, void, part, goodId, color)
};
std::vector<MapEditorAiGood> UsualGoods(); // default equipment, with an entry for each part of the body

struct MapEditorAI_1 {
    int32_t ID = 0;
    std::string inheritState = "Stay", dataID = "1", AiID = "Civilian_Man01", AiType = "Enemy", behaviorID,
                behaviorIndex = "1", sendEvents, recivedEvents, eventsRecivederIDs, triggerDistance;
    bool isTimeControl = false;
    double interval = 0;
    int32_t maxCount = 1;
    bool isRandom = true;
    double delay = 0;
    bool isActive = true;
    std::vector<PropsEventData> registerData;
    std::vector<MapEditorAIPoint> creatPoints, attackPoints, hidePoints, retreatPoints, patrolPoints;
    std::vector<MapEditorAiGood> goodData = UsualGoods();
    std::string killTime;
    bool isDead = false;
    std::string subType;
    bool isHide = false, isKey = false;
    std::string killQueue;
    GameAIData_1 Convert() const;
    REFLECT(MapEditorAI_1, void, ID, inheritState, dataID, AiID, AiType, behaviorID, behaviorIndex,
            sendEvents, recivedEvents, eventsRecivederIDs, triggerDistance, isTimeControl, interval, maxCount,
            isRandom, delay, isActive, registerData, creatPoints, attackPoints, hidePoints, retreatPoints,
            patrolPoints, goodData, killTime, isDead, subType, isHide, isKey, killQueue)
};
struct MapEditorAI_0 {
    std::vector<MapEditorAI_1> AiItem;
    GameAIData Convert() const;
    REFLECT(MapEditorAI_0, void, AiItem)
};

struct MapEditorPlayer {
    std::string playerPos = "0_0_0", playerTargetPos = "0_0_0", Llimit = "-50", Rlimit = "50", Ulimit = "-60",
                Dlimit = "30", playerDir = "0_0_0", playerTargetDir = "0_0_0";
    bool includeView = true, limiteRevert = false, dirPos = true;
    std::string enterAnim = "Relax", moveToSpeed = "2";
    PlayerMoveAnim playerMoveAnim = PlayerMoveAnim::Walk;
    bool canFireOnMove = false, isActive = true;
    std::vector<PropsEventData> registerData;
    std::string fovBackTime = "1";
    GamePlayerData Convert() const;
    REFLECT(MapEditorPlayer, void, playerPos, playerTargetPos, Llimit, Rlimit, Ulimit, Dlimit, playerDir,
            playerTargetDir, includeView, limiteRevert, dirPos, enterAnim, moveToSpeed, playerMoveAnim,
            canFireOnMove, isActive, registerData, fovBackTime)
};

struct MapEditorNodeData {
    int32_t ID = 0, nodeType = 0;
    std::string animatorKey, title, pos = "500_400"; // `pos`: place in the editor's window
    std::vector<int32_t> previousNode, nextNode;
    bool isActive = true, isTeachNode = false;
    std::string teachID;
    bool isMissionStart = false;
    std::string timeMax, discription, musicName;
    MapEditorPlayer playerInfo;
    MapEditorAI_0 AiInfo;
    MapEditorTask_0 taskInfo;
    MapEditorProps propsInfo;
    GameNodeData Convert() const;
    REFLECT(MapEditorNodeData, void, ID, nodeType, animatorKey, title, pos, previousNode, nextNode, isActive,
            isTeachNode, teachID, isMissionStart, timeMax, discription, musicName, playerInfo, AiInfo,
            taskInfo, propsInfo)
};

struct MapEditorData {
    std::string title, sceneName = "UIScene", discription, Comment, enterAnimator = "Enter", playerPos;
    std::vector<MapEditorNodeData> nodeData;
    std::string target;
    GameLevelData Convert(int32_t levelID) const;
    REFLECT(MapEditorData, void, title, sceneName, discription, Comment, enterAnimator, playerPos, nodeData,
            target)
};

} // namespace game::Older
