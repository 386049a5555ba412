// Shows one kind of bullets and sells more of it, for diamonds or in a pack. Also opens when the player
// has used up the equipped kind, and says so.

#include <algorithm>

#include "engine/base/Random.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/Percent.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/RiflePages.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/screens/Kept.h"
#include "game/screens/ScreenEvents.h"
#include "game/screens/parts/PackageView.h"
#include "game/ui/widgets/ClassTag.h"
#include "game/ui/widgets/MoneyCount.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class HunterBulletInfoView : public UIViewBase {
  public:
    Ref<RectTransform> Bullet; // the card
    Ref<ClassTag> BulletClassColor;
    Ref<Image> BulletIcon, BulletBoxIcon;
    Ref<Text> Name, ReleaseCount, bulletNum, damageBonus, killBonus, penetration, diamondText;
    Ref<SceneObject> equip;               // the mark "equipped"
    Ref<SceneObject> EquipBtn, LockRight; // either one of these or `tips` is shown
    Ref<Text> LockRightText, tips;
    Ref<SceneObject> TipsPlate;

    Ref<SceneObject> shopRecommond, DiamondBuyGift; // the panel of offers; the offers for diamonds
    Ref<PackageView> CashBuyGift;                   // the offer for money
    std::vector<Ref<SceneObject>> cells;
    std::vector<Ref<Image>> BulletGiftIcon;
    std::vector<Ref<Text>> BulletGiftNum, BuyGiftButtonText;
    Ref<Text> cashBuyButtonText;

    // Without arguments, shows the same kind as before.
    void Refresh(const WinArgs& args) override;
    void OnChildStart() override;
    void OnPlayerChanged() override { RefreshBulletInfoView(); }
    void OnPhysicalBack() override;
    void EquipBullet();           // also closes the window
    void BuyGiftBullet(int slot); // buys a pack for diamonds
    void BuyGiftBulletUseCash();  // buys the pack that is offered for money
    void OpenShopUIDiamonds() { HunterShopSystem::OpenShopSupplementCurrency(NewGiftType::Diamonds, false); }

    REFLECT(HunterBulletInfoView, UIViewBase, Bullet, BulletClassColor, BulletIcon, BulletBoxIcon, Name,
            ReleaseCount, bulletNum, damageBonus, killBonus, penetration, diamondText, equip, EquipBtn,
            LockRight, LockRightText, tips, TipsPlate, shopRecommond, DiamondBuyGift, CashBuyGift, cells,
            BulletGiftIcon, BulletGiftNum, BuyGiftButtonText, cashBuyButtonText, EquipBullet, BuyGiftBullet,
            BuyGiftBulletUseCash, OpenShopUIDiamonds)

  private:
    void RefreshBulletInfoView();
    void ShowOffers();
    void ShowDiamondPacks();
    PurchaseItem* ChooseCashPackage() const;
    void OnPackageUnshelved(Ref<PurchaseItem> package);

    HunterBulletInfo* curInfo = nullptr;     // the bullets that are shown
    std::vector<PurchaseItem*> targetItem;   // packs for diamonds, by slot
    PurchaseItem* curPurchaseItem = nullptr; // the pack that is offered for money
    bool mayShowOffers = true, wasOpenedForUsedUpBullets = false;
};

REGISTER_COMPONENT(HunterBulletInfoView)

void HunterBulletInfoView::OnChildStart() {
    UIViewBase::OnChildStart();
    EventCenter::GetEvent(ConstKey::Event_RefreshGiftBagUI)
        ->Register(this, &HunterBulletInfoView::RefreshBulletInfoView);
    EventCenter::GetEvent(ConstKey::Event_UnShelfPackage)
        ->Register(this, &HunterBulletInfoView::OnPackageUnshelved);
}

void HunterBulletInfoView::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    if (const auto* page = args.Get<BulletPage>()) {
        curInfo = page->bullet;
        mayShowOffers = !page->withoutOffer;
        wasOpenedForUsedUpBullets = page->isUsedUp;
        curPurchaseItem = nullptr;
    }
    if (!curInfo) curInfo = Bullets().currentBullet;
    Bullets().SwitchCurrentBulletInfoView(curInfo);
    RefreshBulletInfoView();
}

void HunterBulletInfoView::RefreshBulletInfoView() {
    if (!curInfo) return;
    const HunterBullet& bullet = *curInfo->hunterBullet;
    const bool hasBullets = curInfo->Count() != 0;
    Name->text = Words(bullet.BulletName);
    BulletClassColor->Show(bullet.bulletClass);
    ShowPicture(BulletIcon, kBulletPictures.Of(bullet.icon));
    ShowPicture(BulletBoxIcon, kBulletBoxes.Of(bullet.bulletBox));
    ReleaseCount->text = curInfo->CountText();
    bulletNum->text = Grouped(bullet.bulletNum);
    damageBonus->text = Percent(bullet.DamageBonus);
    killBonus->text = Percent(bullet.killBonus);
    penetration->text = ToText(bullet.Penetration) + "m";
    diamondText->text = MoneyCount::AmountText(HunterPlayer::hunterPlayer->HunterDiamond);

    const bool isUsedUpNoticeShown = wasOpenedForUsedUpBullets && !hasBullets;
    equip->SetActive(curInfo->IsEquip);
    EquipBtn->SetActive(hasBullets && !curInfo->IsEquip);
    LockRight->SetActive(!isUsedUpNoticeShown && !EquipBtn->ActiveSelf());
    LockRightText->text = Words(hasBullets ? "hunt_070" : "hunt_218");
    TipsPlate->SetActive(isUsedUpNoticeShown);
    tips->object->SetActive(isUsedUpNoticeShown);
    constexpr const char* kClassColours[] = {"ACA492", "6B8C72", "6D97BE", "9A7EB7", "DE9D5D", "FFC000"};
    const bool isValidClass = bullet.bulletClass >= 1 && bullet.bulletClass <= 6;
    tips->text = FormatText("<color=#{0}>{1}</color><color=#FF0000>{2}</color>",
                            isValidClass ? kClassColours[bullet.bulletClass - 1] : "8B51CD", Name->text,
                            Words("hunt_237"));
    ShowOffers();
}

// ---- How to get more ----

void HunterBulletInfoView::ShowOffers() {
    constexpr int kSoldForDiamonds = 2;
    const bool isSoldForDiamonds = curInfo->hunterBullet->GainType == kSoldForDiamonds;
    if (isSoldForDiamonds)
        ShowDiamondPacks();
    else if (!curPurchaseItem)
        curPurchaseItem = ChooseCashPackage();
    shopRecommond->SetActive(mayShowOffers &&
                             (isSoldForDiamonds ? !targetItem.empty() : curPurchaseItem != nullptr));
    constexpr float kCardXBesideOffers = -560;
    Bullet->SetAnchoredX(shopRecommond->ActiveSelf() ? kCardXBesideOffers : 0);
    DiamondBuyGift->SetActive(isSoldForDiamonds);
    CashBuyGift->object->SetActive(!isSoldForDiamonds);
    if (isSoldForDiamonds || !curPurchaseItem) return;
    CashBuyGift->Show(*curPurchaseItem);
    cashBuyButtonText->text = curPurchaseItem->IapPrice();
}

void HunterBulletInfoView::ShowDiamondPacks() {
    targetItem.clear();
    const std::string itemIds = curInfo->hunterBullet->QuickBuy;
    for (std::string_view itemId : Util::Split(itemIds, '_'))
        if (PurchaseItem* item = PurchaseSystem::Instance().GetPurchaseItems(Util::ToInt(itemId));
            item && targetItem.size() < cells.size() && item->CanBeSold())
            targetItem.push_back(item);
    for (size_t i = 0; i < cells.size(); ++i) {
        cells[i]->SetActive(i < targetItem.size());
        if (i >= targetItem.size()) continue;
        const auto bulletCounts =
            HunterBulletSystem::SplitPurchaseItemDataBullet(targetItem[i]->m_data->bullet);
        BulletGiftNum[i]->text = bulletCounts.empty() ? "" : std::to_string(bulletCounts.begin()->second);
        ShowPicture(BulletGiftIcon[i], kBulletBoxes.Of(curInfo->hunterBullet->bulletBox));
        ShowPrice(BuyGiftButtonText[i], targetItem[i]->DiamondPrice(),
                  HunterPlayer::hunterPlayer->HunterDiamond);
    }
}

// Returns a random pack that contains this kind. If there is none, returns the most expensive pack.
PurchaseItem* HunterBulletInfoView::ChooseCashPackage() const {
    std::vector<PurchaseItem*> packsWithBullet;
    PurchaseItem* dearestPack = nullptr;
    float highestPrice = -1;
    for (PurchaseItem* package : PurchaseSystem::Instance().OnShelf()) {
        if (package->m_data->GoodsTour != 0) continue; // belongs to a ground
        if (HunterBulletSystem::SplitPurchaseItemDataBullet(package->m_data->bullet)
                .contains(curInfo->BulletId))
            packsWithBullet.push_back(package);
        auto product =
            Table<IapData>().Where([&](const IapData& row) { return row.iapID == package->m_data->iapID; });
        const float price = product ? product->usd_price : 0;
        if (price < highestPrice) continue;
        highestPrice = price;
        dearestPack = package;
    }
    return packsWithBullet.empty() ? dearestPack : Random::Pick(packsWithBullet);
}

void HunterBulletInfoView::BuyGiftBullet(int slot) {
    if (slot < 0 || slot >= static_cast<int>(targetItem.size())) return;
    PurchaseItem* item = targetItem[static_cast<size_t>(slot)];
    if (HunterPlayer::hunterPlayer->HunterDiamond < item->DiamondPrice())
        return HunterShopSystem::OpenShopSupplementCurrency(NewGiftType::Diamonds, true);
    item->BuyItemUseDiamond("BulletView", [this, item](const PurchaseItem::Rewards& rewards) {
        HunterShopSystem::ShowReceived(*item, rewards);
        RefreshBulletInfoView();
    });
}

void HunterBulletInfoView::BuyGiftBulletUseCash() {
    if (!curPurchaseItem) return;
    curPurchaseItem->BuyIap("HunterBulletInfoView", [this](const PurchaseItem::Rewards&) {
        curPurchaseItem = nullptr; // the pack may be sold out now
        RefreshBulletInfoView();
    });
}

void HunterBulletInfoView::OnPackageUnshelved(Ref<PurchaseItem> package) {
    if (package.Get() != curPurchaseItem) return;
    curPurchaseItem = nullptr; // `ShowOffers` chooses another one
    RefreshBulletInfoView();
}

// ---- Leaving ----

void HunterBulletInfoView::EquipBullet() {
    Bullets().EquipBullet(curInfo->BulletId);
    UIController::Instance().Back();
    kRestoreBulletSortOrder = true;
}

void HunterBulletInfoView::OnPhysicalBack() {
    if (wasOpenedForUsedUpBullets) {
        CloseSelf();
        UIController::Instance().OpenWin(WinName::HunterMainUI);
        EventCenter::Dispatch(ConstKey::Event_HunterBulletNotEnoughFromBulletInfoBack);
    } else {
        UIController::Instance().Back();
    }
    kRestoreBulletSortOrder = true;
}

} // namespace
} // namespace game
