#include "game/screens/shop/GiftGoodsItem.h"

#include "engine/scene/SceneObject.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/screens/shop/ScrollViewDragToTarget.h"

namespace game {

REGISTER_COMPONENT(GiftGoodsItem)

void GiftGoodsItem::Click() {
    if (auto cardRow = object->NearestAbove<ScrollViewDragToTarget>()) cardRow->GoTo(*object);
}

void GiftGoodsItem::Refresh(PurchaseItem& item) {
    GoodsItemBase::Refresh(item);
    Package->Show(item);
}

void GiftGoodsItem::onBuySuccess(PurchaseItem& item, const PurchaseItem::Rewards&) {
    using Reports = AnalyticsSDKManager;
    for (const HunterChestInfo& reward : item.Contents()) // excludes chests
        if (reward.AwardType == ChestAwardType::WeaponDebris) {
            Reports::AnalyticsEvent(
                "purchase_weapon", E_AnalyticsType::QarnData,
                {{"weapon_id", std::to_string(reward.WeaponDebrisID)}, {"buy_type", "pay"}});
            break;
        }
    for (auto [amount, currencyName] : {std::pair(item.m_data->gold, "cash"), {item.m_data->diamond, "gold"}})
        if (amount > 0) ReportMoney(amount, currencyName, "store_giftgood");
}

} // namespace game
