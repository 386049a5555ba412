#include "game/spare/online/VersionLimit.h"

#include <algorithm>

#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/online/activities/ConfigService.h"

namespace game {

// The server's answer is {"pve_low_ver": 140, "pve_limit": [143, 145]}, with versions as in `VersionToInt`.
void VersionLimit::RequestConfig() {
    if (afterGetVersionConfig) return;
    ConfigService::Instance().GetConfig(
        E_ConfigType::PVPVersion,
        [this](bool, const nlohmann::json& versionConfig) {
            GameDebug::Log("获取到的config信息" + versionConfig.dump());
            const bool isValid = versionConfig.is_object() &&
                                 versionConfig.value("pve_low_ver", nlohmann::json()).is_number() &&
                                 versionConfig.value("pve_limit", nlohmann::json()).is_array();
            if (!isValid) return;
            const int version = Util::VersionToInt();
            const auto& blockedVersions = versionConfig["pve_limit"];
            const bool isOld = versionConfig["pve_low_ver"] >= version,
                       isBlocked = std::find(blockedVersions.begin(), blockedVersions.end(), version) !=
                                   blockedVersions.end();
            GameDebug::Log(isOld ? "版本小" : isBlocked ? "版本限制" : "可以玩");
            currentVersionLimit = isOld || isBlocked;
            afterGetVersionConfig = true;
        },
        [] { GameDebug::Log("请求失败"); });
}

} // namespace game
