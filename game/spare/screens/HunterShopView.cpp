// The older shop, which `GiftBagUI` has replaced. It has a tab each for packs, chests, gold and diamonds.
// The last three have six cells each.
#include <algorithm>
#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Toggle.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/data/Rows.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/ads/UIAdsController.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/spare/progression/HunterShopOffers.h"
#include "game/spare/screens/HunterScrollShopView.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/MoneyCount.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

// ---- Cells ----

// Shows the button for the offer's kind of price or, during the offer's cooldown, `timeBtn` instead.
class HunterShopOfferCell : public Component {
  public:
    Ref<UIBtnBase> freeBtn, videoBtn, cashBtn, diamondBtn;
    Ref<SceneObject> timeBtn;
    Ref<Text> timeBtnText, cashBtnText, diamondBtnText;
    MaybeRef<Text> BtnDiscountText; // the price without the discount
    std::function<void(HunterShopOffer&)> onPress;

    void OnClickBuyButton() {
        if (offer_ && onPress) onPress(*offer_);
    }

    virtual void Show(HunterShopOffer& offer) {
        offer_ = &offer;
        ShowButtons();
    }

    REFLECT(HunterShopOfferCell, Component, freeBtn, videoBtn, cashBtn, diamondBtn, timeBtn, timeBtnText,
            cashBtnText, diamondBtnText, BtnDiscountText, OnClickBuyButton)

  private:
    void ShowButtons();

    HunterShopOffer* offer_ = nullptr;
    Deadline cooldownEnd_;
};

void HunterShopOfferCell::ShowButtons() {
    using enum HunterShopGetWayType;
    const int64_t availableAt = offer_->AvailableAt();
    for (auto [button, paymentType] :
         {std::pair(&freeBtn, free), {&videoBtn, video}, {&cashBtn, cash}, {&diamondBtn, diamond}})
        (*button)->object->SetActive(availableAt == 0 && offer_->PaymentType() == paymentType);
    timeBtn->SetActive(availableAt != 0);
    cooldownEnd_.Clear();
    if (availableAt != 0) {
        Countdown::Show(timeBtnText, availableAt);
        cooldownEnd_.Set(availableAt, [this] { ShowButtons(); });
    }
    const HunterShopOffer::Terms terms = offer_->CurrentTerms();
    if (const PurchaseItem* item = PurchaseSystem::Instance().GetPurchaseItems(offer_->HunterShop->ID))
        cashBtnText->text = item->IapPrice();
    ShowPrice(diamondBtnText, static_cast<int64_t>(terms.cost), Player::player->diamond.OwnCount());
    if (!BtnDiscountText) return;
    BtnDiscountText->object->SetActive(terms.fullCost != terms.cost);
    BtnDiscountText->text = Grouped(static_cast<int64_t>(terms.fullCost));
}

class HunterShopChestCell : public HunterShopOfferCell {
  public:
    Ref<Image> chestImage;
    Ref<ClassTag> bgColor;
    Ref<Text> chestName, chestTour;

    void Show(HunterShopOffer& offer) override {
        HunterShopOfferCell::Show(offer);
        const HuntingChest& chest = *offer.huntingChest;
        ShowPicture(chestImage, kChestPictures.Of(chest.icon));
        bgColor->Show(chest.grade);
        chestName->text = Words(chest.name);
        chestTour->text = FormatText(Words("hunt_077"), chest.tour);
    }
    REFLECT(HunterShopChestCell, HunterShopOfferCell, chestImage, bgColor, chestName, chestTour)
};

class MoneyCell : public HunterShopOfferCell {
  public:
    Ref<Image> Picture;
    Ref<Text> Name, Num;
    Ref<SceneObject> Double, Extra;
    Ref<Text> ExtraText;

    void Show(HunterShopOffer& offer) override {
        HunterShopOfferCell::Show(offer);
        const HunterShop& shopRow = *offer.HunterShop;
        const bool isGold = shopRow.hunterShopType == HunterShopType::Gold;
        const HunterShopOffer::Terms terms = offer.CurrentTerms();
        ShowPicture(Picture, "Gift/" + shopRow.iconPath);
        Name->text = Words(isGold ? "hunt_141" : "hunt_142");
        Num->text = Grouped(isGold ? shopRow.hunterGold : shopRow.diamond);
        Double->SetActive(terms.isDouble);
        Extra->SetActive(!terms.isDouble && terms.bonus > 0);
        ExtraText->text = "+" + Grouped(static_cast<int64_t>(terms.bonus));
    }
    REFLECT(MoneyCell, HunterShopOfferCell, Picture, Name, Num, Double, Extra, ExtraText)
};
class HunterShopGoldCell : public MoneyCell {
  public:
    REFLECT(HunterShopGoldCell, MoneyCell)
};
class HunterShopDiamondsCell : public MoneyCell {
  public:
    REFLECT(HunterShopDiamondsCell, MoneyCell)
};

REGISTER_COMPONENT(HunterShopChestCell)
REGISTER_COMPONENT(HunterShopGoldCell)
REGISTER_COMPONENT(HunterShopDiamondsCell)

// ---- The window ----

class HunterShopView : public UIViewBase {
  public:
    Ref<HunterScrollShopView> scrollView;
    Ref<SceneObject> Giftinfo, Chestinfo, Goldinfo, Diamondsinfo;
    Ref<Toggle> GiftToggle, ChestToggle, GoldToggle, DiamondsToggle;
    Ref<Text> Money, DiamondNum;
    std::vector<Ref<HunterShopChestCell>> chests;
    std::vector<Ref<HunterShopGoldCell>> goldsCell;
    std::vector<Ref<HunterShopDiamondsCell>> diamondsCell;

    void OnChildStart() override;
    void Refresh(const WinArgs& args) override;
    void OnPhysicalBack() override { UIController::Instance().Back(); } // the back key
    void ShowGold() { SelectTab(GoldToggle); }
    void ShowDiamonds() { SelectTab(DiamondsToggle); }

    REFLECT(HunterShopView, UIViewBase, scrollView, Giftinfo, Chestinfo, Goldinfo, Diamondsinfo, GiftToggle,
            ChestToggle, GoldToggle, DiamondsToggle, Money, DiamondNum, chests, goldsCell, diamondsCell,
            ShowGold, ShowDiamonds)

  private:
    void ShowPacksOnSale();
    void SelectTab(const Ref<Toggle>& tab);
    void SwitchTag();      // shows the content of the selected tab
    void RefreshContent(); // called whenever the player's items change
    void TakeOrBuy(HunterShopOffer& offer);
    void ShowRewards(const HunterShopOffer& offer, const PurchaseItem::Rewards& rewards);

    template <class Cell>
    void HandleCellPresses(std::vector<Ref<Cell>>& cells) {
        for (const Ref<Cell>& cell : cells)
            cell->onPress = [this](HunterShopOffer& offer) { TakeOrBuy(offer); };
    }
    template <class Cell>
    static void FillCells(std::vector<Ref<Cell>>& cells, std::vector<HunterShopOffer>& offers) {
        for (size_t i = 0; i < cells.size(); ++i) {
            cells[i]->object->SetActive(i < offers.size());
            if (i < offers.size()) cells[i]->Show(offers[i]);
        }
    }

    std::vector<HunterShopOffer> chestItems, goldItems, diamondsItems; // the offers in these tabs
    MoneyCount goldDisplay_, diamondDisplay_;
};

REGISTER_COMPONENT(HunterShopView)

void HunterShopView::OnChildStart() {
    UIViewBase::OnChildStart();
    chestItems = OffersOf(HunterShopType::Chest);
    goldItems = OffersOf(HunterShopType::Gold);
    diamondsItems = OffersOf(HunterShopType::Diamonds);
    HandleCellPresses(chests);
    HandleCellPresses(goldsCell);
    HandleCellPresses(diamondsCell);
    for (const Ref<Toggle>& tab : {GiftToggle, ChestToggle, GoldToggle, DiamondsToggle})
        tab->onChanged.Add([this, tab](bool) { SelectTab(tab); });
    EventCenter::GetEvent(ConstKey::Event_RefreshGiftBagUI)->Register(this, &HunterShopView::RefreshContent);
    EventCenter::GetEvent(ConstKey::Event_BuyGiftSuccess)->Register(this, &HunterShopView::RefreshContent);
}

void HunterShopView::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    goldDisplay_.Forget();
    diamondDisplay_.Forget();
    RefreshContent();
}

void HunterShopView::RefreshContent() {
    if (!object->ActiveInScene()) return;
    const HunterPlayer& hunter = *HunterPlayer::hunterPlayer;
    goldDisplay_.Show(Money, hunter.HunterGold.ownCount);
    diamondDisplay_.Show(DiamondNum, hunter.HunterDiamond);
    ShowPacksOnSale();
    SwitchTag();
}

void HunterShopView::ShowPacksOnSale() {
    std::vector<HunterShopCellData> packs;
    const auto itemsOnSale = PurchaseSystem::Instance().OnShelf();
    for (const HunterShopOffer& offer : OffersOf(HunterShopType::Gift))
        if (std::ranges::any_of(itemsOnSale, [&](const PurchaseItem* item) {
                return item->m_data->ID == offer.HunterShop->ID;
            }))
            packs.push_back({offer.HunterShop, static_cast<int>(packs.size())});
    scrollView->UpdateData(std::move(packs));
}

// ---- Tabs ----

void HunterShopView::SelectTab(const Ref<Toggle>& tab) {
    for (const Ref<Toggle>& each : {GiftToggle, ChestToggle, GoldToggle, DiamondsToggle})
        each->SetSilently(each == tab);
    SwitchTag();
}

void HunterShopView::SwitchTag() {
    if (GiftToggle->IsOn() && scrollView->items.empty()) {
        BlackFlyTipSpawner::Show(Words("shop_no_gifts"));
        return SelectTab(ChestToggle);
    }
    Giftinfo->SetActive(GiftToggle->IsOn());
    Chestinfo->SetActive(ChestToggle->IsOn());
    Goldinfo->SetActive(GoldToggle->IsOn());
    Diamondsinfo->SetActive(DiamondsToggle->IsOn());
    if (ChestToggle->IsOn()) FillCells(chests, chestItems);
    if (GoldToggle->IsOn()) FillCells(goldsCell, goldItems);
    if (DiamondsToggle->IsOn()) FillCells(diamondsCell, diamondsItems);
}

// ---- Purchases ----

void HunterShopView::TakeOrBuy(HunterShopOffer& offer) {
    // The window may be closed when the video ends or the store answers. The player gets the reward anyway.
    auto onReceived = [window = Ref<HunterShopView>(this), &offer](const PurchaseItem::Rewards& rewards) {
        if (window) window->ShowRewards(offer, rewards);
    };
    switch (offer.PaymentType()) {
    case HunterShopGetWayType::free: return onReceived(offer.Take());
    case HunterShopGetWayType::video:
        // The names of both ad placements consist of blanks.
        return UIAdsController::Instance().Offer(
            RewardAdsType::HunterReduceChestTime,
            offer.HunterShop->hunterShopType == HunterShopType::Diamonds ? " " : "  ",
            [onReceived, videoOffer = offer]() mutable { onReceived(videoOffer.Take()); });
    case HunterShopGetWayType::diamond: {
        const auto cost =
            static_cast<int64_t>(offer.CurrentTerms().cost); // before the purchase uses up a discount
        const PurchaseItem::Rewards rewards = offer.BuyForDiamonds();
        if (rewards.empty()) return;
        BlackFlyTipSpawner::Show(
            FormatText(Words(offer.huntingChest ? "shop_paid_chest" : "shop_paid_gold"), Grouped(cost)));
        return onReceived(rewards);
    }
    default: return offer.BuyForMoney("HunterShop", onReceived);
    }
}

void HunterShopView::ShowRewards(const HunterShopOffer& offer, const PurchaseItem::Rewards& rewards) {
    if (rewards.empty()) return;
    const bool isFree = offer.PaymentType() == HunterShopGetWayType::free ||
                        offer.PaymentType() == HunterShopGetWayType::video;
    PurchaseItem* item = PurchaseSystem::Instance().GetPurchaseItems(offer.HunterShop->ID);
    if (offer.huntingChest)
        HuntingChestSystem::ShowOpened(offer.huntingChest->ID, rewards, "HunterShop");
    else if (offer.PaymentType() == HunterShopGetWayType::cash && item)
        HunterShopSystem::ShowReceived(*item, rewards);
    else if (isFree && offer.HunterShop->hunterShopType == HunterShopType::Gold)
        BlackFlyTipSpawner::Show(FormatText(Words("shop_got_gold"), Grouped(rewards.front().CurrencyCount)));
    RefreshContent();
}

} // namespace
} // namespace game
