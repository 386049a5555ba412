// The card of a chest in the shop. The chest opens as soon as it is bought.
#include "engine/scene/SceneObject.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/progression/chests/ChestPages.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/screens/parts/ChestLand.h"
#include "game/screens/shop/GoodsItemBase.h"
#include "game/ui/widgets/ClassTag.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class SpecialGoodsItem : public GoodsItemBase {
  public:
    SpecialGoodsItem()
        : GoodsItemBase({RewardAdsType::HunterShopGetChest, "free_chest", "GiftBagUI_Special"}) {}

    Ref<Image> chestImage, Land;
    Ref<ClassTag> bgColor;
    Ref<Text> chestName, chestTour;
    Ref<SceneObject> clickbj; // takes taps on the chest

    using GoodsItemBase::Refresh;
    void Refresh(PurchaseItem& item) override {
        auto chests = HuntingChestSystem::SplitPurchaseItemDataChest(item.m_data->chest);
        chest_ = chests.empty() ? nullptr : Row<HuntingChest>(chests.front().first);
        GoodsItemBase::Refresh(item);
        if (!chest_) return;
        ShowPicture(chestImage, kChestPictures.Of(chest_->icon));
        ShowLandOf(*chest_, Land);
        bgColor->Show(chest_->grade);
        chestName->text = Words(chest_->name);
        chestTour->text = FormatText(Words("hunt_077"), chest_->tour);
    }

    void Buy() override {
        if (m_purchaseItem && Payment() == HunterShopGetWayType::video)
            AnalyticsSDKManager::AnalyticsEvent("RewardVideo_click", E_AnalyticsType::Firebase);
        GoodsItemBase::Buy();
    }

    void OnClickToChestInfo() { // shows what the chest may contain
        if (!chest_) return;
        // With `item` and `seller`, the window's button buys the chest.
        UIController::Instance().OpenWin(
            WinName::HunterChestUI_Info, OpenFlag::Popup,
            ChestPage{.chest = chest_->ID, .isOnlyLookedAt = true, .item = m_purchaseItem, .seller = this});
    }

    REFLECT(SpecialGoodsItem, GoodsItemBase, chestImage, Land, bgColor, chestName, chestTour, clickbj,
            OnClickToChestInfo)

  protected:
    void ShowOffer(bool isAvailable) override {
        GoodsItemBase::ShowOffer(isAvailable);
        clickbj->SetActive(isAvailable);
    }

    void onBuySuccess(PurchaseItem& item, const PurchaseItem::Rewards& rewards) override {
        if (!chest_) return;
        AnalyticsSDKManager::AnalyticsEvent(
            "chest_get", E_AnalyticsType::QarnData,
            {{"huntingground_name", "tour" + std::to_string(chest_->tour)},
             {"chest_quality", HuntingChestSystem::SwtichChestGrade(chest_->grade)}});
        // `BuyItemUseDiamond` opens the chest itself.
        if (item.m_data->Stype != static_cast<int>(HunterShopGetWayType::diamond))
            HuntingChestSystem::ShowOpened(chest_->ID, rewards, "GiftBagUI_Special");
    }

  private:
    std::shared_ptr<HuntingChest> chest_;
};

REGISTER_COMPONENT(SpecialGoodsItem)

} // namespace
} // namespace game
