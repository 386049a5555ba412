// Feature switches of the server.
#pragma once

#include <functional>
#include <map>

#include <nlohmann/json.hpp>

#include "game/core/Singleton.h"

namespace game {

REFLECT_ENUM(E_ConfigType, RedeemEnable = 1, PVPVersion, CommunityForum)

class ConfigService : public Singleton<ConfigService> {
  public:
    // Calls `callback` with the server's answer, or `onFail` if there is none; neither if the answer is
    // invalid. Valid answers are cached for the rest of the run.
    void GetConfig(E_ConfigType id, std::function<void(bool isOpen, const nlohmann::json& param)> callback,
                   std::function<void()> onFail);

  private:
    struct ConfigClass {
        bool IsOpen = false;
        nlohmann::json param;
    };
    std::map<E_ConfigType, ConfigClass> mConfigs; // valid answers so far
};

} // namespace game
