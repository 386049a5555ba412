// The device, as the phone describes it, and what servers know this game by.
#pragma once

#include <string>

#include "engine/reflect/Type.h"

namespace game {

struct Platform {
    std::string model = "huawei p30", osVersion = "10", region = "CN"; // until the phone says better
    REFLECT(Platform, void, model, osVersion, region)

    static constexpr int GameID = 101, ChannelID = 3;
    std::string UserID; // the player's, once there is one
};

} // namespace game
