#include "game/online/activities/RedeemService.h"

#include "game/http/ServerCall.h"
#include "game/online/activities/ConfigService.h"

namespace game {

void RedeemService::IsRedeemEnable(std::function<void(bool)> callback) {
    auto reportResult = [this, callback] {
        if (callback) callback(CanShowCDK);
    };
    ConfigService::Instance().GetConfig(
        E_ConfigType::RedeemEnable,
        [this, reportResult](bool isOpen, const nlohmann::json&) {
            CanShowCDK = isOpen;
            reportResult();
        },
        reportResult);
}

void RedeemService::Redeem(Json parameters, std::function<void(const std::string&)> onSuccess,
                           std::function<void(const std::string&)> onFail) {
    auto onReply = [onSuccess, onFail](const Json& reply) {
        const std::string error = TextIn(reply, KEY_ERROR);
        if (!reply.is_object() || !error.empty() || !reply.contains(KEY_Result))
            return onFail(error.empty() ? "unknow error" : error);
        const Json& result = reply[KEY_Result];
        const std::string resultCode = TextIn(result, "result"), reward = TextIn(result, "context");
        Log::Info(FormatText("CDK check={0} reward={1}", resultCode, ForLog(reward)));
        resultCode == "0" ? onSuccess(reward) : onFail(resultCode);
    };
    StartTopic("HD_Redeem", AddCommonParam(std::move(parameters)), onReply);
}

} // namespace game
