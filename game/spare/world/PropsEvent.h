// An event of a prop or a character in a level of the older format (GameLevelData.h), and the actions that it
// triggers, each with its probability.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/spare/world/GameLevelData.h"

namespace game::Older {

struct PropsEventArgs {
    std::string ID;
    float rate = 1; // probability, 0 to 1
    int32_t count = 1;
    std::string arg1, arg2;

    explicit PropsEventArgs(std::string id) : ID(std::move(id)) {}
    explicit PropsEventArgs(const GamePropsData_3& data);
};

struct PropsEvent {
    std::string ID, arg1, arg2;
    int32_t count = 0; // how often it can still happen; -1 = unlimited
    std::vector<PropsEventArgs> eventArgs;

    explicit PropsEvent(const GamePropsData_2& data);
    PropsEvent(std::string key, const std::vector<std::pair<std::string, std::string>>& actions);
};

} // namespace game::Older
