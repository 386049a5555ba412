// Base class of services that send "topics": requests by name, such as "RedeemCodeZellik/HD_Redeem". They
// never reach a server: `StartTopic` always reports, in a later frame, that there is no answer. To reach the
// server, use `ServerCall`.
#pragma once

#include <functional>
#include <map>
#include <string>

#include <nlohmann/json.hpp>

#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "game/core/FormatText.h"
#include "game/core/Singleton.h"
#include "game/online/phone/SDKManager.h"

namespace game {

template <class T>
class Service : public Singleton<T> {
  public:
    static constexpr const char *KEY_ERROR = "Error", *KEY_Result = "Result", *ErrNetworkFailed = "1";
    using Json = nlohmann::ordered_json;
    using Reply = std::function<void(const Json&)>; // null = no answer, or an invalid one

    const std::string ServiceName;
    std::map<std::string, float> TopicRetryTime;

    std::string GetTopic(const std::string& topic) const { return ServiceName + "/" + topic; }
    void StartTopic(const std::string& topic, Reply callback) { StartTopic(topic, "", std::move(callback)); }
    void StartTopic(const std::string& topic, const Json& parameter, Reply callback) {
        StartTopic(topic, parameter.is_null() ? std::string() : parameter.dump(), std::move(callback));
    }
    void StartTopic(const std::string& topic, const std::map<std::string, Json>& parameter, Reply callback) {
        StartTopic(topic, Json(parameter), std::move(callback));
    }
    void StartTopic(const std::string& topic, const std::string& parameter, Reply callback) {
        // Only the size, because the text contains the player's ID.
        Log::Info(FormatText("StartTopic:{0}", parameter.size()));
        Log::Info("Start Topic:" + GetTopic(topic));
        Runtime::Current().Post([this, topic, callback] { HandleReply(topic, "", callback); });
    }
    void SubTopic(const std::string& topic, Reply callback) {
        Log::Info("Service SubTopic:" + topic);
        if (!callback) Log::Error("Service SubTopic but no Cb");
    }

    // Adds what all topics send about the game and the player.
    static Json AddCommonParam(Json parameter = Json::object()) {
        const Platform& platform = SDKManager::Instance().platform;
        parameter["game"] = Platform::GameID;
        parameter["channel"] = Platform::ChannelID;
        parameter["version"] = Platform::Version();
        parameter["user_id"] = platform.UserID;
        return parameter;
    }

    void HandleReply(const std::string& topic, const std::string& replyText, const Reply& callback) {
        Log::Info(FormatText("Topic [{0}] ReturnStart[{1}]", topic, ForLog(replyText)));
        const Json reply = Json::parse(replyText, nullptr, false);
        if (reply.is_discarded())
            Log::Error(
                FormatText("Convert Server topic[{0}] Return Data[{1}] Error", topic, ForLog(replyText)));
        if (callback) callback(reply.is_discarded() ? Json() : reply);
    }

  protected:
    explicit Service(std::string name) : ServiceName(std::move(name)) {}
};

} // namespace game
