// A level in the older format (GameLevelData.h), converted for playing:
//
//     if (auto level = Older::GetLevelData(100101)) …; // reads the built-in text "LevelData/100101"
//
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "game/core/Common.h"
#include "game/core/Registry.h"
#include "game/data/levels/LevelInfo.h"
#include "game/spare/data/AIModelID.h"
#include "game/spare/world/PropsEvent.h"

namespace game {
class AIBase;
}

namespace game::Older {

REFLECT_ENUM(InHeritState, New, Stay, Modify, Delete)
REFLECT_ENUM(PartType, None, Head, RightHand, LeftHand, Back, RealBack, Body, Face)

// ---- Points ----
class GamePointFuncition { // an action of a character at a point; none exists yet
  public:
    virtual ~GamePointFuncition() = default;
    Ref<AIBase> AI;
    bool IsComplete = false;
    GamePointFuncition& SetAI(Ref<AIBase> ai) {
        AI = ai;
        return *this;
    }
    virtual void Invoke(const std::string& arg1, const std::string& arg2) = 0;
};
using PointActions = Registry<GamePointFuncition>;

struct GameTaskAiPointFunctionInfo {
    std::shared_ptr<GamePointFuncition> function; // null if it is unknown
    std::string functionArg1, functronArg2;
};
struct GameTaskAiPointInfo {
    Matrix4 pos; // rows: position, angles and scale
    PositionState positionState{};
    std::vector<GameTaskAiPointFunctionInfo> functions;
    GameTaskAiPointInfo(const std::string& pointVector, const std::vector<GameAIDate_3>& actions);
};
struct PositionInfoRecorder {
    std::vector<GameTaskAiPointInfo> attackPositionInfos, hidePositionInfos, evacuatePositionInfos;
    void Clear() { *this = {}; }
};

// ---- Characters and props ----
struct GameTaskAiGoodInfo {
    PartType partType{};
    std::string partID = "Relax";
    Color color{1, 1, 1, 1};
    explicit GameTaskAiGoodInfo(int part) : partType(static_cast<PartType>(part)) {}
    GameTaskAiGoodInfo(PartType part, std::string id) : partType(part), partID(std::move(id)) {}
    explicit GameTaskAiGoodInfo(const GameAiGoodData& data);
};
struct GameTaskAIInfo {
    int32_t ID, dataID;
    bool isKey, isTimeControl;
    float interval;
    int32_t maxCount;
    InHeritState inheritState;
    AIModelID modelID;
    std::string behaviorIndex, sendEvents, recivedEvents, eventsRecivederIDs, triggerDistance;
    bool isRandom;
    float delay;
    game::AIType AiType;
    AISubType subType;
    bool isHide;
    float killTime;
    std::string killQueue;
    bool isDead;
    std::vector<PropsEvent> registerEvent;
    std::vector<GameTaskAiPointInfo> creatPoints, attackPoints, hidePoints, retreatPoints, patroPoints;
    std::vector<GameTaskAiGoodInfo> goodInfo;
    explicit GameTaskAIInfo(const GameAIData_1& data);
};
struct GameTaskPlayerInfo {
    Vector3 pos, dir, targetPos, targetDir;
    float Llimit, Rlimit, Ulimit, Dlimit;
    bool includeView, limiteRevert;
    std::string enterAnim, moveToSpeed;
    PlayerMoveAnim playerMoveAnim;
    bool canFireOnMove;
    std::string fovBackTime;
    bool isActive;
    std::vector<PropsEvent> registerEvent;
    explicit GameTaskPlayerInfo(const GamePlayerData& data);
};
struct PropsInfoItem {
    int32_t ID;
    std::string name; // the kind of prop
    InHeritState inHeristate;
    Vector3 pos, dir;
    std::string arg1, arg2, arg3;
    int32_t groupID, creatParentID; // -1 = none
    PropsCreatState creatState;
    bool isHide;
    std::vector<PropsEvent> disptchEvent, registerEvent;
    explicit PropsInfoItem(const GamePropsData_1& data);
};

// ---- Conditions to win and to lose ----
class GameTaskInfo { // a condition; none exists yet
  public:
    virtual ~GameTaskInfo() = default;
    int32_t ID = 0;
    std::string arg1, arg2, description, tips;
    virtual void Init(const GameTaskData_2& data);
    virtual bool IsReachPredicate() = 0;
    virtual bool isPreReach() = 0; // whether it is about to be reached
};
using TaskConditions = Registry<GameTaskInfo>; // by `taskID`

struct GameTaskTaskPredicate {
    std::vector<std::shared_ptr<GameTaskInfo>> cells; // the conditions
    bool areAllUnknown = false;                       // conditions are listed, but all are unknown
    explicit GameTaskTaskPredicate(const std::vector<GameTaskData_2>& items);
};

// ---- The level ----
class GameNodeEvent {
  public:
    explicit GameNodeEvent(const GameNodeData& data);

    const GameNodeData m_data;
    // Time limit in seconds; -1 = unlimited, 0 = not set, because the mission doesn't begin in this node.
    const float timeMax;
    std::vector<GameNodeEvent*> nextTask, previousTask; // always empty: nothing fills them
    std::vector<GameTaskAIInfo> aiInfo;
    std::array<GameTaskTaskPredicate, 2> taskInfo; // conditions to win, and to lose
    GameTaskPlayerInfo playerInfo;
    std::vector<PropsInfoItem> propsInfo;

    bool IsSuccess() const;
    // Returns whether exactly one condition is about to be met. The others may be met or unmet.
    bool isPreSuccess() const;
    std::shared_ptr<GameTaskInfo> IsFail() const; // the condition that was met, or null
    bool isTailNode() const { return nextTask.empty(); }
};

class GameLevelInfo {
  public:
    explicit GameLevelInfo(const GameLevelData& data);
    int32_t levelID;
    std::string title, target;
    SceneName sceneName;
    std::string discription, enterAnimator;
    Vector3 pos, dir;
    std::vector<std::unique_ptr<GameNodeEvent>> nodes;
};

std::unique_ptr<GameLevelInfo> GetLevelData(int levelID); // null if there is no such text

} // namespace game::Older
