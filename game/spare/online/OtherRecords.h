// Messages of the phone's store that nothing reads.
#pragma once

#include <string>
#include <vector>

#include "engine/reflect/Type.h"

namespace game {

struct ProductIds {
    std::string productId;
    REFLECT(ProductIds, void, productId)
};
struct RestorePurchaseInfo { // never received
    std::vector<ProductIds> productIds;
    REFLECT(RestorePurchaseInfo, void, productIds)
};

} // namespace game
