// An event of a prop, and what somebody does then, each by its chance.
#pragma once

#include <string>
#include <vector>

#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game {

struct PropsEventArgs {
    std::string ID;
    float rate = 1;
    int32_t count = 1;
    std::string arg1, arg2;
    REFLECT(PropsEventArgs, void, ID, rate, count, arg1, arg2)
};

struct PropsEvent {
    std::string ID, arg1, arg2;
    int32_t count = -1; // that it can still happen; -1: always
    std::vector<PropsEventArgs> eventArgs;
    REFLECT(PropsEvent, void, ID, arg1, arg2, count, eventArgs)
};

} // namespace game
