#include "game/online/phone/Receivers.h"

#include <charconv>

#include <nlohmann/json.hpp>
#include <strings.h>

#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "engine/scene/World.h"
#include "game/core/Common.h"
#include "game/online/phone/SDKManager.h"

namespace game {

namespace {

struct ProductDetailsInfo {
    std::vector<DetailsInfo> detailsInfo;
    REFLECT(ProductDetailsInfo, void, detailsInfo)
};
struct QueryPurchasesInfo {
    std::vector<InAppInfo> inAppInfo;
    REFLECT(QueryPurchasesInfo, void, inAppInfo)
};
struct ConsumeProductInfo {
    std::string productId, purchaseToken;
    REFLECT(ConsumeProductInfo, void, productId, purchaseToken)
};

void HideTokens(Json& value) {
    for (auto& [name, property] : value.items())
        if (name == "token" || name == "purchaseToken")
            property = "…";
        else if (property.is_structured())
            HideTokens(property);
}

// Returns a message for the log, without its tokens. Of invalid JSON only the size, because a token could be
// anywhere.
std::string WithoutTokens(const std::string& text) {
    Json json = Json::parse(text, nullptr, false);
    if (json.is_discarded()) return std::to_string(text.size()) + " bytes";
    if (json.is_structured()) HideTokens(json);
    return OneLine(json);
}

void LogMessage(const char* logLabel, const std::string& text) {
    if (SDKManager::Instance().MyCommonSDK.IsLog())
        Log::Info(std::string("SDK: === ") + logLabel + WithoutTokens(text));
}

// Passes the message to `handler`, or logs an error if it is invalid.
template <class T, class Handler>
void DeliverRecord(const char* logLabel, const std::string& text, Handler&& handler) {
    LogMessage(logLabel, text);
    T record;
    if (FromJson(text, record, false).empty())
        handler(record);
    else
        Log::Error(std::string("SDK: === ") + logLabel + " can't be read");
}

template <class Number, class Handler>
void DeliverNumber(const char* logLabel, std::string_view text, Handler&& handler) {
    LogMessage(logLabel, std::string(text));
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.front()))) text.remove_prefix(1);
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.remove_suffix(1);
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error == std::errc() && end == text.data() + text.size())
        handler(number);
    else
        Log::Error(std::string("SDK: === ") + logLabel + " isn't a number");
}

template <class Handler>
void DeliverFlag(const char* logLabel, const std::string& text, Handler&& handler) {
    LogMessage(logLabel, text);
    const bool isTrue = strcasecmp(text.c_str(), "true") == 0;
    if (isTrue || strcasecmp(text.c_str(), "false") == 0)
        handler(isTrue);
    else
        Log::Error(std::string("SDK: === ") + logLabel + " is neither true nor false");
}

// Calls the handler, if there is one. Takes a copy, because the handler may register another one.
template <class Handler, class... T>
void CallHandler(Handler handler, const T&... arguments) {
    if (handler) handler(arguments...);
}

SDKManager& Sdk() {
    return SDKManager::Instance();
}

// The phone calls the functions of these components by name, and passes its answers as text.

class IAPUACommunication : public Component {
  public:
    void QueryProductDetailsCallBack(const std::string& text) {
        DeliverRecord<ProductDetailsInfo>(
            "IAPUACommunication === QueryGoodsDetail ===> detials:", text, [](const auto& products) {
                CallHandler(Sdk().MyIAPSDK.QueryProductDetailsCallBack, products.detailsInfo);
            });
    }
    void PurchaseCallBack(const std::string& text) {
        DeliverRecord<PurchaseInfo>(
            "IAPUACommunication === PurchaseCallBack ===> purchaseResult:", text,
            [](const auto& purchase) { CallHandler(Sdk().MyIAPSDK.PurchaseCallBack, purchase); });
    }
    void QueryPurchasesInAppCallBack(const std::string& text) { // purchases that aren't delivered yet
        DeliverRecord<QueryPurchasesInfo>(
            "IAPUACommunication === QueryPurchasesInAppCallBack ===> result:", text,
            [](const auto& purchases) {
                CallHandler(Sdk().MyIAPSDK.QueryPurchasesInAppCallBack, purchases.inAppInfo);
            });
    }
    void QueryPurchasesSubsCallBack(const std::string& text) { // the player's subscriptions
        DeliverRecord<QuerySubsInfo>("IAPUACommunication === QueryPurchasesSubsCallBack ===> result:", text,
                                     [](const auto& subscriptions) {
                                         CallHandler(Sdk().MyIAPSDK.QueryPurchasesSubsCallBack,
                                                     subscriptions);
                                     });
    }
    void ConsumeProductCallBack(const std::string& text) {
        DeliverRecord<ConsumeProductInfo>(
            "IAPUACommunication === ConsumeProductCallBack ===> result:", text, [](const auto& product) {
                CallHandler(Sdk().MyIAPSDK.ConsumeProductCallBack, product.productId);
            });
    }
    void VerifyPurchaseCallBack(const std::string& text) {
        DeliverRecord<VerifyPurchaseInfo>(
            "IAPUACommunication === VerifyPurchaseCallBack ===> result:", text, [](const auto& verification) {
                const auto& handlers = Sdk().MyIAPSDK.verifyCallBackDic;
                if (auto found = handlers.find(verification.productId); found != handlers.end())
                    CallHandler(found->second, verification);
            });
    }
    REFLECT(IAPUACommunication, Component, QueryProductDetailsCallBack, PurchaseCallBack,
            QueryPurchasesInAppCallBack, QueryPurchasesSubsCallBack, ConsumeProductCallBack,
            VerifyPurchaseCallBack)
};

class AdUACommunication : public Component {
  public:
    void InterstitialAdCallBackState(const std::string& text) {
        DeliverNumber<int>("AdUACommunication === InterstitialAdState ===> adState:", text, [](int adState) {
            CallHandler(Sdk().MyAdSDK.InterstitialAdCallBack, static_cast<E_AdCallBackState>(adState));
        });
    }
    void RewardVideoAdCallBackState(const std::string& text) {
        DeliverNumber<int>("AdUACommunication === RewardedVideoAdState ===> adState:", text, [](int adState) {
            CallHandler(Sdk().MyAdSDK.RewardVideoAdCallBack, static_cast<E_AdCallBackState>(adState));
        });
    }
    void AdRevenueCallBack(const std::string& text) {
        DeliverNumber<double>("AdUACommunication === AdRevenueCallBack ===> adRevenue:", text,
                              [](double revenue) { CallHandler(Sdk().MyAdSDK.AdRevenueCallBack, revenue); });
    }
    REFLECT(AdUACommunication, Component, InterstitialAdCallBackState, RewardVideoAdCallBackState,
            AdRevenueCallBack)
};

class AccountUACommunication : public Component {
  public:
    void LoginSuccessCallBack(const std::string& text) {
        DeliverRecord<LoginChannelSuccessInfo>(
            "LoginUACommunication === LoginSuccessCallBack ===> result:", text,
            [](const auto& account) { CallHandler(Sdk().MyAccountSDK.LoginChannelSuccessAction, account); });
    }
    void LoginFailCallBack(const std::string& text) {
        DeliverRecord<LoginFailInfo>(
            "LoginUACommunication === LoginFailCallBack ===> result:", text,
            [](const auto& failure) { CallHandler(Sdk().MyAccountSDK.LoginFailAction, failure); });
    }
    REFLECT(AccountUACommunication, Component, LoginSuccessCallBack, LoginFailCallBack)
};

class CommonUACommunication : public Component {
  public:
    void IsEU(const std::string& text) { // whether the player is in the EU
        DeliverFlag("CommonUACommunication === IsEU ===> state:", text,
                    [](bool isEU) { CallHandler(Sdk().MyCommonSDK.IsEUCallBack, isEU); });
    }
    REFLECT(CommonUACommunication, Component, IsEU)
};

class InputUACommunication : public Component {
  public:
    void InputShowChangeCallBack(const std::string& text) { // the phone's text field has opened or closed
        DeliverFlag("InputUACommunication === InputShowChangeCallBack ===> isShow:", text, [](bool isShown) {
            if (const auto& input = Sdk().MyInputSDK) CallHandler(input->InputShowChangeCallBack, isShown);
        });
    }
    void InputValueChangeCallBack(const std::string& text) { // the player has changed the text
        LogMessage("InputUACommunication === InputValueChangeCallBack ===> value:", text);
        if (const auto& input = Sdk().MyInputSDK) CallHandler(input->InputValueChangeCallBack, text);
    }
    REFLECT(InputUACommunication, Component, InputShowChangeCallBack, InputValueChangeCallBack)
};

} // namespace

void MakeReceivers() {
    constexpr const char* kObjectName = "UACommunication";
    Ref<SceneObject> object = Find(kObjectName);
    if (!object) object = Create(kObjectName);
    object->GetOrAdd<IAPUACommunication>();
    object->GetOrAdd<AdUACommunication>();
    object->GetOrAdd<InputUACommunication>();
    object->GetOrAdd<AccountUACommunication>();
    object->GetOrAdd<CommonUACommunication>();
}

} // namespace game
