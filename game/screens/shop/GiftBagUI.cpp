// The shop, with one tab each for packs, diamonds, gold and chests. Always returns to the main screen.
#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Text.h"
#include "game/core/EventCenter.h"
#include "game/core/WinName.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/screens/shop/GfitSubContentBase.h"
#include "game/ui/widgets/MoneyCount.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

constexpr int kTabCount = 4; // a `NewGiftType` beyond these opens the tab of packs

class GiftBagUI : public UIViewBase {
  public:
    Ref<GfitSubContentBase> GigBagContent, DiamondsContent, CoinsContent, chestContent;
    Ref<SceneObject> TabContent; // parent of the tabs, in the order of `NewGiftType`
    Ref<Text> HunterGoldText, HunterDiamondText;
    Ref<SceneObject> ChestRedDot, DiamondDot, GoldDot; // badges with the number of free offers
    Ref<Text> ChestRedDotText, DiamondDotText, GoldDotText;

    // `args[0]`: the tab to open, or the window that the player comes from. In the second case, opens a tab
    // with packs or free offers.
    void Refresh(const WinArgs& args) override;
    void OnChildStart() override;
    void OnPlayerChanged() override { RefreshGiftBagUI(); }
    void OnUpdate() override;
    void OnPhysicalBack() override { UIController::Instance().OpenWin(WinName::HunterMainUI); }
    void OnTabClick(int index);
    void ActivityTab() { HideTab(NewGiftType::Activity); } // not used; there are no activities

    REFLECT(GiftBagUI, UIViewBase, GigBagContent, DiamondsContent, CoinsContent, chestContent, TabContent,
            HunterGoldText, HunterDiamondText, ChestRedDot, DiamondDot, GoldDot, ChestRedDotText,
            DiamondDotText, GoldDotText, OnTabClick, ActivityTab)

  private:
    // A part of the window that can be moved up from its place in the layout.
    struct MovablePart {
        RectTransform* rect;
        float layoutY = rect->AnchoredPosition().y;
        void MoveUp(float distance) const { rect->SetAnchoredY(layoutY + distance); }
    };

    Ref<GfitSubContentBase> Content(int tab) const;
    NewGiftType GetFirstOpenType() const; // the first visible tab after the packs
    NewGiftType TabToOpen(const WinArgs& args) const;
    void SwitchSelectGiftType(NewGiftType type) { OnTabClick(static_cast<int>(type)); } // opens that tab
    void SetcurrentType(NewGiftType type); // only refreshes that tab
    int FittingContentCount() const;
    void PlaceContents();
    void HideTab(NewGiftType type);
    void RefCurrentOpenTab(); // refreshes the visible tabs after a pack was bought
    void RefreshSpecialGift() { chestContent->Refresh(); }
    void RefreshContents();
    void RefreshGiftBagUI();
    void RefreshGiftBagUIRedDot(); // updates the badges on the tabs

    NewGiftType currentType = NewGiftType::HunterChest; // the selected tab
    std::vector<MovablePart> movableParts_;             // the tabs' contents, then the tabs
    int maxVisibleContents_ = 1;                        // contents shown at the same time
    MoneyCount goldDisplay_, diamondDisplay_;
};

REGISTER_COMPONENT(GiftBagUI)

void GiftBagUI::OnChildStart() {
    UIViewBase::OnChildStart();
    EventCenter::GetEvent(ConstKey::Event_SwitchSelectGiftType)
        ->Register(this, &GiftBagUI::SwitchSelectGiftType);
    EventCenter::GetEvent(ConstKey::Event_SwitchType)->Register(this, &GiftBagUI::SetcurrentType);
    EventCenter::GetEvent(ConstKey::Event_BuyGiftSuccess)->Register(this, &GiftBagUI::RefCurrentOpenTab);
    EventCenter::GetEvent(ConstKey::Event_SpecialGiftFalsh)->Register(this, &GiftBagUI::RefreshSpecialGift);
    EventCenter::GetEvent(ConstKey::Event_RefreshGiftBagUI)->Register(this, &GiftBagUI::RefreshGiftBagUI);
    EventCenter::GetEvent(ConstKey::Event_RefreshGiftBagUIRedDot)
        ->Register(this, &GiftBagUI::RefreshGiftBagUIRedDot);
    for (int i = 0; i < kTabCount; ++i) movableParts_.push_back({RectOf(Content(i)->object)});
    movableParts_.push_back({RectOf(TabContent.Get())});
}

Ref<GfitSubContentBase> GiftBagUI::Content(int tab) const {
    const Ref<GfitSubContentBase> contents[kTabCount] = {GigBagContent, DiamondsContent, CoinsContent,
                                                         chestContent};
    return contents[tab];
}

NewGiftType GiftBagUI::GetFirstOpenType() const {
    for (int i = 1; i < kTabCount; ++i) // skips the packs, because there are none when this is called
        if (TabContent->Child(i)->ActiveSelf()) return static_cast<NewGiftType>(i);
    return NewGiftType::HunterChest;
}

NewGiftType GiftBagUI::TabToOpen(const WinArgs& args) const {
    if (const NewGiftType* type = args.empty() ? nullptr : args[0].As<NewGiftType>()) return *type;
    if (!PurchaseSystem::Instance().OnShelf().empty()) return NewGiftType::GigBag;
    if (!args.empty() && args[0].As<WinName>()) {
        if (DiamondDot->ActiveSelf()) return NewGiftType::Diamonds;
        if (GoldDot->ActiveSelf()) return NewGiftType::Coins;
        if (ChestRedDot->ActiveSelf()) return NewGiftType::HunterChest;
    }
    return GetFirstOpenType();
}

void GiftBagUI::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    goldDisplay_.Forget();
    diamondDisplay_.Forget();
    TabContent->Child(0)->SetActive(true);
    RefreshGiftBagUIRedDot();
    currentType = TabToOpen(args);
    OnTabClick(static_cast<int>(currentType));
}

void GiftBagUI::OnTabClick(int index) {
    currentType = static_cast<NewGiftType>(index >= 0 && index < kTabCount ? index : 0);
    for (int i = 0; i < kTabCount; ++i)
        TabContent->Child(i)->Child("select")->SetActive(static_cast<NewGiftType>(i) == currentType);
    PlaceContents();
    RefreshGiftBagUI();
}

constexpr float kTitleHeight = 160, kContentHeight = 900; // heights in canvas units

// Returns how many contents fit below each other. Portrait windows also show those of the next tabs.
int GiftBagUI::FittingContentCount() const {
    return std::clamp(static_cast<int>((RectOf(object)->Height() - kTitleHeight) / kContentHeight), 1,
                      kTabCount);
}

void GiftBagUI::PlaceContents() {
    maxVisibleContents_ = FittingContentCount();
    const float topOffset = kContentHeight * static_cast<float>(maxVisibleContents_ - 1) / 2;
    movableParts_[kTabCount].MoveUp(topOffset);
    for (int i = 0, visibleCount = 0; i < kTabCount; ++i) {
        const int tab = (static_cast<int>(currentType) + i) % kTabCount;
        const bool isVisible =
            visibleCount < maxVisibleContents_ && (i == 0 || TabContent->Child(tab)->ActiveSelf());
        Content(tab)->object->SetActive(isVisible);
        if (isVisible)
            movableParts_[static_cast<size_t>(tab)].MoveUp(
                topOffset - kContentHeight * static_cast<float>(visibleCount++));
    }
}

void GiftBagUI::OnUpdate() {
    if (maxVisibleContents_ != FittingContentCount())
        OnTabClick(static_cast<int>(currentType)); // the window was resized
}

// Called after a purchase from that tab. Doesn't switch to the tab, because the store may have answered late.
void GiftBagUI::SetcurrentType(NewGiftType type) {
    if (static_cast<int>(type) < kTabCount) Content(static_cast<int>(type))->Refresh();
}

// Hides a tab that has become empty, and opens another one.
void GiftBagUI::HideTab(NewGiftType type) {
    if (const auto tab = TabContent->Child(static_cast<int>(type))) tab->SetActive(false);
    OnTabClick(static_cast<int>(GetFirstOpenType()));
}

// Called after a pack was bought.
void GiftBagUI::RefCurrentOpenTab() {
    RefreshContents();
    if (currentType == NewGiftType::GigBag && PurchaseSystem::Instance().OnShelf().empty())
        HideTab(NewGiftType::GigBag);
}

void GiftBagUI::RefreshContents() {
    for (int i = 0; i < kTabCount; ++i)
        if (Content(i)->object->ActiveSelf()) Content(i)->Refresh();
}

// Shows the player's money, and the items with their prices.
void GiftBagUI::RefreshGiftBagUI() {
    const HunterPlayer& hunter = *HunterPlayer::hunterPlayer;
    goldDisplay_.Show(HunterGoldText, hunter.HunterGold.ownCount);
    diamondDisplay_.Show(HunterDiamondText, hunter.HunterDiamond);
    RefreshContents();
}

void GiftBagUI::RefreshGiftBagUIRedDot() {
    auto freeOfferCounts = Shop().GetFreeGotGift();
    auto showBadge = [](const Ref<SceneObject>& dot, const Ref<Text>& text, int count) {
        dot->SetActive(count > 0);
        text->text = std::to_string(count);
    };
    showBadge(ChestRedDot, ChestRedDotText, freeOfferCounts["chestRefresh"]);
    showBadge(DiamondDot, DiamondDotText, freeOfferCounts["diamondRefresh"]);
    showBadge(GoldDot, GoldDotText, freeOfferCounts["goldRefresh"]);
}

} // namespace
} // namespace game
