#include "game/online/activities/RedeemService.h"

#include "game/http/ServerCall.h"
#include "game/online/activities/ConfigService.h"

namespace game {

void RedeemService::IsRedeemEnable(std::function<void(bool)> callback) {
    auto answer = [this, callback] {
        if (callback) callback(CanShowCDK);
    };
    ConfigService::Instance().GetConfig(
        E_ConfigType::RedeemEnable,
        [this, answer](bool isOpen, const nlohmann::json&) {
            CanShowCDK = isOpen;
            answer();
        },
        answer);
}

void RedeemService::Redeem(Json parameters, std::function<void(const std::string&)> success,
                           std::function<void(const std::string&)> fail) {
    auto answered = [success, fail](const Json& reply) {
        const std::string error = TextIn(reply, KEY_ERROR);
        if (!reply.is_object() || !error.empty() || !reply.contains(KEY_Result))
            return fail(error.empty() ? "unknow error" : error);
        const Json& result = reply[KEY_Result];
        const std::string check = TextIn(result, "result"), reward = TextIn(result, "context");
        Log::Info(FormatText("CDK check={0} reward={1}", check, ForLog(reward)));
        check == "0" ? success(reward) : fail(check);
    };
    StartTopic("HD_Redeem", AddCommonParam(std::move(parameters)), answered);
}

} // namespace game
