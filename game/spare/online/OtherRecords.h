// What the phone's store tells and nobody reads.
#pragma once

#include <string>
#include <vector>

#include "engine/reflect/Type.h"

namespace game {

struct ProductIds {
    std::string productId;
    REFLECT(ProductIds, void, productId)
};
struct RestorePurchaseInfo { // no message brings one
    std::vector<ProductIds> productIds;
    REFLECT(RestorePurchaseInfo, void, productIds)
};

} // namespace game
