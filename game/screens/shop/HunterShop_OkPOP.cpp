// Asks for confirmation before the player spends diamonds or money.
#include "engine/scene/SceneObject.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/progression/shop/ShopPages.h"
#include "game/screens/shop/GoodsItemBase.h"
#include "game/screens/shop/SaleBadges.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class HunterShop_OkPOP : public UIViewBase {
  public:
    Ref<Text> title, currencyText, buyButtonText;
    Ref<Image> goodsIcon;
    Ref<SceneObject> diamondImage;          // in front of a price in diamonds
    Ref<SceneObject> diamondIcon, goldIcon; // what is bought
    Ref<SaleBadges> Badges;

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        const auto question = args.As<PurchaseQuestion>();
        if (!question.item) return;
        item = question.item;
        card = question.card;
        const PurchaseItemData& itemData = *item->m_data;
        const auto itemType = static_cast<PurchaseItemType>(itemData.type);
        const PurchaseItem::Rewards& contents = item->Contents();
        const bool costsDiamonds = itemData.Stype == static_cast<int>(HunterShopGetWayType::diamond);
        title->text = Words(itemData.nameIndex);
        currencyText->text = Grouped(contents.empty() ? 0 : contents.front().CurrencyCount);
        buyButtonText->text = costsDiamonds ? Grouped(item->DiamondPrice()) : item->IapPrice();
        diamondImage->SetActive(costsDiamonds);
        goldIcon->SetActive(itemType == PurchaseItemType::Gold);
        diamondIcon->SetActive(itemType == PurchaseItemType::Diamond);
        ShowPicture(goodsIcon, "Gift/" + itemData.icon);
        Badges->Show(*item);
    }

    void BuyShopGoods() {
        OnPhysicalBack();
        if (card) std::exchange(card, nullptr)->Buy(*item); // a second tap buys nothing
    }
    void OnPhysicalBack() override { UIController::Instance().CloseWin(WinName::HunterShop_OkPOP); }

    REFLECT(HunterShop_OkPOP, UIViewBase, title, currencyText, buyButtonText, goodsIcon, diamondImage,
            diamondIcon, goldIcon, Badges, BuyShopGoods)

  private:
    PurchaseItem* item = nullptr;
    Ref<GoodsItemBase> card; // the card that sells the item
};

REGISTER_COMPONENT(HunterShop_OkPOP)

} // namespace
} // namespace game
