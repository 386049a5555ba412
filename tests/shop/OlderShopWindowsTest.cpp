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
    static Ref<SceneObject> Named(const Ref<SceneObject>& below, const std::string& name) {
        Ref<SceneObject> found;
        for (const Ref<Transform>& each : below->AllBelow<Transform>())
            if (each->object->name == name && !found) found = each->object;
        return found;
    }
    bool Is(WinName window) {
        return game.Until([=] { return RealGame::IsAtRest() && Windows().currentUI()->winName() == window; });
    }
    bool Press(const Ref<SceneObject>& below) { // clicks the button that buys; false if there is none
        for (const char* name : {"buyButton", "diamondBtn", "freeBtn", "videoBtn"})
            if (Ref<SceneObject> button = Named(below, name)) return button->Get<UIBtnBase>()->Click(), true;
        return false;
    }
    void Wait(double seconds) { game.program.runtime.Run(seconds); }
    void Back() {
        Windows().currentUI()->viewBase()->OnPhysicalBack();
        Wait(1);
    }
};

TEST_F(OlderShopWindows, CardsOfTheOlderShopDeliverOnce) {
    const struct {
        const char *tab, *card, *line;
        WinName shows;
    } offers[] = {{"ChestToggle", "chests[1]", "", WinName::HunterChestUI_OpenChest}, // for a video
                  {"GoldToggle", "goldsCell[0]", "Cost 30 Diamonds,Got Money!", WinName::HunterShop},
                  {"GoldToggle", "goldsCell[4]", "Get 200G olds", WinName::HunterShop},
                  {"DiamondsToggle", "diamondsCell[0]", "", WinName::HunterShopGetGiftPOP}, // for money
                  {"DiamondsToggle", "diamondsCell[4]", "", WinName::HunterShop}};
    Player::player->diamond.ownCount = 2000;
    for (const auto& [tab, name, line, shows] : offers) {
        SCOPED_TRACE(name);
        game.Play("open HunterShop");
        ASSERT_TRUE(Is(WinName::HunterShop));
        Named(Window(), tab)->Get<Toggle>()->Set(true);
        const Ref<SceneObject> card = Named(Window(), name);
        ASSERT_TRUE(card);
        const auto before = ShopBase::Owned();
        ASSERT_TRUE(Press(card));
        Wait(0.1);
        const auto toasts = VisibleObjects("TipText");
        EXPECT_EQ(toasts.empty() ? "" : toasts[0]->Get<Text>()->text, line);
        EXPECT_TRUE(Is(shows));
        EXPECT_NE(ShopBase::Owned(), before);
        Windows().CloseAllShownWin(false);
        Wait(5); // videos have a cool-down
        Windows().OpenWin(WinName::HunterMainUI);
        ASSERT_TRUE(Is(WinName::HunterMainUI));
    }
    game.Play("open HunterShop");
    Named(Window(), "DiamondsToggle")->Get<Toggle>()->Set(true);
    Wait(1);
    EXPECT_FALSE(Press(Named(Window(), "diamondsCell[4]"))) << "the free offer has a cool-down";
}

TEST_F(OlderShopWindows, APackBehindTheFirstIsChosenAndThenBought) {
    ShopBase::Unlock(2);
    game.Play("open HunterShop");
    Named(Window(), "GiftToggle")->Get<Toggle>()->Set(true);
    Wait(1);
    const Ref<HunterScrollShopView> row = Window()->FirstBelow<HunterScrollShopView>();
    ASSERT_EQ(row->items.size(), 2u);
    for (int other : {-1, 0, 2}) row->SelectCell(other);
    EXPECT_EQ(row->Selected(), 0);
    auto cell = [&](int place) { return row->CellOf(place).As<HunterShopCell>(); };
    ASSERT_TRUE(cell(1)->ClickObj->object->ActiveSelf());
    cell(1)->ClickObj->Click();
    EXPECT_EQ(row->Selected(), 1);
    Wait(0.5);
    EXPECT_EQ(row->Position(), 1);
    EXPECT_FALSE(cell(1)->ClickObj->object->ActiveSelf());
    EXPECT_TRUE(cell(0)->ClickObj->object->ActiveSelf());

    const auto before = ShopBase::Owned();
    cell(1)->PriceBtn->Click();
    EXPECT_TRUE(Is(WinName::HunterChestUI_OpenChest)) << "the pack opens there";
    auto after = ShopBase::Owned();
    EXPECT_GE(after["gold"] - before.at("gold"), Row<PurchaseItemData>(6002)->gold);
    EXPECT_GT(after["rifle 649901"], 0);
}

TEST_F(OlderShopWindows, APaymentContinuesAfterTheMissingMoneyWasBought) {
    PVPGold& tokens = PlayerOtherModes::Instance().pvpGold;
    int paid = 0;
    std::function<void()> buy = [&] { paid += tokens.Spend(400, buy); };
    buy();
    ASSERT_TRUE(Is(WinName::CurrencyRecommendationPopUI));
    Back();
    tokens.Earn(400);
    EventCenter::Dispatch(ConstKey::Event_PopRewardEnd);
    EXPECT_EQ(paid, 0) << "the player has declined";
    tokens.SetData(-400);

    hunter.UpdateHunterDiamond(100 - hunter.HunterDiamond);
    buy();
    ASSERT_TRUE(Is(WinName::CurrencyRecommendationPopUI));
    // The first two cards don't bring enough: 50 tokens for a video, 300 for 20 diamonds. The third brings
    // 2000.
    ASSERT_TRUE(Press(Named(Window(), "DiamondCard[2]")));
    ASSERT_TRUE(Is(WinName::HunterShop_OkPOP));
    ASSERT_TRUE(Press(Window()));
    ASSERT_TRUE(Is(WinName::HunterShopGetGiftPOP));
    EXPECT_EQ(paid, 0) << "the player still looks at the reward";
    Back();
    ASSERT_TRUE(game.Until([&] { return paid == 1; }));
    EXPECT_EQ(tokens.OwnCount(), 1600);
    EXPECT_EQ(hunter.HunterDiamond, 0);
    Wait(2);
    EXPECT_EQ(paid, 1);
}

// Before the very first purchase, which brings more, the card shows both amounts.
TEST_F(OlderShopWindows, TheVeryFirstDiamondsBringMore) {
    for (bool hasBought : {false, true}) {
        Player::player->DiamondFirstBuy = hasBought;
        for (PurchaseItem* item : PurchaseSystem::Instance().GetPurchaseItems(PurchaseItemType::Diamond))
            item->SpecialDisCount = 1.5f;
        Windows().PopupWin(WinName::CurrencyRecommendationPopUI, OpenFlag::Popup,
                           Purchase{PurchaseType::Diamond, 300});
        ASSERT_TRUE(Is(WinName::CurrencyRecommendationPopUI));
        const Ref<SceneObject> card = Named(Window(), "DiamondCard[0]");
        EXPECT_EQ(bool(Named(card, "newcountText")), !hasBought);
        EXPECT_EQ(bool(Named(card, "countText")), hasBought);
        if (!hasBought) {
            EXPECT_EQ(Named(card, "newcountText")->Get<Text>()->text, "750");
            EXPECT_EQ(Named(card, "oldCountText")->Get<Text>()->text, "500");
        }
        Back();
    }
}

TEST_F(OlderShopWindows, PacksAreListedBelowEachOther) {
    game.Play("open HunterGiftBagUI");
    const Ref<SceneObject> list = Create("Packages");
    Ref<PackagesContent> packs = list->Add<PackagesContent>();
    for (const Ref<GoodsItemBase>& card : Window()->AllBelow<GoodsItemBase>(true))
        if (card->object->name == "GiftGoodsItem") packs->itemPrefab = card;
    ASSERT_TRUE(packs->itemPrefab);
    packs->itemPrefab->OnClockRunning(3725);
    EXPECT_EQ(packs->itemPrefab->priceText->text, "01:02:05");
    packs->itemContent = list;
    packs->Refresh();
    packs->Refresh();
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
