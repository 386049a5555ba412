// What the phone's services answer, as they write it. A missing property leaves a field as it is here.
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
    std::string type, sdkId, token; // the token is never to be logged
    REFLECT(LoginChannelSuccessInfo, void, channel, type, sdkId, token)
};
struct LoginFailInfo {
    int32_t code = 0; // 4 and 8: nobody is signed in on this phone
    std::string msg, channel;
    REFLECT(LoginFailInfo, void, code, msg, channel)
};

struct DetailsInfo {
    std::string productId, currencyPrice, currencyCode, productType; // "€4.99"; empty: no local price
    double price = 0;
    REFLECT(DetailsInfo, void, productId, currencyPrice, currencyCode, productType, price)
};
struct PurchaseInfo {
    std::string productId; // empty: nothing was bought
    std::string purchaseOrderId, responseDescribe, purchaseToken;
    int32_t purchaseState = 0, responseCode = 0; // 1: the player changed their mind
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
struct InAppInfo { // paid for and not delivered yet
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
    bool isFreeSubscribe = false, isSubscribe = false, isSubscribePlus = false; // any of them
    std::vector<SubsInfo> subsInfo;
    REFLECT(QuerySubsInfo, void, isFreeSubscribe, isSubscribe, isSubscribePlus, subsInfo)
};

} // namespace game
