// Records that level tools store beside a level: props, animations and deaths.
#pragma once

#include <string>
#include <vector>

#include "game/core/FormatText.h"
#include "game/data/levels/LevelInfo.h"

namespace game {

REFLECT_ENUM(DieSendEventType, PlayAnim, SwtchBehavior, DOAction)
enum class AIDieWayType : int32_t { None, AIFallDie }; // `None` is written as "NULL"
REFLECT_ENUM(TaskTipType, None, Number)

struct DieSendEventItem {
    std::string UID;
    DieSendEventType EventType{};
    std::string animType, animName;
    ActionName actionName{};
    Texts param;
    REFLECT(DieSendEventItem, void, UID, EventType, animType, animName, actionName, param)
};

struct PropItem {
    int32_t nodeID = 0, ID = 0;
    int32_t propModel = 0; // the kind of prop
    std::string soundRadius, damageRadius, createPoint, createDir, soundParameter, parameter1;
    NodeHandle nodeHandle{};
    std::string propColor; // "1_0_0_1" is red; four zeros = white
    REFLECT(PropItem, void, nodeID, ID, propModel, soundRadius, damageRadius, createPoint, createDir,
            soundParameter, parameter1, nodeHandle, propColor)
};

// `T` is the enum of the animations that the actor can play.
template <class T>
struct AnimItem {
    T animType{};
    bool isRandom = false;
    std::string param1, param2, param3;
    int32_t audioParam = 96; // an `AudioName`; 96 = none
    std::string animName;
    int32_t animID = 0;
    std::string Anim() const { return animName.empty() ? ToText(animType) : animName; }
    REFLECT(AnimItem, void, animType, isRandom, param1, param2, param3, audioParam, animName, animID)
};

} // namespace game
