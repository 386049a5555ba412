#include "game/screens/shop/CanBeSold.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/shop/PurchaseSystem.h"

namespace game {

static std::string WhatIsMissing(const PurchaseItem& good) {
    const PurchaseItemData& row = *good.m_data;
    for (std::string_view id : Util::Split(row.weapon, '_'))
        if (const int rifle = Util::ToInt(id);
            rifle != 0 && !(Row<WeaponData>(rifle) && Row<HunterWeaponData>(rifle)))
            return "there is no rifle " + std::string(id);
    for (std::string_view entry : Util::Split(row.bullet, '|'))
        if (const int bullet = Util::ToInt(Util::Split(entry, '_').front());
            bullet != 0 && !Row<HunterBullet>(bullet))
            return "there is no bullet " + std::to_string(bullet);
    const auto chests = HuntingChestSystem::SplitPurchaseItemDataChest(row.chest);
    if (!row.chest.empty() && chests.size() < Util::Split(row.chest, '|').size())
        return "there is no chest " + row.chest;
    if (good.Contents().empty() && chests.empty()) return "it brings nothing";

    if (row.Stype != static_cast<int>(HunterShopGetWayType::cash)) return {};
    if (good.sku.empty()) return "it has no product in the store";
    const auto& products = PurchaseSystem::Instance().goodsList; // empty until the store has answered
    const bool isKnown =
        products.empty() || std::any_of(products.begin(), products.end(),
                                        [&](const DetailsInfo& each) { return each.productId == good.sku; });
    return isKnown ? "" : "the store doesn't know " + good.sku;
}

bool CanBeSold(const PurchaseItem& good) {
    const std::string missing = WhatIsMissing(good);
    if (!missing.empty()) Log::Error("good " + std::to_string(good.m_data->ID) + " isn't shown: " + missing);
    return missing.empty();
}

} // namespace game
