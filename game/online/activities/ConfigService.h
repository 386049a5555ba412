// What the server switches on and off. Until it is asked, everything is as without an answer.
#pragma once

#include <functional>

#include <nlohmann/json_fwd.hpp>

#include "game/core/Singleton.h"

namespace game {

REFLECT_ENUM(E_ConfigType, RedeemEnable = 1, PVPVersion, CommunityForum)

class ConfigService : public Singleton<ConfigService> {
  public:
    void GetConfig(E_ConfigType, std::function<void(bool isOpen, const nlohmann::json& param)>,
                   std::function<void()> fail) {
        fail();
    }
};

} // namespace game
