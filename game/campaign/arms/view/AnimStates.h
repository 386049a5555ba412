// How long each state of an animator lasts. This is in a file beside the animator, sorted by `RoleAnimType`:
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

    // Returns the state with its duration, or null. A state of this machine lasts at least as long as the
    // machine; a state of a machine in `animStateMachineList` lasts exactly as long as that machine.
    const AnimStateBase* GetStateInfo(const std::string& fullName);
};

// In the order of the file. Only the first entry of each type counts; unknown types are `None`. Throws
// std::runtime_error if the text isn't JSON.
using AnimStateSets = std::vector<std::pair<RoleAnimType, AnimStateMachineInfo>>;
AnimStateSets ReadAnimStates(std::string_view text);

} // namespace game
