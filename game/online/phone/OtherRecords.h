// What the phone's store tells and nobody reads.
// Spare: nothing in the game calls it.
#pragma once

#include <string>
#include <vector>

#include "engine/reflect/Type.h"

namespace game {

struct SubsInfo { // of a subscription, beside `QuerySubsInfo`
    std::string productId, orderId, purchaseToken;
    int64_t purchaseTime = 0, serverTimeMillis = 0, startTimeMillis = 0, expiryTimeMillis = 0;
    int32_t subsPaymentState = 0;
    bool isValidSubs = false, isSubsAutoRenewing = false;
    bool isFreeSubscribe = false, isSubscribe = false, isSubscribePlus = false;
    REFLECT(SubsInfo, void, productId, orderId, purchaseToken, purchaseTime, serverTimeMillis,
            startTimeMillis, expiryTimeMillis, subsPaymentState, isValidSubs, isSubsAutoRenewing,
            isFreeSubscribe, isSubscribe, isSubscribePlus)
};

struct ProductIds {
    std::string productId;
    REFLECT(ProductIds, void, productId)
};
struct RestorePurchaseInfo { // no message brings one
    std::vector<ProductIds> productIds;
    REFLECT(RestorePurchaseInfo, void, productIds)
};

} // namespace game
