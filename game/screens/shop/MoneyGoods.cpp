// Cards that sell diamonds and gold. They ask for confirmation unless the offer is free.
#include "engine/scene/SceneObject.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/progression/shop/ShopPages.h"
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
    void Refresh(PurchaseItem& item) override {
        GoodsItemBase::Refresh(item);
        Badges->Show(item);
    }

    void OnClickBuyButton() override {
        if (!m_purchaseItem) return;
        const bool isFreeOrVideo =
            Payment() == HunterShopGetWayType::free || Payment() == HunterShopGetWayType::video;
        if (isFreeOrVideo) return Buy();
        if (Payment() == HunterShopGetWayType::diamond &&
            HunterPlayer::hunterPlayer->HunterDiamond < m_purchaseItem->DiamondPrice())
            return BlackFlyTipSpawner::Show(Words("hunt_210"));
        UIController::Instance().PopupWin(WinName::HunterShop_OkPOP, OpenFlag::Ignore,
                                          PurchaseQuestion{.item = m_purchaseItem, .card = this});
    }

    REFLECT(MoneyGoodsItem, GoodsItemBase, Badges)

  protected:
    using GoodsItemBase::GoodsItemBase;

    static void ShowReceivedTip(const char* moneyNameKey, const PurchaseItem::Rewards& rewards) {
        BlackFlyTipSpawner::Show(FormatText(
            Words("shop_yours_now"), Words(moneyNameKey) + " +" + Grouped(rewards.front().CurrencyCount)));
    }
};

class DiamondGoodsItem : public MoneyGoodsItem {
  public:
    DiamondGoodsItem()
        : MoneyGoodsItem({RewardAdsType::HunterShopGetDiamonds, "free_diamonds ", "GiftBagUI_Diamonds"}) {}

    // ---- For a first purchase that brings more; only layouts in content/proving show it ----
    // `DoubleCount` shows the usual and the larger amount, `MidCount` only the usual one. One of them is
    // visible.
    MaybeRef<SceneObject> DoubleCount, MidCount;
    MaybeRef<Text> newcountText, oldCountText;

    using MoneyGoodsItem::Refresh;
    void Refresh(PurchaseItem& item) override {
        MoneyGoodsItem::Refresh(item);
        if (!DoubleCount || !MidCount) return;
        const bool isDoubled = !Player::player->DiamondFirstBuy;
        DoubleCount->SetActive(isDoubled);
        MidCount->SetActive(!isDoubled);
        const int usualAmount = item.Contents().empty() ? 0 : item.Contents().front().CurrencyCount;
        if (newcountText)
            newcountText->text =
                Grouped(static_cast<int64_t>(item.SpecialDisCount * static_cast<float>(usualAmount)));
        if (oldCountText) oldCountText->text = std::to_string(usualAmount);
    }
    REFLECT(DiamondGoodsItem, MoneyGoodsItem, DoubleCount, MidCount, newcountText, oldCountText)

  protected:
    void onBuySuccess(PurchaseItem& item, const PurchaseItem::Rewards& rewards) override {
        if (item.m_data->Stype == static_cast<int>(HunterShopGetWayType::cash)) {
            Player::player->SetDiamondFirstBuy();
            EventCenter::Dispatch(ConstKey::Event_SwitchType, NewGiftType::Diamonds);
            ReportMoney(rewards.front().CurrencyCount, "gold", "store_gold");
        }
        if (item.m_data->Stype == static_cast<int>(HunterShopGetWayType::free))
            return ShowReceivedTip("hunt_142", rewards);
        HunterShopSystem::ShowReceived(item, rewards);
    }
};

class GoldGoodsItem : public MoneyGoodsItem {
  public:
    GoldGoodsItem() : MoneyGoodsItem({RewardAdsType::HunterReduceChestTime, "  ", "Shop"}) {}
    REFLECT(GoldGoodsItem, MoneyGoodsItem)

  protected:
    void onBuySuccess(PurchaseItem& item, const PurchaseItem::Rewards& rewards) override {
        if (item.m_data->Stype == static_cast<int>(HunterShopGetWayType::cash)) {
            Player::player->SetCashFirstBuy();
            EventCenter::Dispatch(ConstKey::Event_SwitchType, NewGiftType::Coins);
            ReportMoney(rewards.front().CurrencyCount, "cash", "store_cash");
        }
        if (item.m_data->Stype == static_cast<int>(HunterShopGetWayType::video))
            return ShowReceivedTip("hunt_141", rewards);
        HunterShopSystem::ShowReceived(item, rewards);
    }
};

REGISTER_COMPONENT(DiamondGoodsItem)
REGISTER_COMPONENT(GoldGoodsItem)

} // namespace
} // namespace game
