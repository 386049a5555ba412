// Windows about money that the game no longer opens for players: the older shop, and the offer of missing
// money.
#include <gtest/gtest.h>

#include "engine/program/Reach.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Toggle.h"
#include "game/core/WinName.h"
#include "game/data/player/ShopTables.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "game/player/PlayerOtherModes.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/screens/shop/GoodsItemBase.h"
#include "game/spare/screens/HunterScrollShopView.h"
#include "game/spare/screens/PackagesContent.h"
#include "game/ui/windows/UIController.h"
#include "tests/progression/Shop.h"
#include "tests/shop/QuickPhone.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

namespace {

struct OlderShopWindows : testing::Test {
    RealGame game{{.proving = true}};
    std::shared_ptr<QuickPhone> phone = std::make_shared<QuickPhone>();
    HunterPlayer& hunter = *HunterPlayer::hunterPlayer;

    OlderShopWindows() { PhoneSdk::Use(phone); }

    static UIController& Windows() { return UIController::Instance(); }
    static Ref<SceneObject> Window() { return Windows().currentUI()->viewBase()->object; }
    static Ref<SceneObject> FindNode(const Ref<SceneObject>& parent, const std::string& name) {
        Ref<SceneObject> found;
        for (const Ref<Transform>& each : parent->AllBelow<Transform>())
            if (each->object->name == name && !found) found = each->object;
        return found;
    }
    bool IsOpen(WinName window) {
        return game.Until([=] { return RealGame::IsAtRest() && Windows().currentUI()->winName() == window; });
    }
    bool ClickBuyButton(const Ref<SceneObject>& parent) { // returns false if there is none
        for (const char* name : {"buyButton", "diamondBtn", "freeBtn", "videoBtn"})
            if (Ref<SceneObject> button = FindNode(parent, name))
                return button->Get<UIBtnBase>()->Click(), true;
        return false;
    }
    void Wait(double seconds) { game.program.runtime.Run(seconds); }
    void GoBack() {
        Windows().currentUI()->viewBase()->OnPhysicalBack();
        Wait(1);
    }
};

TEST_F(OlderShopWindows, CardsOfTheOlderShopDeliverOnce) {
    const struct {
        const char *tab, *card, *toast;
        WinName nextWindow;
    } offers[] = {{"ChestToggle", "chests[1]", "", WinName::HunterChestUI_OpenChest}, // for a video
                  {"GoldToggle", "goldsCell[0]", "Cost 30 Diamonds,Got Money!", WinName::HunterShop},
                  {"GoldToggle", "goldsCell[4]", "Get 200G olds", WinName::HunterShop},
                  {"DiamondsToggle", "diamondsCell[0]", "", WinName::HunterShopGetGiftPOP}, // for money
                  {"DiamondsToggle", "diamondsCell[4]", "", WinName::HunterShop}};
    Player::player->diamond.ownCount = 2000;
    for (const auto& [tab, cardName, toast, nextWindow] : offers) {
        SCOPED_TRACE(cardName);
        game.Play("open HunterShop");
        ASSERT_TRUE(IsOpen(WinName::HunterShop));
        FindNode(Window(), tab)->Get<Toggle>()->Set(true);
        const Ref<SceneObject> card = FindNode(Window(), cardName);
        ASSERT_TRUE(card);
        const auto ownedBefore = ShopBase::PlayerBelongings();
        ASSERT_TRUE(ClickBuyButton(card));
        Wait(0.1);
        const auto toasts = VisibleObjects("TipText");
        EXPECT_EQ(toasts.empty() ? "" : toasts[0]->Get<Text>()->text, toast);
        EXPECT_TRUE(IsOpen(nextWindow));
        EXPECT_NE(ShopBase::PlayerBelongings(), ownedBefore);
        Windows().CloseAllShownWin(false);
        Wait(5); // videos have a cool-down
        Windows().OpenWin(WinName::HunterMainUI);
        ASSERT_TRUE(IsOpen(WinName::HunterMainUI));
    }
    game.Play("open HunterShop");
    FindNode(Window(), "DiamondsToggle")->Get<Toggle>()->Set(true);
    Wait(1);
    EXPECT_FALSE(ClickBuyButton(FindNode(Window(), "diamondsCell[4]"))) << "the free offer has a cool-down";
}

TEST_F(OlderShopWindows, APackBehindTheFirstIsChosenAndThenBought) {
    ShopBase::UnlockGround(2);
    game.Play("open HunterShop");
    FindNode(Window(), "GiftToggle")->Get<Toggle>()->Set(true);
    Wait(1);
    const Ref<HunterScrollShopView> scrollView = Window()->FirstBelow<HunterScrollShopView>();
    ASSERT_EQ(scrollView->items.size(), 2u);
    for (int index : {-1, 0, 2}) scrollView->SelectCell(index);
    EXPECT_EQ(scrollView->Selected(), 0);
    auto cellAt = [&](int index) { return scrollView->CellOf(index).As<HunterShopCell>(); };
    ASSERT_TRUE(cellAt(1)->ClickObj->object->ActiveSelf());
    cellAt(1)->ClickObj->Click();
    EXPECT_EQ(scrollView->Selected(), 1);
    Wait(0.5);
    EXPECT_EQ(scrollView->Position(), 1);
    EXPECT_FALSE(cellAt(1)->ClickObj->object->ActiveSelf());
    EXPECT_TRUE(cellAt(0)->ClickObj->object->ActiveSelf());

    const auto ownedBefore = ShopBase::PlayerBelongings();
    cellAt(1)->PriceBtn->Click();
    EXPECT_TRUE(IsOpen(WinName::HunterChestUI_OpenChest)) << "the pack opens there";
    auto ownedAfter = ShopBase::PlayerBelongings();
    EXPECT_GE(ownedAfter["gold"] - ownedBefore.at("gold"), Row<PurchaseItemData>(6002)->gold);
    EXPECT_GT(ownedAfter["rifle 649901"], 0);
}

TEST_F(OlderShopWindows, APaymentContinuesAfterTheMissingMoneyWasBought) {
    PVPGold& tokens = PlayerOtherModes::Instance().pvpGold;
    int paymentCount = 0;
    std::function<void()> pay = [&] { paymentCount += tokens.Spend(400, pay); };
    pay();
    ASSERT_TRUE(IsOpen(WinName::CurrencyRecommendationPopUI));
    GoBack();
    tokens.Earn(400);
    EventCenter::Dispatch(ConstKey::Event_PopRewardEnd);
    EXPECT_EQ(paymentCount, 0) << "the player has declined";
    tokens.SetData(-400);

    hunter.UpdateHunterDiamond(100 - hunter.HunterDiamond);
    pay();
    ASSERT_TRUE(IsOpen(WinName::CurrencyRecommendationPopUI));
    // The first two cards don't bring enough: 50 tokens for a video, 300 for 20 diamonds. The third brings
    // 2000.
    ASSERT_TRUE(ClickBuyButton(FindNode(Window(), "DiamondCard[2]")));
    ASSERT_TRUE(IsOpen(WinName::HunterShop_OkPOP));
    ASSERT_TRUE(ClickBuyButton(Window()));
    ASSERT_TRUE(IsOpen(WinName::HunterShopGetGiftPOP));
    EXPECT_EQ(paymentCount, 0) << "the player still looks at the reward";
    GoBack();
    ASSERT_TRUE(game.Until([&] { return paymentCount == 1; }));
    EXPECT_EQ(tokens.OwnCount(), 1600);
    EXPECT_EQ(hunter.HunterDiamond, 0);
    Wait(2);
    EXPECT_EQ(paymentCount, 1);
}

// Before the very first purchase, which brings more, the card shows both amounts.
TEST_F(OlderShopWindows, TheVeryFirstDiamondsBringMore) {
    for (bool hasBought : {false, true}) {
        Player::player->DiamondFirstBuy = hasBought;
        for (PurchaseItem* item : PurchaseSystem::Instance().GetPurchaseItems(PurchaseItemType::Diamond))
            item->SpecialDisCount = 1.5f;
        Windows().PopupWin(WinName::CurrencyRecommendationPopUI, OpenFlag::Popup,
                           Purchase{PurchaseType::Diamond, 300});
        ASSERT_TRUE(IsOpen(WinName::CurrencyRecommendationPopUI));
        const Ref<SceneObject> card = FindNode(Window(), "DiamondCard[0]");
        EXPECT_EQ(bool(FindNode(card, "newcountText")), !hasBought);
        EXPECT_EQ(bool(FindNode(card, "countText")), hasBought);
        if (!hasBought) {
            EXPECT_EQ(FindNode(card, "newcountText")->Get<Text>()->text, "750");
            EXPECT_EQ(FindNode(card, "oldCountText")->Get<Text>()->text, "500");
        }
        GoBack();
    }
}

TEST_F(OlderShopWindows, PacksAreListedBelowEachOther) {
    game.Play("open HunterGiftBagUI");
    const Ref<SceneObject> list = Create("Packages");
    Ref<PackagesContent> content = list->Add<PackagesContent>();
    for (const Ref<GoodsItemBase>& card : Window()->AllBelow<GoodsItemBase>(true))
        if (card->object->name == "GiftGoodsItem") content->itemPrefab = card;
    ASSERT_TRUE(content->itemPrefab);
    content->itemPrefab->OnClockRunning(3725);
    EXPECT_EQ(content->itemPrefab->priceText->text, "01:02:05");
    content->itemContent = list;
    content->Refresh();
    content->Refresh();
    EXPECT_EQ(list->AllBelow<GoodsItemBase>(true).size(),
              PurchaseSystem::Instance().GetPurchaseItems(PurchaseItemType::GiftPackage).size());

    Ref<PackageTitle> title = Create("Title", list)->Add<PackageTitle>();
    title->content = list->GetOrAdd<RectTransform>();
    title->title = title->object->GetOrAdd<RectTransform>();
    title->content->SetWidth(800);
    title->OnUpdate();
    EXPECT_EQ(title->title->Width(), 795);
}

} // namespace
