// Describes one mission: its scene and light and, for each node, where the hunter stands and which animals
// come on which routes. The files are "Hunt/leveldata/{mission}.json". Their keys are the names of the
// fields.
//
// Positions, directions and pairs of numbers are texts, joined by "_". The hunt plays the nodes in order, one
// in each round. It uses few of the fields. The others are for campaign battles (`game/campaign/`), or for
// nothing: they are kept so that older files stay readable.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "game/core/Common.h"
#include "game/core/SceneName.h"
#include "game/data/levels/LevelEnums.h"

namespace game {

enum class WinName : int32_t;
using Texts = std::vector<std::string>;

// A text that some files write as a number or a boolean.
struct LooseText {
    std::string text;
};

struct PlayerMoveItem {
    std::string pointData, pointDir;
    PlayerMoveAnim moveAnim{};
    std::string moveSpeed;
    MoveEase ease{};
    REFLECT(PlayerMoveItem, void, pointData, pointDir, moveAnim, moveSpeed, ease)
};

struct CameraMoveItem {
    std::string pointData, pointDir;
    bool isForword = false;
    std::string moveTime;
    MoveEase ease{};
    REFLECT(CameraMoveItem, void, pointData, pointDir, isForword, moveTime, ease)
};

// The hunter in a node.
struct PlayerInfo {
    int32_t nodeID = 0;
    bool useLastNode = false; // the hunter stays where they were in the previous node
    PlayerModel playerModel{};
    std::string createPoint, createDir; // createDir: exactly three angles
    PlayerEnterAnim playerEnterAnim{};
    std::string horLimit, verLimit; // how far the aim may turn from createDir: "-60_60"
    NodeQueue nodeQueue{};          // PlayEnterAnim: the rifle stays hidden at first
    bool startCGPlayOnce = false, endCGPlayOnce = false;
    std::string CGAnimatorName, QTEAnimatorName, aIModel, EndCGName;
    double EndDelay = 0; // seconds before the next round, or before the end
    bool InitNPCAfterCG = false;
    std::vector<PlayerMoveItem> playerMoveItems;
    std::vector<CameraMoveItem> cameraMoveItems;
    WinName uiName{};
    bool isMoveFire = false;
    E_BattleStartTimelineName BattleStartTimelineName{}; // played before the hunt begins
    std::string BattleStartTimelineAnimStartPos, BattleStartTimelineAnimStartDir;
    REFLECT(PlayerInfo, void, nodeID, useLastNode, playerModel, createPoint, createDir, playerEnterAnim,
            horLimit, verLimit, nodeQueue, startCGPlayOnce, endCGPlayOnce, CGAnimatorName, QTEAnimatorName,
            aIModel, EndCGName, EndDelay, InitNPCAfterCG, playerMoveItems, cameraMoveItems, uiName,
            isMoveFire, BattleStartTimelineName, BattleStartTimelineAnimStartPos,
            BattleStartTimelineAnimStartDir)
};

struct TaskItem {
    TaskID taskName{};
    TaskType taskType{};
    std::string param1, param2, param3, taskDescrip, taskTips;
    bool isGlobalTask = false;
    REFLECT(TaskItem, void, taskName, taskType, param1, param2, param3, taskDescrip, taskTips, isGlobalTask)
};

struct TaskInfo {
    int32_t nodeID = 0;
    std::vector<TaskItem> taskSuccessList, taskFaildList, taskBranchList;
    REFLECT(TaskInfo, void, nodeID, taskSuccessList, taskFaildList, taskBranchList)
};

struct UnLoadNPCItem {
    int32_t uid = 0;
    std::string unloadPoint;
    bool isDriverGod = false;
    int32_t btAfterUnloadID = 0, pointIndex = 0;
    REFLECT(UnLoadNPCItem, void, uid, unloadPoint, isDriverGod, btAfterUnloadID, pointIndex)
};

struct NPCReciver {
    int32_t UID = 0;
    std::string anim;
    bool animLoop = false;
    std::string animPlayTime;
    REFLECT(NPCReciver, void, UID, anim, animLoop, animPlayTime)
};

// An action of an animal at a point, or at its death.
struct PointEvent {
    bool ignorePause = false;
    EventType evenType{};
    std::string AnimType, AnimName;
    bool faceToAI = false;
    int32_t faceToAIId = 0;
    std::string AnimTime;
    bool NPCInteractReverse = false;
    NPCInteractType InteractType{};
    std::string NPCInteractAnim;
    bool NPCInteractAnimLoop = false;
    std::string animPlayTime;
    std::vector<NPCReciver> npcRecivers;
    ActionName actionName{};
    PointEventEnum pointEventEnum{};
    Texts param;
    int32_t audioName = 96; // ID of a sound; 96 = none
    std::string idleAnimName;
    bool controlOther = false;
    int32_t otherId = 0;
    std::string patrolAnimMove;
    bool IsComplete = false;
    REFLECT(PointEvent, void, ignorePause, evenType, AnimType, AnimName, faceToAI, faceToAIId, AnimTime,
            NPCInteractReverse, InteractType, NPCInteractAnim, NPCInteractAnimLoop, animPlayTime, npcRecivers,
            actionName, pointEventEnum, param, audioName, idleAnimName, controlOther, otherId, patrolAnimMove,
            IsComplete)
};

struct AddHeadProp {
    std::string headProp, headColor;
    REFLECT(AddHeadProp, void, headProp, headColor)
};
struct AddFaceProp {
    std::string faceProp, faceColor;
    REFLECT(AddFaceProp, void, faceProp, faceColor)
};
struct AddLeftHandProp {
    std::string leftHandProp, leftHandColor, leftParam;
    REFLECT(AddLeftHandProp, void, leftHandProp, leftHandColor, leftParam)
};
struct AddRightHandProp {
    std::string rightHandProp, rightHandColor, rightParam;
    REFLECT(AddRightHandProp, void, rightHandProp, rightHandColor, rightParam)
};
struct AddBackProp {
    std::string backProp, backColor;
    REFLECT(AddBackProp, void, backProp, backColor)
};
struct AddRealBackProp {
    std::string realBackProp, realBackColor;
    REFLECT(AddRealBackProp, void, realBackProp, realBackColor)
};

namespace GameData { // because `game::AIInfo` is another class

// An animal.
struct AIItem {
    int32_t nodeID = 0;
    int32_t UID = 0; // unique in the level
    int32_t ID = 0;  // the species, as in `HuntingPrey`
    bool isKey = false, aiUseRayCollisions = false, isBoss = false, isSummoner = false, isBeSummoner = false,
         isDieWarning = false, isDieSendEvent = false;
    std::vector<PointEvent> dieSendEventItems;
    int32_t scenePointIndex = 0;
    std::vector<int32_t> beSummonerUIDs;
    bool isHpBoss = false;
    AIType camp{};
    bool friendCanShot = false;
    CampIndex campIndex = CampIndex::A, targetCampIndexs = CampIndex::A;
    AISubType type{}; // always NoneAI for the hunt's animals
    int32_t model = 0;
    std::string defaultBT, killQueue;
    bool isMeleeAttacker = false;
    std::string stopDistance, killTime, callHelpTime;
    int32_t HP = 0; // hit points come from the prey's table row
    bool isTTT = false;
    std::string delayCreate;
    int32_t delayCreateCount = 0, maxExistCount = 0;
    bool throwGrenade = false;
    GrenadeName grenade{};
    double grenadeDelay = 0;
    std::string throwTargetPoint, mark;
    bool isSpecialModel = false; // `specialModel` names the animal's look
    bool ignorePuppet = false, isUnFreeParent = false;
    std::string ordinaryModel, specialModel;
    bool isInvincible = false;
    Texts PathName; // the routes it may take; a random one is chosen for each match
    std::string createPoint, createDir;
    Texts patrolPoint, fleePoint, attackPoint, hidePoint;
    bool isVehicle = false, isDriver = false, isTakeOutWeapon = false;
    std::vector<UnLoadNPCItem> unLoadNPCItems;
    std::vector<std::vector<PointEvent>> pointEvents;
    std::string PresetsFleePointID;
    bool isCollisionExplosionGod = false, weaponOnLeftHand = false, CarDieCanFly = false;
    std::string headProp, headColor;
    std::vector<AddHeadProp> AddHeadProps;
    std::string faceProp, faceColor;
    std::vector<AddFaceProp> AddFaceProps;
    std::string leftHandProp, leftHandColor, leftParam;
    std::vector<AddLeftHandProp> AddLeftHandProps;
    std::string rightHandProp, rightHandColor, rightParam;
    std::vector<AddRightHandProp> AddRightHandProps;
    std::string backProp, backColor;
    std::vector<AddBackProp> AddBackProps;
    std::string realBackProp, realBackColor;
    std::vector<AddRealBackProp> AddRealBackProps;
    Texts texture2Ds;
    game::NodeHandle NodeHandle{}; // what happens to the animal in the next node
    std::string defaultBTParams;
    bool isPauseBT = false, isDriverGod = false, isPassengerGod = false;
    LooseText delayBron, delayBronMax;
    REFLECT(AIItem, void, nodeID, UID, ID, isKey, aiUseRayCollisions, isBoss, isSummoner, isBeSummoner,
            isDieWarning, isDieSendEvent, dieSendEventItems, scenePointIndex, beSummonerUIDs, isHpBoss, camp,
            friendCanShot, campIndex, targetCampIndexs, type, model, defaultBT, killQueue, isMeleeAttacker,
            stopDistance, killTime, callHelpTime, HP, isTTT, delayCreate, delayCreateCount, maxExistCount,
            throwGrenade, grenade, grenadeDelay, throwTargetPoint, mark, isSpecialModel, ignorePuppet,
            isUnFreeParent, ordinaryModel, specialModel, isInvincible, PathName, createPoint, createDir,
            patrolPoint, fleePoint, attackPoint, hidePoint, isVehicle, isDriver, isTakeOutWeapon,
            unLoadNPCItems, pointEvents, PresetsFleePointID, isCollisionExplosionGod, weaponOnLeftHand,
            CarDieCanFly, headProp, headColor, AddHeadProps, faceProp, faceColor, AddFaceProps, leftHandProp,
            leftHandColor, leftParam, AddLeftHandProps, rightHandProp, rightHandColor, rightParam,
            AddRightHandProps, backProp, backColor, AddBackProps, realBackProp, realBackColor,
            AddRealBackProps, texture2Ds, NodeHandle, defaultBTParams, isPauseBT, isDriverGod, isPassengerGod,
            delayBron, delayBronMax)
};

struct AIInfo {
    int32_t nodeID = 0;
    std::vector<AIItem> aiItems;
    REFLECT(AIInfo, void, nodeID, aiItems)
};

} // namespace GameData

class NodeInfo {
  public:
    int32_t nodeID = 0; // its index in the list
    bool isTeach = false;
    std::string teachID;
    bool isTimeTick = false;
    std::string timeTick;
    BGMusic bGMusic{};
    NodeType nodeType{};
    std::string nodeTitle, nodeDescrip;
    bool reserveThePreviousNodeInfo = false, isGlobalMute = false, KOTimeLine = false,
         SniperKOTimeLine1 = false, SniperKOTimeLine2 = false, SniperKOTimeLine3 = false,
         SniperKOTimeLine4 = false, isFalling = false;
    std::string HorizontalOffset;
    bool isOpenWindPower = false;
    int32_t windPowerValue = 0, windRangeMinValue = 50;
    // The sun's position; only that of the first node is used. Empty or "0_0_0" switches the sun off. If the
    // key is missing, the sun stays as it is in the scene.
    std::string sunPos = kSunOfScene;
    static constexpr const char* kSunOfScene = "scene";
    std::string Magnification = "1";
    bool closeLightstrip = false;
    EnvironmentMusic environmentMusic{};
    PlayerInfo playerInfo;
    TaskInfo taskInfo;
    GameData::AIInfo aiInfo;
    bool afterCGProp = false;
    REFLECT(NodeInfo, void, nodeID, isTeach, teachID, isTimeTick, timeTick, bGMusic, nodeType, nodeTitle,
            nodeDescrip, reserveThePreviousNodeInfo, isGlobalMute, KOTimeLine, SniperKOTimeLine1,
            SniperKOTimeLine2, SniperKOTimeLine3, SniperKOTimeLine4, isFalling, HorizontalOffset,
            isOpenWindPower, windPowerValue, windRangeMinValue, sunPos, Magnification, closeLightstrip,
            environmentMusic, playerInfo, taskInfo, aiInfo, afterCGProp)
};

struct StoryInfo {
    bool isStoryOnLevelStart = false;
    SceneName storyStartSceneName{};
    int32_t levelStartStoryID = 0;
    bool isStoryOnLevelEnd = false;
    SceneName storyEndSceneName{};
    int32_t levelEndStoryID = 0;
    REFLECT(StoryInfo, void, isStoryOnLevelStart, storyStartSceneName, levelStartStoryID, isStoryOnLevelEnd,
            storyEndSceneName, levelEndStoryID)
};

REFLECT_ENUM(PositionState, UnUsed, WillUsed, Used)
struct AIPointInfo {
    Vector3 pos{0};
    PositionState positionState{};
};

class LevelInfo {
  public:
    uint32_t ID = 0; // the mission's ID
    std::string title, target, description;
    SceneName sceneName{};
    bool isKOTimeLine = false; // leaving the battle shows the scene SceneKO first
    bool DisabledNanoArmor = false;
    StoryInfo storyInfo;
    std::vector<NodeInfo> nodeInfos;
    SceneAtmosphere sceneAtmosphere{};
    Texts PointItems;
    GameData::AIInfo AtmosphereAiInfo;
    REFLECT(LevelInfo, void, ID, title, target, description, sceneName, isKOTimeLine, DisabledNanoArmor,
            storyInfo, nodeInfos, sceneAtmosphere, PointItems, AtmosphereAiInfo)

    const std::vector<AIPointInfo>& FleePointItems(); // from PointItems

    // Returns null if a value doesn't have the type of its key. `errorText` then tells where: "12:
    // nodeInfos[0].timeTick: …". Unknown keys are ignored.
    static std::shared_ptr<LevelInfo> Read(std::string_view text, std::string& errorText);

  private:
    std::vector<AIPointInfo> fleePointItems; // the points of `PointItems`; empty before `FleePointItems`
};

} // namespace game

template <>
struct engine::TypeMaker<game::LooseText> {
    static Type Make() {
        static const TextAccess textAccess{
            [](void* field, std::string_view text) {
                static_cast<game::LooseText*>(field)->text = text;
                return true;
            },
            [](const void* field) { return static_cast<const game::LooseText*>(field)->text; },
        };
        Type type = BasicType<game::LooseText>(Type::Kind::Written, "text");
        type.text = &textAccess;
        return type;
    }
};
