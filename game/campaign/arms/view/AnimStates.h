// How long each state of an animator lasts. A file beside the animator contains this for each `RoleAnimType`:
//
//     { "Reload": { "totalTime": 1.6, "animStateList": { "Base.Reload": { "totalTime": 1.2 } } } }
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(RoleAnimType, None, Idle, Shot, Reload_Idle, Reload_Fire, Reload, Draw, DrawWait, DrawBreak, Die,
             Hit, Impact, DrawShake, Shot_LastArrow, TakeOutWeapon, Skill, PutDown, FightMove, Jump_Enter,
             player_Enter, player_Enter_R2, Run_Enter, Look_walk, Wall_Enter, Rope_Enter, Enter, Speical)

struct AnimStateBase {
    std::string name, fullName; // `fullName` is its name in the animator, such as "Base.Reload"
    double time = 0;            // length of its clip
    double totalTime = 0;       // seconds that the state lasts
    bool isLoop = false;
};

struct AnimStateInfo : AnimStateBase {};

struct AnimStateMachineInfo : AnimStateBase {
    bool isSquenec = false;
    std::map<std::string, AnimStateInfo> animStateList; // by full name
    std::vector<AnimStateMachineInfo> animStateMachineList;

    // Returns the state, or null. Also changes its `totalTime`: raises it to the `totalTime` of this machine
    // or, if the state belongs to an inner machine, replaces it with the `totalTime` of the inner machine.
    const AnimStateBase* GetStateInfo(const std::string& fullName);
};

// In the order of the file. Only the first entry of each type counts; unknown types are `None`. Throws
// std::runtime_error if the text isn't JSON.
using AnimStateSets = std::vector<std::pair<RoleAnimType, AnimStateMachineInfo>>;
AnimStateSets ReadAnimStates(std::string_view text);

} // namespace game
