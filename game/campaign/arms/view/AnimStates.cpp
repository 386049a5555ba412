#include "game/campaign/arms/view/AnimStates.h"

#include <algorithm>

#include "engine/reflect/Json.h"
#include "game/core/Common.h"

#include <nlohmann/json.hpp>

namespace game {

namespace {

bool IsSameIgnoringCase(std::string_view a, std::string_view b) {
    auto toLower = [](char letter) { return letter >= 'A' && letter <= 'Z' ? letter + ('a' - 'A') : letter; };
    return std::ranges::equal(a, b, {}, toLower, toLower);
}

RoleAnimType FindAnimType(std::string_view typeName) {
    for (const auto& [name, value] : DescribeEnum(RoleAnimType{}).Members())
        if (IsSameIgnoringCase(name, typeName)) return static_cast<RoleAnimType>(value);
    return RoleAnimType::None;
}

void ReadStateBase(const Json& json, AnimStateBase& state) {
    state.name = json.value("name", "");
    state.fullName = json.value("fullName", state.fullName);
    state.time = json.value("time", 0.);
    state.totalTime = json.value("totalTime", 0.);
    state.isLoop = json.value("isLoop", false);
}

AnimStateMachineInfo ReadMachine(const Json& json) {
    AnimStateMachineInfo machine;
    ReadStateBase(json, machine);
    machine.isSquenec = json.value("isSquenec", false);
    const Json states = json.value("animStateList", Json::object()),
               innerMachines = json.value("animStateMachineList", Json::object());
    for (const auto& [name, state] : states.items()) {
        AnimStateInfo& stateInfo = machine.animStateList[name];
        stateInfo.fullName = name;
        ReadStateBase(state, stateInfo);
    }
    for (const Json& each : innerMachines) machine.animStateMachineList.push_back(ReadMachine(each));
    return machine;
}

} // namespace

AnimStateSets ReadAnimStates(std::string_view text) {
    AnimStateSets stateSets;
    const Json machinesByType = ParseJson(text);
    for (const auto& [typeName, machine] : machinesByType.items()) {
        const RoleAnimType type = FindAnimType(typeName);
        if (std::ranges::find(stateSets, type, &AnimStateSets::value_type::first) == stateSets.end())
            stateSets.emplace_back(type, ReadMachine(machine));
    }
    return stateSets;
}

const AnimStateBase* AnimStateMachineInfo::GetStateInfo(const std::string& fullName) {
    if (auto found = animStateList.find(fullName); found != animStateList.end()) {
        found->second.totalTime = std::max(found->second.totalTime, totalTime);
        return &found->second;
    }
    for (AnimStateMachineInfo& innerMachine : animStateMachineList)
        if (auto found = innerMachine.animStateList.find(fullName);
            found != innerMachine.animStateList.end()) {
            found->second.totalTime = innerMachine.totalTime;
            return &found->second;
        }
    return nullptr;
}

} // namespace game
