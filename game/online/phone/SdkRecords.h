// Answers of the phone's services, in the phone's format. Missing properties keep the defaults.
#pragma once

#include <string>
#include <vector>

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(E_LoginChannel, google, apple, facebook)
REFLECT_ENUM(E_AdType, InterstitialAd, RewardVideoAd)
REFLECT_ENUM(E_AdCallBackState, LoadFailed, LoadSuccess, CallShow, Start, Display, DisplayFailed, Click,
             Completed, Rewarded, Close)

struct LoginChannelSuccessInfo {
    int32_t channel = 0;
    std::string type, sdkId, token; // never log the token
    REFLECT(LoginChannelSuccessInfo, void, channel, type, sdkId, token)
};
struct LoginFailInfo {
    int32_t code = 0; // 4 or 8 = nobody is signed in on this phone
    std::string msg, channel;
    REFLECT(LoginFailInfo, void, code, msg, channel)
};

struct DetailsInfo {
    // `currencyPrice` is the price in the player's currency, such as "€4.99"; empty if it isn't known.
    std::string productId, currencyPrice, currencyCode, productType;
    double price = 0;
    REFLECT(DetailsInfo, void, productId, currencyPrice, currencyCode, productType, price)
};
struct PurchaseInfo {
    std::string productId; // empty = nothing was bought
    std::string purchaseOrderId, responseDescribe, purchaseToken;
    int32_t purchaseState = 0, responseCode = 0; // `responseCode`: 1 = cancelled by the player
    int64_t purchaseTime = 0;
    bool isAutoRenewing = false;
    REFLECT(PurchaseInfo, void, productId, purchaseOrderId, responseDescribe, purchaseToken, purchaseState,
            responseCode, purchaseTime, isAutoRenewing)
};
struct VerifyPurchaseInfo {
    int32_t purchaseType = 0, purchaseState = 0;
    std::string orderId, productId;
    REFLECT(VerifyPurchaseInfo, void, purchaseType, purchaseState, orderId, productId)
};
struct InAppInfo { // a purchase that is paid for but not delivered yet
    std::string productId, orderId, purchaseToken;
    int64_t purchaseTime = 0;
    REFLECT(InAppInfo, void, productId, orderId, purchaseToken, purchaseTime)
};
struct SubsInfo {
    std::string productId, orderId, purchaseToken;
    int64_t purchaseTime = 0, serverTimeMillis = 0, startTimeMillis = 0, expiryTimeMillis = 0;
    int32_t subsPaymentState = 0;
    bool isValidSubs = false, isSubsAutoRenewing = false;
    bool isFreeSubscribe = false, isSubscribe = false, isSubscribePlus = false;
    REFLECT(SubsInfo, void, productId, orderId, purchaseToken, purchaseTime, serverTimeMillis,
            startTimeMillis, expiryTimeMillis, subsPaymentState, isValidSubs, isSubsAutoRenewing,
            isFreeSubscribe, isSubscribe, isSubscribePlus)
};
struct QuerySubsInfo {
    // Each is true if it is true in any of `subsInfo`.
    bool isFreeSubscribe = false, isSubscribe = false, isSubscribePlus = false;
    std::vector<SubsInfo> subsInfo;
    REFLECT(QuerySubsInfo, void, isFreeSubscribe, isSubscribe, isSubscribePlus, subsInfo)
};

} // namespace game
