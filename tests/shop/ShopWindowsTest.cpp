// The shop's windows, used as by a player: opens every tab, buys every card, and checks what arrives.
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/program/Reach.h"
#include "engine/services/Preferences.h"
#include "engine/services/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/controls/Button.h"
#include "game/battle/TestLevelData.h"
#include "game/core/FormatText.h"
#include "game/core/WinName.h"
#include "game/data/player/ShopTables.h"
#include "game/online/phone/SDKManager.h"
#include "game/screens/shop/GfitSubContentBase.h"
#include "game/screens/shop/GoodsItemBase.h"
#include "game/screens/shop/ScrollViewDragToTarget.h"
#include "tests/hud/HuntStage.h"
#include "tests/progression/Shop.h"
#include "tests/shop/QuickPhone.h"

using namespace game;

namespace {

struct ShopWindows : HuntStage {
    using Belongings = ShopBase::Belongings;

    ShopWindows() {
        PhoneSdk::Use(phone);
        Hunter().UpdateHunterCurrency(11480);
        Hunter().UpdateHunterDiamond(346 - Hunter().HunterDiamond);
    }

    const std::shared_ptr<QuickPhone> phone = std::make_shared<QuickPhone>();
    static UIController& Windows() { return UIController::Instance(); }
    static PurchaseItem& Item(int id) { return *PurchaseSystem::Instance().GetPurchaseItems(id); }
    bool OpenShop(const WinArgs& args) {
        Windows().CloseAllShownWin(false);
        Wait(0.5);
        Windows().OpenWin(WinName::GiftBagUI, OpenFlag::Ignore, args);
        return Shows(WinName::GiftBagUI);
    }
    // Lets the store report purchases that were paid for in an earlier run.
    static void ReportLostPurchases(std::initializer_list<int> itemIds) {
        nlohmann::json orders = nlohmann::json::array();
        for (int id : itemIds)
            orders.push_back({{"productId", Item(id).sku},
                              {"orderId", std::to_string(orders.size())},
                              {"purchaseToken", "-"}});
        PurchaseSystem::Instance().ConsumeOrder();
        PhoneSdk::Send("UACommunication", "QueryPurchasesInAppCallBack",
                       nlohmann::json{{"inAppInfo", orders}}.dump());
    }
    std::vector<Ref<GoodsItemBase>> Cards() {
        return Windows().Get(WinName::GiftBagUI)->viewBase()->object->AllBelow<GoodsItemBase>();
    }
    static std::string TextOf(const Ref<SceneObject>& parent, const std::string& name) {
        for (const Ref<Text>& text : parent->AllBelow<Text>())
            if (text->object->name == name) return text->text;
        return {};
    }
    void TapButton(const std::string& name) {
        for (const Ref<Button>& button : Windows().currentUI()->viewBase()->object->AllBelow<Button>())
            if (button->object->name == name) return button->Click();
        ADD_FAILURE() << "no button " << name;
    }
    static int ToNumber(std::string text) { // "1,200"
        std::erase(text, ',');
        return std::atoi(text.c_str());
    }
    std::string SelectedTab() { // returns its name
        for (SceneObject* tab : Windows().currentUI()->viewBase()->object->Child("TabContent")->Children())
            if (tab->Child("select")->ActiveSelf()) return tab->name;
        return "none";
    }
};

TEST_F(ShopWindows, EveryCardDeliversWhatItShows) {
    int boughtCount = 0;
    for (NewGiftType tab :
         {NewGiftType::Diamonds, NewGiftType::Coins, NewGiftType::HunterChest, NewGiftType::GigBag}) {
        ASSERT_TRUE(OpenShop({tab}));
        for (size_t i = 0; i < Cards().size(); ++i) {
            SCOPED_TRACE(ToText(tab) + " " + std::to_string(i));
            Hunter().UpdateHunterDiamond(5000);
            GoodsItemBase& card = *Cards()[i];
            const int shownCount = ToNumber(TextOf(card.object, "countText"));
            const int factor = TextOf(card.object, "Caption").starts_with("First") ? 2 : 1;
            const int price = ToNumber(TextOf(card.object, "diamondBtnText"));
            const Belongings ownedBefore = ShopBase::PlayerBelongings();
            for (const Ref<UIBtnBase>& button :
                 {card.buyButton, card.diamondBtn, card.freeBtn, card.videoBtn})
                if (button && button->object->ActiveInScene()) button->Click();
            Wait(0.1);
            bool isSoundHeard = IsHeard("Successful_Purchase");
            Wait(0.9);
            const bool needsConfirmation = Windows().currentUI()->winName() == WinName::HunterShop_OkPOP;
            if (needsConfirmation) TapButton("buyButton");
            Wait(0.1);
            isSoundHeard |= IsHeard("Successful_Purchase");
            const bool isSilent = tab == NewGiftType::HunterChest || (tab == NewGiftType::Coins && price > 0);
            EXPECT_EQ(isSoundHeard, !isSilent);
            Wait(1.9);
            Belongings ownedAfter = ShopBase::PlayerBelongings();
            EXPECT_NE(ownedAfter, ownedBefore);
            if (tab == NewGiftType::Diamonds)
                EXPECT_EQ(ownedAfter["diamond"], ownedBefore.at("diamond") + shownCount * factor);
            if (tab == NewGiftType::Coins) EXPECT_EQ(ownedAfter["gold"], ownedBefore.at("gold") + shownCount);
            if (tab == NewGiftType::Coins)
                EXPECT_EQ(ownedAfter["diamond"], ownedBefore.at("diamond") - price);
            if (needsConfirmation) {
                EXPECT_TRUE(Shows(WinName::HunterShopGetGiftPOP));
                EXPECT_EQ(Shown("rewardText"), Grouped(shownCount * factor));
            }
            ++boughtCount;
            ASSERT_TRUE(OpenShop({tab}));
        }
    }
    EXPECT_EQ(boughtCount, 19);
    ASSERT_GT(Table<PlayerGiftNumData>().GetTableLength(), 0);
    for (const auto& pack : Table<PlayerGiftNumData>().tableList())
        EXPECT_EQ(pack->buyNum, 1) << "pack " << pack->giftID;
}

TEST_F(ShopWindows, OpensOnTheTabThatFitsItsArguments) {
    const struct {
        const char* description;
        bool hasPacks, hasFreeOffers;
        WinArgs args;
        const char* expectedTab;
    } cases[] = {
        {"packs go first", true, true, {WinName::HunterMainUI}, "Tab0"},
        {"unless a tab is asked for", true, true, {NewGiftType::Diamonds}, "Tab1"},
        {"from a window to what is free", false, true, {WinName::HunterMainUI}, "Tab1"},
        {"nothing is free, and the first tab is empty", false, false, {WinName::HunterMainUI}, "Tab1"},
        {"an argument of another type", false, true, {7}, "Tab1"},
        {"without arguments", false, true, {}, "Tab1"},
        {"a tab of the older shop", false, true, {NewGiftType::Halloween}, "Tab0"},
    };
    for (const auto& [description, hasPacks, hasFreeOffers, args, expectedTab] : cases) {
        Item(6001).ShelfState = hasPacks ? E_PurchaseItemState::Sheif : E_PurchaseItemState::UnSheif;
        for (const auto& row : Table<HunterShopRefresh>().tableList())
            row->chestRefresh = row->goldRefresh = row->diamondRefresh = hasFreeOffers ? 0 : int64_t{1} << 40;
        ASSERT_TRUE(OpenShop(args)) << description;
        EXPECT_EQ(SelectedTab(), expectedTab) << description;
    }
    EventCenter::Dispatch(ConstKey::Event_SwitchSelectGiftType, NewGiftType::Coins);
    EXPECT_EQ(SelectedTab(), "Tab2");
    Windows().currentUI()->viewBase()->OnPhysicalBack();
    EXPECT_TRUE(Shows(WinName::HunterMainUI));
}

// The selected tab's items come first, then as many others as fit.
TEST_F(ShopWindows, FillsAPortraitWindow) {
    auto shownContents = [] {
        std::map<float, std::string> namesByHeight;
        for (const auto& content : Windows().currentUI()->viewBase()->object->AllBelow<GfitSubContentBase>())
            namesByHeight[-content->transform->LocalPosition().y] = content->object->name;
        std::string names;
        for (const auto& [height, name] : namesByHeight) names += name + " ";
        return names;
    };
    ASSERT_TRUE(OpenShop({NewGiftType::Coins}));
    EXPECT_EQ(shownContents(), "CoinsContent ");
    Screen::Resized(720, 1280);
    Wait(0.1);
    EXPECT_EQ(shownContents(), "CoinsContent chestContent GigBagContent DiamondsContent ");
    Screen::Resized(1440, 720);
    Wait(0.1);
    EXPECT_EQ(shownContents(), "CoinsContent ");
}

TEST_F(ShopWindows, ACardShowsNothingOfAnothersItem) {
    for (NewGiftType tab :
         {NewGiftType::Diamonds, NewGiftType::HunterChest, NewGiftType::GigBag, NewGiftType::Diamonds})
        ASSERT_TRUE(OpenShop({tab}));
    const std::string picture = Cards()[0]->image->sprite->location;
    EXPECT_NE(picture.find("gift_diamond_1"), std::string::npos) << picture;
}

TEST_F(ShopWindows, AnOfferShowsWhenItReturns) {
    double now = 1.79e9;
    Time::SetUnixClock([&] { return now; });
    ASSERT_TRUE(OpenShop({NewGiftType::Coins}));
    const auto cards = Cards();
    GoodsItemBase& freeCard = **std::ranges::find_if(
        cards, [](const auto& card) { return card->freeBtn->object->ActiveInScene(); });
    const int freeOfferCount = std::atoi(Shown("GoldDotText").c_str());
    freeCard.freeBtn->Click();
    freeCard.freeBtn->Click();
    Wait(1);
    EXPECT_FALSE(freeCard.freeBtn->object->ActiveInScene());
    EXPECT_EQ(freeCard.timeBtnText->text, "04:00:00");
    EXPECT_EQ(Shown("rewardText"), "200");
    Windows().currentUI()->viewBase()->OnPhysicalBack();
    Wait(1);
    EXPECT_EQ(std::atoi(Shown("GoldDotText").c_str()), freeOfferCount - 1);
    now += 4 * 3600 - 90;
    Wait(0.1);
    EXPECT_EQ(freeCard.timeBtnText->text, "00:01:30");
    now += 90;
    Wait(0.1);
    EXPECT_TRUE(freeCard.freeBtn->object->ActiveInScene());
    EXPECT_FALSE(freeCard.timeBtn->ActiveInScene());
    EXPECT_EQ(std::atoi(Shown("GoldDotText").c_str()), freeOfferCount);
}

// If the phone hangs for a moment, two taps arrive in one frame.
TEST_F(ShopWindows, AChestIsBoughtOnceByTwoTaps) {
    Hunter().UpdateHunterDiamond(2000);
    ASSERT_TRUE(OpenShop({NewGiftType::HunterChest}));
    const auto cards = Cards();
    GoodsItemBase& card = **std::ranges::find_if(
        cards, [](const auto& each) { return each->diamondBtn->object->ActiveInScene(); });
    const int openedChests = Preferences().Int("Chest_open");
    Vector2 point{0};
    ASSERT_EQ(Reach(*card.diamondBtn->object, point), "");
    for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended, TouchPhase::Began, TouchPhase::Ended})
        Input::Touch(0, phase, point);
    ASSERT_TRUE(Shows(WinName::HunterChestUI_OpenChest));
    EXPECT_EQ(Preferences().Int("Chest_open"), openedChests + 1);
}

TEST_F(ShopWindows, AChestThatIsTooExpensiveShowsItsContents) {
    Hunter().UpdateHunterDiamond(-Hunter().HunterDiamond);
    ASSERT_TRUE(OpenShop({NewGiftType::HunterChest}));
    Play("tap Chest5/clickbj");
    EXPECT_TRUE(Shows(WinName::HunterChestUI_Info));
    Picture("chest-saved-for");
}

TEST_F(ShopWindows, TheDailyDiamondsOnlyShowATip) {
    ASSERT_TRUE(OpenShop({NewGiftType::Diamonds}));
    Play("tap freeBtn\nwait 0.5");
    Picture("diamonds-of-the-day");
    const auto toasts = engine::VisibleObjects("TipText");
    ASSERT_FALSE(toasts.empty());
    EXPECT_EQ(toasts.front()->Get<engine::Text>()->text, "Yours now: Diamonds +10");
    EXPECT_EQ(Window(), WinName::GiftBagUI);
}

TEST_F(ShopWindows, ItemsThatCantBeDeliveredArentShown) {
    const struct {
        const char* expectedLog;
        PurchaseItemType itemType;
        std::function<void(PurchaseItemData&)> editRow;
    } cases[] = {
        {"there is no chest 9_9_1", PurchaseItemType::Chest, [](auto& row) { row.chest = "9_9_1"; }},
        {"it brings nothing", PurchaseItemType::Gold, [](auto&) {}},
        {"it has no product in the store", PurchaseItemType::Diamond,
         [](auto& row) { row.diamond = 5, row.Stype = 1; }},
        {"there is no rifle 123", PurchaseItemType::GiftPackage,
         [](auto& row) { row.weapon = "123", row.gold = 5; }},
        {"there is no bullet 456", PurchaseItemType::GiftPackage,
         [](auto& row) { row.bullet = "456_7", row.gold = 5; }},
    };
    auto& items = PurchaseSystem::Instance().itemList;
    for (const auto& [expectedLog, itemType, editRow] : cases) {
        auto row = std::make_shared<PurchaseItemData>();
        row->ID = 1; // before all others
        row->type = static_cast<int>(itemType);
        row->isShow = 1;
        row->holidayName = "0";
        editRow(*row);
        items.insert(items.begin(), std::make_unique<PurchaseItem>(row));
        items.front()->ShelfState = E_PurchaseItemState::Sheif;
    }
    const std::pair<NewGiftType, size_t> tabs[] = {{NewGiftType::GigBag, 1},
                                                   {NewGiftType::Diamonds, 6},
                                                   {NewGiftType::Coins, 6},
                                                   {NewGiftType::HunterChest, 6}};
    LogCapture log;
    for (auto [tab, count] : tabs) {
        ASSERT_TRUE(OpenShop({tab}));
        EXPECT_EQ(Cards().size(), count) << ToText(tab);
    }
    for (const auto& each : cases) EXPECT_TRUE(log.Has(each.expectedLog)) << each.expectedLog;
}

// The store may report late that it no longer sells the first item. The other cards then move up.
TEST_F(ShopWindows, TheItemThatWasConfirmedIsBought) {
    ASSERT_TRUE(OpenShop({NewGiftType::Diamonds}));
    Cards()[1]->buyButton->Click();
    ASSERT_TRUE(Shows(WinName::HunterShop_OkPOP));
    std::erase_if(PurchaseSystem::Instance().goodsList,
                  [](const DetailsInfo& each) { return each.productId == Item(3001).sku; });
    const int diamondsBefore = Hunter().HunterDiamond;
    Hunter().UpdateHunterCurrency(1); // makes the shop refresh its cards
    Wait(0.5);
    TapButton("buyButton");
    ASSERT_TRUE(Shows(WinName::HunterShopGetGiftPOP));
    EXPECT_EQ(Hunter().HunterDiamond, diamondsBefore + 1000) << "500, doubled for the first purchase";
}

TEST_F(ShopWindows, PacksAreOfferedOnTheirOccasions) {
    HunterShopSystem& shop = Shop();
    auto offeredPack = [&](int occasion) { // ID of the pack, 0 = none
        Windows().CloseAllShownWin(false);
        shop.PushGift(occasion);
        Wait(0.1);
        UIModel* currentWindow = Windows().currentUI();
        if (!currentWindow || currentWindow->winName() != WinName::HunterShopGiftPush) return 0;
        for (int id : {6001, 6002})
            if (Shown("giftTitleName") ==
                LanguageController::Instance().GetContent(Item(id).m_data->nameIndex))
                return id;
        return -1;
    };
    auto setWeights = [](int id, const char* weights) { Row<PurchaseItemData>(id)->PushWeight = weights; };
    setWeights(6001, "1_0|2_0.5|3_x|4_1");
    int offerCount = 0;
    for (int i = 0; i < 60; ++i) offerCount += offeredPack(2) == 6001;
    EXPECT_NEAR(offerCount, 30, 15);
    for (int occasion : {0, 1, 3, 5}) EXPECT_EQ(offeredPack(occasion), 0) << occasion;
    EXPECT_EQ(offeredPack(4), 6001);

    ShopBase::UnlockGround(2);
    setWeights(6002, "1_1|2_0|3_0|4_1");
    for (int i = 0; i < 5; ++i) EXPECT_EQ(offeredPack(4), 6002) << "the newest ground's goes first";
    Hunter().CurLockChapter = 3;
    setWeights(6001, "1_0|2_0|3_0|4_1");
    bool isOffered[2] = {};
    for (int i = 0; i < 20; ++i) isOffered[offeredPack(4) == 6002] = true;
    EXPECT_TRUE(isOffered[0] && isOffered[1]);
    Item(6001).ShelfState = Item(6002).ShelfState = E_PurchaseItemState::UnSheif;
    for (const auto& row : Table<HunterShopGiftShelf>().tableList()) row->isShelf = 0;
    EXPECT_EQ(offeredPack(4), 0);
}

// The store may answer after the shop was closed, or twice, or may no longer sell a product.
TEST_F(ShopWindows, ThePlayerIsToldHowAPurchaseEnded) {
    const int diamondsBefore = Hunter().HunterDiamond;
    auto startPurchase = [this] {
        ASSERT_TRUE(OpenShop({NewGiftType::Diamonds}));
        Cards()[0]->buyButton->Click();
        ASSERT_TRUE(Shows(WinName::HunterShop_OkPOP));
    };
    phone->isSlow = true;
    startPurchase();
    TapButton("buyButton");
    Wait(1);
    Windows().OpenWin(WinName::HunterMainUI);
    ASSERT_TRUE(Shows(WinName::HunterMainUI));
    phone->Answer();
    phone->Answer();
    ASSERT_TRUE(Shows(WinName::HunterShopGetGiftPOP));
    EXPECT_EQ(Shown("rewardText"), "160");
    TapButton("CloseBtn");
    Wait(1);
    EXPECT_EQ(Hunter().HunterDiamond, diamondsBefore + 160);

    startPurchase();
    PurchaseSystem::Instance().goodsList = {{.productId = "something else"}};
    TapButton("buyButton");
    Wait(0.5);
    Picture("nothing-bought");
    const auto toasts = engine::VisibleObjects("TipText");
    ASSERT_FALSE(toasts.empty());
    EXPECT_EQ(toasts.front()->Get<engine::Text>()->text, "Nothing was bought");
    EXPECT_EQ(Hunter().HunterDiamond, diamondsBefore + 160);
}

// When the purchase arrives, the player may already be in a hunt. Or the store has refused a second tap, and
// the game took this for the answer to the first one.
TEST_F(ShopWindows, APurchaseIsReportedEvenIfNoWindowWaitsForIt) {
    phone->isSlow = true;
    const std::pair<int, GameStation> arrivals[] = {
        {3001, GameStation::Battle}, {3002, GameStation::UI}, {6001, GameStation::UI}};
    for (auto [id, station] : arrivals) {
        SCOPED_TRACE(id);
        Item(id).BuyIap("", {});
        Wait(0.5);
        Open<UIViewBase>(WinName::HudUI_Hunt_GameStartPanel, RivalSearch{Hunt().HuntingGround});
        Windows().SwichUIGameStation(station);
        phone->Answer();
        Wait(0.5);
        const auto toasts = engine::VisibleObjects("TipText");
        ASSERT_FALSE(toasts.empty());
        EXPECT_EQ(toasts.front()->Get<engine::Text>()->text.substr(0, 11), "Yours now: ");
        EXPECT_EQ(Window(), WinName::HudUI_Hunt_GameStartPanel)
            << "otherwise the hunt would be lost before it begins";
        Windows().SwichUIGameStation(GameStation::UI);
        Open<UIViewBase>(WinName::HunterMainUI);
        Wait(5);
    }
    Item(3001).BuyIap("", [](const auto&) { ADD_FAILURE() << "it was refused"; });
    Wait(0.5);
    PhoneSdk::Send("UACommunication", "PurchaseCallBack", R"({"productId": "", "responseCode": 6})");
    Wait(0.5);
    phone->Answer();
    EXPECT_TRUE(Shows(WinName::HunterShopGetGiftPOP));
}

// For example, a season may have ended, whose results open at the same moment.
TEST_F(ShopWindows, ALostPackOpensAfterTheOtherWindowsOfTheMainScreen) {
    Windows().OpenWin(WinName::HunterMainUI);
    ASSERT_TRUE(Shows(WinName::HunterMainUI));
    ReportLostPurchases({6001});
    Windows().OpenWin(WinName::HunterTaskUI);
    ASSERT_TRUE(Shows(WinName::HunterTaskUI));
    Wait(1);
    EXPECT_EQ(Window(), WinName::HunterTaskUI);
    Windows().OpenWin(WinName::HunterMainUI);
    EXPECT_TRUE(Shows(WinName::HunterChestUI_OpenChest));
}

// All orders of the same item are reported as one sum. There may be many of them, because a profile from
// another device gets everything that was ever bought here.
TEST_F(ShopWindows, EachRecoveredPurchaseIsReported) {
    Windows().OpenWin(WinName::HunterMainUI);
    ASSERT_TRUE(Shows(WinName::HunterMainUI));
    ReportLostPurchases({3001, 3002, 3003, 3001});
    for (const char* diamonds : {"240", "1,000", "1,200"}) {
        ASSERT_TRUE(Shows(WinName::HunterShopGetGiftPOP)) << diamonds;
        EXPECT_EQ(Shown("rewardText"), diamonds);
        Play("key back");
    }
    EXPECT_TRUE(Shows(WinName::HunterMainUI));
}

TEST(ShopPages, ADragLeadsToTheNearestPageInItsDirection) {
    const struct {
        float from, to;
        int pageCount, expectedPage;
    } cases[] = {{0, 0.1f, 4, 1},        {0, 0.04f, 4, 0}, {1 / 3.0f, 0.2f, 4, 0},
                 {1 / 3.0f, 0.3f, 4, 1}, {1, 0.8f, 2, 1},  {0, 0.5f, 1, 0}};
    for (auto [from, to, pageCount, expectedPage] : cases)
        EXPECT_EQ(ScrollViewDragToTarget::PageAfterDrag(from, to, pageCount), expectedPage)
            << from << " to " << to;
}

// The player swipes through the packs. Some of them expire while the player looks at them.
TEST_F(ShopWindows, PacksCanBeSwiped) {
    constexpr int kHour = 3600;
    double now = static_cast<double>(Table<HuntGiftGroup>().tableList()[0]->ShelfTime) + kHour;
    Time::SetUnixClock([&] { return now; });
    ShopBase::UnlockGround(3); // four rifles for a limited time, and the season's two kinds of bullets
    ASSERT_TRUE(OpenShop({NewGiftType::GigBag}));
    auto frontCard = [&] { // name of the card that isn't faded
        Wait(2);
        std::string names;
        for (const auto& card : Cards())
            if (card->object->Get<CanvasGroup>()->alpha == 1) names += TextOf(card->object, "giftTitleName");
        return names;
    };
    EXPECT_EQ(Cards().size(), 6u);
    EXPECT_EQ(frontCard(), "Frost hunter pack");
    const struct {
        const char *gesture, *expectedPack;
    } touches[] = {{"drag 300 0 -300 0 0.3", "Night watch pack"},
                   {"drag 300 0 -700 0 0.2", "Hedge and thorn pack"},
                   {"drag -300 0 300 0 0.3", "Night watch pack"},
                   {"drag 300 0 250 0 0.3", "Night watch pack"},
                   {"tap 1000 0", "Hedge and thorn pack"},
                   {"tap 1000 0", "High summer pack"},
                   {"tap 1000 0", "Frost Cap tin"}};
    for (const auto& [gesture, expectedPack] : touches) {
        Play(gesture);
        EXPECT_EQ(frontCard(), expectedPack) << gesture;
        Picture("packs-" + std::string(expectedPack));
    }
    now += 72 * kHour; // the rifles have expired, and the card in front stays there
    EXPECT_EQ(frontCard(), "Frost Cap tin");
    EXPECT_EQ(Cards().size(), 2u);
    Picture("packs-fewer");
    now += 96 * kHour;
    EXPECT_EQ(frontCard(), "");
    EXPECT_EQ(Shown("showNoGoodsTipText"), LanguageController::Instance().GetContent("hunt_263"));
    Picture("packs-none");
}

// Four of the six packs contain a rifle. The fifth has a chest with pieces, which isn't reported.
TEST_F(ShopWindows, RiflesAreReportedWhereTheyWereBought) {
    Time::SetUnixClock(
        [now = static_cast<double>(Table<HuntGiftGroup>().tableList()[0]->ShelfTime) + 3600] { return now; });
    ShopBase::UnlockGround(3);
    for (int pack = 0; pack < 6; ++pack) {
        ASSERT_TRUE(OpenShop({NewGiftType::GigBag}));
        Cards()[0]->Buy();
        Wait(1);
    }
    EXPECT_EQ(std::ranges::count(phone->reports, "purchase_weapon"), 4);
}

TEST_F(ShopWindows, TheLargestNumberStaysOnItsCard) {
    ASSERT_TRUE(OpenShop({NewGiftType::Coins}));
    Cards()[0]->diamondBtn->Click();
    ASSERT_TRUE(Shows(WinName::HunterShop_OkPOP));
    auto worldX = [](const auto& widget, float x) { return widget->transform->TransformPoint({x, 0, 0}).x; };
    Ref<Text> amountText;
    for (const auto& text : Windows().currentUI()->viewBase()->object->AllBelow<Text>())
        if (text->object->name == "currencyText") amountText = text;
    amountText->text = "2147483647";
    Wait(0.1);
    Ref<SceneObject> card = Windows().currentUI()->viewBase()->object->Child("Panel")->Child("Plate");
    const Rect lastDigit = amountText->CharacterRect(9), cardRect = card->Get<RectTransform>()->LocalRect();
    EXPECT_LT(worldX(amountText, lastDigit.x + lastDigit.width), worldX(card, cardRect.x + cardRect.width));
    EXPECT_EQ(amountText->object->Parent()->Child("goldIcon")->Get<RectTransform>()->Width(), 96)
        << "the text shrinks instead of the icon";
}

// Draws all states to look at, if HUNT_PICTURES=DIR is set in the environment.
TEST_F(ShopWindows, AreDrawnAsDesigned) {
    auto closeRewards = [&] { // or the next picture would show them
        if (Window() == WinName::HunterShopGetGiftPOP) TapButton("CloseBtn");
        Wait(0.5);
    };
    for (NewGiftType tab :
         {NewGiftType::Diamonds, NewGiftType::Coins, NewGiftType::HunterChest, NewGiftType::GigBag}) {
        ASSERT_TRUE(OpenShop({tab}));
        Wait(0.5);
        Picture("shop-" + ToText(tab));
        if (tab == NewGiftType::HunterChest || tab == NewGiftType::GigBag) continue;
        Cards().back()->Buy();
        Wait(0.5);
        Picture("shop-" + ToText(tab) + "-taken");
        closeRewards();
        Cards()[0]->buyButton->Click();
        Cards()[0]->diamondBtn->Click();
        Wait(1);
        Picture("buy-" + ToText(tab));
        TapButton("buyButton");
        Wait(1.5);
        Picture("received-" + ToText(tab));
        closeRewards();
    }
    Windows().CloseAllShownWin(false);
    Windows().PopupWin(WinName::HunterShopGiftPush, OpenFlag::Popup, {6001});
    Wait(1);
    Picture("push");
}

} // namespace
