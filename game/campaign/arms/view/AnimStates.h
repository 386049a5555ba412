// How long each state of an animator is held. A file beside the animator says so, by what somebody does:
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
    std::string name, fullName; // `fullName` is the animator's: "Base.Reload"
    double time = 0;            // of its clip
    double totalTime = 0;       // seconds that it is held
    bool isLoop = false;
};

struct AnimStateInfo : AnimStateBase {};

struct AnimStateMachineInfo : AnimStateBase {
    bool isSquenec = false;
    std::map<std::string, AnimStateInfo> animStateList; // by full name
    std::vector<AnimStateMachineInfo> animStateMachineList;

    // Its own state is held at least as long as the machine, one of a machine below it exactly as long as
    // that one. None when neither has it.
    const AnimStateBase* GetStateInfo(const std::string& fullName);
};

// In the order of the file; the first of a kind counts, and unknown kinds are `None`. Throws
// std::runtime_error for what is no JSON.
using AnimStateSets = std::vector<std::pair<RoleAnimType, AnimStateMachineInfo>>;
AnimStateSets ReadAnimStates(std::string_view text);

} // namespace game
