// Cards that sell diamonds and gold. What costs something is asked for once more.
#include "engine/scene/SceneObject.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/HunterPlayer.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/screens/shop/GoodsItemBase.h"
#include "game/screens/shop/SaleBadges.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class MoneyGoodsItem : public GoodsItemBase {
  public:
    Ref<SaleBadges> Badges;

    using GoodsItemBase::Refresh;
    void Refresh(PurchaseItem& good) override {
        GoodsItemBase::Refresh(good);
        Badges->Show(good);
    }

    REFLECT(MoneyGoodsItem, GoodsItemBase, Badges)

  protected:
    using GoodsItemBase::GoodsItemBase;
    void OnClickBuyButton() override {
        const bool isGiven = Way() == HunterShopGetWayType::free || Way() == HunterShopGetWayType::video;
        if (isGiven) return Buy();
        if (Way() == HunterShopGetWayType::diamond &&
            HunterPlayer::hunterPlayer->HunterDiamond < m_purchaseItem->DiamondPrice())
            return BlackFlyTipSpawner::Show(Words("hunt_210"));
        UIController::Instance().PopupWin(WinName::HunterShop_OkPOP, OpenFlag::Ignore,
                                          {m_purchaseItem, Ref<GoodsItemBase>(this)});
    }
};

class DiamondGoodsItem : public MoneyGoodsItem {
  public:
    DiamondGoodsItem()
        : MoneyGoodsItem({RewardAdsType::HunterShopGetDiamonds, "free_diamonds ", "GiftBagUI_Diamonds"}) {}
    REFLECT(DiamondGoodsItem, MoneyGoodsItem)

  protected:
    void onBuySuccess(PurchaseItem& good, const PurchaseItem::Rewards& rewards) override {
        if (good.m_data->Stype == static_cast<int>(HunterShopGetWayType::cash))
            AnalyticsSDKManager::AnalyticsEvent(
                "currency_change", E_AnalyticsType::QarnData,
                {{"change_count", "+" + std::to_string(rewards.front().CurrencyCount)},
                 {"change_type", "gold"},
                 {"change_reason", "store_gold"}});
        if (good.m_data->Stype != static_cast<int>(HunterShopGetWayType::free))
            HunterShopSystem::TellReceived(good, rewards);
    }
};

class GoldGoodsItem : public MoneyGoodsItem {
  public:
    GoldGoodsItem() : MoneyGoodsItem({RewardAdsType::HunterReduceChestTime, "  ", "Shop"}) {}
    REFLECT(GoldGoodsItem, MoneyGoodsItem)

  protected:
    void onBuySuccess(PurchaseItem& good, const PurchaseItem::Rewards& rewards) override {
        if (good.m_data->Stype != static_cast<int>(HunterShopGetWayType::video))
            HunterShopSystem::TellReceived(good, rewards);
    }
};

REGISTER_COMPONENT(DiamondGoodsItem)
REGISTER_COMPONENT(GoldGoodsItem)

} // namespace
} // namespace game
