#include "game/online/activities/ConfigService.h"

#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "game/core/GameDebug.h"
#include "game/http/ServerCall.h"
#include "game/online/phone/Platform.h"

namespace game {

void ConfigService::GetConfig(E_ConfigType id, std::function<void(bool, const nlohmann::json&)> callback,
                              std::function<void()> onFail) {
    if (auto found = mConfigs.find(id); found != mConfigs.end()) {
        if (callback) callback(found->second.IsOpen, found->second.param);
        return;
    }
    auto onAnswer = [=, this](const ServerAnswer& answer) {
        if (!answer.ok) {
            GameDebug::Log(FormatText("ConfigService GetConfig[{0}] Error:{1}", id, ForLog(answer.message)));
            if (onFail) onFail();
            return;
        }
        const auto& data = answer.data;
        if (!data.is_object() || !data.contains("open") || !data["open"].is_boolean() ||
            !data.contains("param") || !data["param"].is_string())
            return Log::Error("the server's switch " + std::to_string(static_cast<int>(id)) +
                              " can't be read");
        ConfigClass& config = mConfigs[id];
        config.IsOpen = data["open"];
        config.param = nlohmann::json::parse(data["param"].get<std::string>(), nullptr, false);
        if (config.param.is_discarded()) config.param = {};
        GameDebug::Log(FormatText("ConfigService GetConfig[{0}] Return, isOpen={1} param={2}", id,
                                  config.IsOpen, ForLog(config.param.dump())));
        if (callback) callback(config.IsOpen, config.param);
    };
    ServerCall::Get("api/v1/activity/config",
                    {{"playerId", ServerCall::PlayerId()},
                     {"channel", std::to_string(Platform::ChannelID)},
                     {"activity", std::to_string(static_cast<int>(id))}},
                    onAnswer);
}

} // namespace game
