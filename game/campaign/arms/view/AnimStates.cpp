#include "game/campaign/arms/view/AnimStates.h"

#include <algorithm>

#include "engine/reflect/Json.h"
#include "game/core/Common.h"

#include <nlohmann/json.hpp>

namespace game {

namespace {

bool IsSame(std::string_view a, std::string_view b) {
    auto low = [](char letter) { return letter >= 'A' && letter <= 'Z' ? letter + ('a' - 'A') : letter; };
    return std::ranges::equal(a, b, {}, low, low);
}

RoleAnimType TypeNamed(std::string_view key) {
    for (const auto& [name, value] : DescribeEnum(RoleAnimType{}).Members())
        if (IsSame(name, key)) return static_cast<RoleAnimType>(value);
    return RoleAnimType::None;
}

void Read(const Json& json, AnimStateBase& state) {
    state.name = json.value("name", "");
    state.fullName = json.value("fullName", state.fullName);
    state.time = json.value("time", 0.);
    state.totalTime = json.value("totalTime", 0.);
    state.isLoop = json.value("isLoop", false);
}

AnimStateMachineInfo Machine(const Json& json) {
    AnimStateMachineInfo machine;
    Read(json, machine);
    machine.isSquenec = json.value("isSquenec", false);
    const Json states = json.value("animStateList", Json::object()),
               below = json.value("animStateMachineList", Json::object());
    for (const auto& [name, state] : states.items()) {
        AnimStateInfo& info = machine.animStateList[name];
        info.fullName = name;
        Read(state, info);
    }
    for (const Json& each : below) machine.animStateMachineList.push_back(Machine(each));
    return machine;
}

} // namespace

AnimStateSets ReadAnimStates(std::string_view text) {
    AnimStateSets sets;
    const Json root = ParseJson(text);
    for (const auto& [key, machine] : root.items()) {
        const RoleAnimType type = TypeNamed(key);
        if (std::ranges::find(sets, type, &AnimStateSets::value_type::first) == sets.end())
            sets.emplace_back(type, Machine(machine));
    }
    return sets;
}

const AnimStateBase* AnimStateMachineInfo::GetStateInfo(const std::string& state) {
    if (auto found = animStateList.find(state); found != animStateList.end()) {
        found->second.totalTime = std::max(found->second.totalTime, totalTime);
        return &found->second;
    }
    for (AnimStateMachineInfo& machine : animStateMachineList)
        if (auto found = machine.animStateList.find(state); found != machine.animStateList.end()) {
            found->second.totalTime = machine.totalTime;
            return &found->second;
        }
    return nullptr;
}

} // namespace game
