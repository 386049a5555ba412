// What the server switches on and off.
#pragma once

#include <functional>
#include <map>

#include <nlohmann/json.hpp>

#include "game/core/Singleton.h"

namespace game {

REFLECT_ENUM(E_ConfigType, RedeemEnable = 1, PVPVersion, CommunityForum)

class ConfigService : public Singleton<ConfigService> {
  public:
    // One of the two is called, unless the server's answer makes no sense. What it has answered holds for the
    // run; until then everything is as without an answer.
    void GetConfig(E_ConfigType id, std::function<void(bool isOpen, const nlohmann::json& param)> callback,
                   std::function<void()> fail);

  private:
    struct ConfigClass {
        bool IsOpen = false;
        nlohmann::json param;
    };
    std::map<E_ConfigType, ConfigClass> mConfigs;
};

} // namespace game
