// Purchases whose answers come late, twice, after a restart or never, and videos with a reward.
#include <nlohmann/json.hpp>

#include "engine/base/Files.h"
#include "engine/services/Application.h"
#include "engine/services/PhoneSdk.h"
#include "engine/services/Preferences.h"
#include "game/data/config/GeneralTables.h"
#include "game/online/phone/SDKManager.h"
#include "game/player/PlayerOtherModes.h"
#include "game/presentation/sound/AudioController.h"
#include "game/progression/ads/UIAdsController.h"
#include "game/progression/shop/FreeTimerPurchaseItem.h"
#include "game/progression/shop/GoodsQueries.h"
#include "tests/data/DiskWaits.h"
#include "tests/data/FullDisk.h"
#include "tests/progression/Shop.h"

using namespace game;

namespace {

// A simulated phone. It answers purchases and videos when the test tells it to.
class TestPhone : public PhoneSdkDevice {
  public:
    struct Order {
        std::string product, id;
        bool operator==(const Order&) const = default;
    };
    std::vector<Order> listedOrders; // paid orders that the store still lists
    std::vector<std::string> requestedProducts, consumedTokens, reportedProperties;
    bool hasVideos = true;

    std::string Call(const std::string&, const std::string& method,
                     const std::vector<std::string>& arguments) override {
        if (method == "isReady") return hasVideos ? "true" : "false";
        if (method == "purchase") requestedProducts.push_back(arguments[0]);
        if (method == "onTrackUserSet") reportedProperties.push_back(arguments[0]);
        if (method == "queryPurchasesInAppAsync") {
            nlohmann::json list = nlohmann::json::array();
            for (const Order& each : listedOrders)
                list.push_back(
                    {{"productId", each.product}, {"orderId", each.id}, {"purchaseToken", "of " + each.id}});
            SendToGame("QueryPurchasesInAppCallBack", {{"inAppInfo", list}});
        }
        if (method == "consumeProductAsync") {
            consumedTokens.push_back(arguments[1]);
            std::erase_if(listedOrders, [&](const Order& each) { return "of " + each.id == arguments[1]; });
            SendToGame("ConsumeProductCallBack",
                       {{"productId", arguments[0]}, {"purchaseToken", arguments[1]}});
        }
        return {};
    }
    static void AnswerPurchase(const Order& order, int code = 0) {
        SendToGame("PurchaseCallBack", {{"productId", order.product},
                                        {"purchaseOrderId", order.id},
                                        {"responseCode", code},
                                        {"responseDescribe", nullptr}});
    }
    static void ReportVideo(std::initializer_list<E_AdCallBackState> states) {
        for (E_AdCallBackState state : states)
            PhoneSdk::Send("UACommunication", "RewardVideoAdCallBackState",
                           std::to_string(static_cast<int>(state)));
    }
    static void SendToGame(const std::string& method, const nlohmann::json& record) {
        PhoneSdk::Send("UACommunication", method, record.dump());
    }
};

struct StoreTest : ShopBase {
    std::shared_ptr<TestPhone> phone = std::make_shared<TestPhone>();

    StoreTest() { Restart(); }
    void Restart(const std::function<void()>& editTables = {}) {
        Start(editTables);
        OpenShop();
    }
    void OpenShop() {
        PhoneSdk::Use(phone);
        SDKManager::Instance().InitALLSDK();
        StartShop();
        UIAdsController::Instance().Init();
        Run();
    }
    void RecoverOrders() {
        PurchaseSystem::Instance().ConsumeOrder();
        Run();
    }
    static Belongings AddRewards(Belongings belongings, const Rewards& rewards) {
        for (const HunterChestInfo& reward : rewards) AddReward(belongings, reward);
        return belongings;
    }
    static std::vector<std::shared_ptr<PurchaseItemData>> ItemsForMoney() {
        return Table<PurchaseItemData>().WhereList([](const PurchaseItemData& row) {
            return row.Stype == static_cast<int>(HunterShopGetWayType::cash);
        });
    }
};

TEST_F(StoreTest, EveryItemIsBoughtOnceWhateverTheStoreRepeats) {
    ASSERT_GE(ItemsForMoney().size(), 9u);
    for (const auto& row : ItemsForMoney()) {
        PurchaseItem& item = Item(row->ID);
        item.ShelfState = E_PurchaseItemState::Sheif;
        const TestPhone::Order order{item.sku, "order of " + item.sku};
        const Belongings oldBelongings = PlayerBelongings();
        std::vector<Rewards> receivedRewards;
        item.BuyIap(
            "", [&](const Rewards& rewards) { receivedRewards.push_back(rewards); }, [] { ADD_FAILURE(); });
        Run();
        ASSERT_EQ(phone->requestedProducts.back(), item.sku);
        EXPECT_EQ(PlayerBelongings(), oldBelongings) << "nobody has paid yet";
        phone->AnswerPurchase(order);
        phone->AnswerPurchase(order);
        Run();
        ASSERT_EQ(receivedRewards.size(), 1u) << row->ID;
        const Belongings newBelongings = AddRewards(oldBelongings, receivedRewards[0]);
        EXPECT_NE(newBelongings, oldBelongings) << row->ID;
        EXPECT_EQ(PlayerBelongings(), newBelongings) << row->ID;
        phone->listedOrders = {order};
        RecoverOrders();
        EXPECT_EQ(PlayerBelongings(), newBelongings) << row->ID << ", listed although it was delivered";
        EXPECT_TRUE(phone->listedOrders.empty());
    }
}

TEST_F(StoreTest, CallbacksGetTheNameOfTheProduct) {
    IGameIap& product = Item(3001);
    std::vector<std::string> messages;
    product.onBuySuccess.Add([&](const std::string& sku) { messages.push_back("sold " + sku); });
    auto buyProduct = [&] {
        product.BuyIap(
            1, "", [&](const std::string& sku) { messages.push_back(sku); },
            [&](const std::string& error) { messages.push_back(error); });
        Run();
    };
    buyProduct();
    phone->AnswerPurchase({product.Sku(), "an order"});
    Run();
    EXPECT_EQ(messages, (std::vector{product.Sku(), "sold " + product.Sku()}));
    buyProduct();
    phone->AnswerPurchase({product.Sku(), "another order"});
    Run();
    EXPECT_EQ(messages.size(), 3u) << "the event is only raised for one purchase";
    Item(3001).ShelfState = E_PurchaseItemState::UnSheif;
    buyProduct();
    EXPECT_EQ(messages.back(), "购买失败");
}

TEST_F(StoreTest, EveryLostItemArrivesAfterARestartAndOnlyOnce) {
    for (const auto& row : ItemsForMoney()) {
        const int id = row->ID;
        Item(id).ShelfState = E_PurchaseItemState::Sheif;
        Item(id).SpecialDisCount = 2;
        Item(id).BuyIap("", {});
        phone->listedOrders = {{Item(id).sku, "lost " + std::to_string(id)}};
        const bool isDoubled = Item(id).IsDoubled();
        Restart();
        const Belongings oldBelongings = PlayerBelongings();
        RecoverOrders();
        const Belongings newBelongings = PlayerBelongings();
        for (const HunterChestInfo& reward : Item(id).Contents())
            if (reward.AwardType == ChestAwardType::Currency) {
                const int receivedAmount =
                    newBelongings.at(reward.CurrencyID) - oldBelongings.at(reward.CurrencyID);
                EXPECT_GE(receivedAmount, reward.CurrencyCount * (isDoubled ? 4 : 2)) << id;
            }
        EXPECT_NE(newBelongings, oldBelongings) << id;
        EXPECT_TRUE(phone->listedOrders.empty()) << id;
        phone->AnswerPurchase({Item(id).sku, "lost " + std::to_string(id)}); // a late answer
        Run();
        EXPECT_EQ(PlayerBelongings(), newBelongings) << id;
    }
}

// The note of the order must be on the disk before the store opens. The game doesn't stop while it waits.
TEST_F(StoreTest, AnOrderIsOnTheDiskBeforeThePlayerPays) {
    PurchaseItem& item = Item(3001);
    item.SpecialDisCount = 2;
    Time::simulated = false;
    const int oldWaits = diskWaits;
    for (int taps = 0; taps < 2; ++taps) item.BuyIap("", {});
    EXPECT_TRUE(phone->requestedProducts.empty());
    for (int i = 0; i < 5000 && phone->requestedProducts.empty(); ++i) {
        Run(0.02);
        usleep(1000); // the disk needs real time
    }
    Time::simulated = true;
    EXPECT_EQ(phone->requestedProducts, std::vector{item.sku});
    EXPECT_EQ(diskWaits, oldWaits);
    const std::string file = Application::DataFolder() + "/preferences.json";
    EXPECT_NE(ReadFile(file).value_or("").find(item.sku), std::string::npos);
    EXPECT_FALSE(Disk::MayForget(file));
}

TEST_F(StoreTest, AKilledDeliveryIsRepeatedCompletely) {
    const std::string sku = Item(6001).sku;
    phone->listedOrders = {{sku, "7"}};
    auto deliverOrders = [this] {
        OpenShop();
        RecoverOrders();
    };
    const Belongings oldBelongings = PlayerBelongings();
    auto savedState = [&] { // according to the file
        Restart();
        return std::pair(PlayerBelongings(), Table<DeliveredOrder>().GetTableLength());
    };
    int change = 1;
    for (; IsKilledBefore(change, deliverOrders); ++change)
        EXPECT_EQ(savedState(), std::pair(oldBelongings, 0)) << "killed before change " << change;
    EXPECT_GT(change, 8);
    const auto newState = savedState();
    EXPECT_NE(newState.first, oldBelongings);
    EXPECT_EQ(newState.second, 1);
    // The delivery ran in a child process with its own store. The store here still lists the order.
    RecoverOrders();
    EXPECT_EQ(PlayerBelongings(), newState.first);
    EXPECT_EQ(phone->consumedTokens.size(), 1u);
}

// The profile from the cloud replaces a damaged file, and the store still lists an order that was consumed.
TEST_F(StoreTest, ACloudSaveKnowsWhichPurchasesWereDelivered) {
    const std::vector<TestPhone::Order> orders = {{Item(3001).sku, "7"}};
    phone->listedOrders = orders;
    RecoverOrders();
    const Belongings newBelongings = PlayerBelongings();
    ASSERT_TRUE(DataMgr::Json2PlayerSql(DataMgr::PlayerSql2Json(), true));
    Restart();
    phone->listedOrders = orders;
    RecoverOrders();
    EXPECT_TRUE(phone->listedOrders.empty());
    EXPECT_EQ(PlayerBelongings(), newBelongings);
}

TEST_F(StoreTest, OrdersStayInTheStoreWhileTheDiskIsFull) {
    phone->listedOrders = {{Item(3001).sku, "7"}};
    {
        FullDisk fullDisk;
        for (int i = 0; i < 2; ++i) RecoverOrders(); // the main screen opens twice
    }
    EXPECT_EQ(phone->listedOrders.size(), 1u);
    const Belongings newBelongings = PlayerBelongings();
    RecoverOrders();
    EXPECT_TRUE(phone->listedOrders.empty());
    const int oldWaits = diskWaits;
    RecoverOrders();
    EXPECT_EQ(diskWaits, oldWaits) << "without lost orders, the game doesn't wait for the disk";
    Restart();
    EXPECT_EQ(PlayerBelongings(), newBelongings);
}

TEST_F(StoreTest, APaymentGoesToTheItemThatItNames) {
    Item(3001).BuyIap("", [](const Rewards&) { ADD_FAILURE() << "its payment hasn't come"; });
    int deliveredCount = 0;
    Item(3003).BuyIap("", [&](const Rewards&) { ++deliveredCount; });
    const int oldDiamonds = Hunter().HunterDiamond;
    phone->AnswerPurchase({Item(3004).sku, "1"}); // from a purchase long ago
    Run();
    EXPECT_EQ(Hunter().HunterDiamond, oldDiamonds + 2800);
    phone->AnswerPurchase({Item(3003).sku, "2"});
    Run();
    EXPECT_EQ(deliveredCount, 1);
    EXPECT_EQ(Hunter().HunterDiamond, oldDiamonds + 4000);

    phone->listedOrders = {{"product of another version", "3"}, {Item(3003).sku, "4"}};
    phone->AnswerPurchase({"product of another version", "5"});
    RecoverOrders();
    EXPECT_EQ(Hunter().HunterDiamond, oldDiamonds + 5200);
    ASSERT_EQ(phone->listedOrders.size(), 1u) << "a later version may know the product";
    EXPECT_EQ(phone->listedOrders[0].id, "3");
}

// A pack can be sold together with a membership, as one product. The shop's table has no row for this
// product, so the game finds the pack by the player's last purchase.
TEST_F(StoreTest, AMembershipAlsoDeliversThePackItWasBoughtWith) {
    auto product = std::make_shared<IapData>();
    product->iapID = "99";
    product->googlePlay = "member";
    Table<IapData>().tableList().push_back(product);
    Row<PurchaseItemData>(6001)->VIPIpa = 99;
    phone->listedOrders = {{"member", "1"}};
    RecoverOrders();
    EXPECT_FALSE(Player::player->IsVip()) << "nobody bought that pack";

    Player::player->lastBuyGiftID = 6001;
    const Belongings oldBelongings = PlayerBelongings();
    RecoverOrders();
    const Belongings newBelongings = PlayerBelongings();
    EXPECT_NE(newBelongings, oldBelongings);
    EXPECT_TRUE(Player::player->IsVip());
    EnergyValue& energy = PlayerOtherModes::Instance().energyValue;
    EXPECT_EQ(energy.energyValue, energy.MaxEnergy());
    EXPECT_TRUE(phone->listedOrders.empty());
    phone->listedOrders = {{"member", "1"}};
    RecoverOrders();
    EXPECT_EQ(PlayerBelongings(), newBelongings);
}

TEST_F(StoreTest, PointsAndTokensAreDeliveredToo) {
    PlayerOtherModes& modes = PlayerOtherModes::Instance();
    PurchaseItemData row;
    row.ID = 77;
    row.type = static_cast<int>(PurchaseItemType::ThanksGold);
    row.Stype = static_cast<int>(HunterShopGetWayType::diamond);
    row.diamond_price = 5;
    row.score = 7;
    Hunter().HunterDiamond = 20;
    PurchaseItem(std::make_shared<PurchaseItemData>(row)).BuyItemUseDiamond("", {});
    EXPECT_EQ(modes.ThanksgivingDayIntegral.count(), 7);
    EXPECT_EQ(Player::player->PlayerCurrencyIntegral, 7);
    row.isDouble = 1;
    PurchaseItem(std::make_shared<PurchaseItemData>(row)).Grant(2);
    EXPECT_EQ(Player::player->PlayerCurrencyIntegral, 7 + 28) << "twice, and doubled the first time";
    row.pvpGold = 30;
    row.score = 0;
    PurchaseItem(std::make_shared<PurchaseItemData>(row)).Grant(2);
    EXPECT_EQ(modes.pvpGold.OwnCount(), 60);
    EXPECT_EQ(Hunter().HunterDiamond, 15);
}

TEST_F(StoreTest, UnpaidItemsAndThoseNotForSaleAreNotDelivered) {
    int failureCount = 0;
    auto tryToBuy = [&](PurchaseItem& item) {
        item.BuyIap("", [](const Rewards&) { ADD_FAILURE(); }, [&] { ++failureCount; });
    };
    const Belongings oldBelongings = PlayerBelongings();
    for (int code : {1, 6}) {
        tryToBuy(Item(3001));
        phone->AnswerPurchase({}, code);
        phone->AnswerPurchase({}, code);
        Run();
    }
    EXPECT_EQ(failureCount, 2);
    const size_t oldRequestCount = phone->requestedProducts.size();
    tryToBuy(Item(2001)); // for diamonds
    tryToBuy(Item(6003)); // of a ground that isn't open
    PurchaseItemData emptyRow;
    emptyRow.iapID = "1";
    PurchaseItem emptyItem(std::make_shared<PurchaseItemData>(emptyRow));
    tryToBuy(emptyItem);
    {
        const FullDisk fullDisk; // the purchase couldn't be saved
        tryToBuy(Item(3001));
    }
    EXPECT_EQ(failureCount, 6);
    EXPECT_EQ(phone->requestedProducts.size(), oldRequestCount);
    EXPECT_EQ(PlayerBelongings(), oldBelongings);
}

TEST_F(StoreTest, PricesComeFromTheStoreOnceItHasAnswered) {
    EXPECT_EQ(Item(3001).IapPrice(), "US$0.99");
    EXPECT_EQ(Item(2001).IapPrice(), "");
    phone->SendToGame("QueryProductDetailsCallBack",
                      {{"detailsInfo",
                        {{{"productId", Item(3001).sku}, {"currencyPrice", "€1,09"}},
                         {{"productId", Item(3002).sku}, {"currencyPrice", ""}}}}});
    Run();
    EXPECT_EQ(Item(3001).IapPrice(), "€1,09");
    EXPECT_EQ(Item(3002).IapPrice(), "US$4.99");
    Item(3002).BuyIap("", {});
    phone->AnswerPurchase({Item(3002).sku, "1"});
    Run();
    EXPECT_EQ(std::ranges::count(phone->reportedProperties, R"({"cum_pay_revenue":4.99})"), 1);
}

TEST_F(StoreTest, PricesAreAlsoKnownByPartsAndForMemberships) {
    using namespace GoodsQueries;
    auto product = std::make_shared<IapData>();
    product->iapID = "99", product->googlePlay = "member", product->usd_price = 7.5f;
    Table<IapData>().tableList().push_back(product);
    Row<PurchaseItemData>(3001)->VIPIpa = 99;
    auto prices = [] {
        const PurchaseItem& item = Item(3001);
        return PriceWithoutSymbol(item) + " " + GetServicePriceCurrency(item) + ", " + VIPIpaPrice(item);
    };
    EXPECT_EQ(prices(), "0.99 USD, US$7.5");
    phone->SendToGame("QueryProductDetailsCallBack",
                      {{"detailsInfo",
                        {{{"productId", Item(3001).sku},
                          {"currencyPrice", "€1,25"},
                          {"currencyCode", "EUR"},
                          {"price", 1.25}},
                         {{"productId", "member"}, {"currencyPrice", "€8,00"}}}}});
    Run();
    EXPECT_EQ(prices(), "1.25 EUR, €8,00");
    std::vector<std::string> packSkus;
    for (const auto& row : ItemsForMoney())
        if (row->type == static_cast<int>(PurchaseItemType::GiftPackage))
            packSkus.push_back(Item(row->ID).sku);
    EXPECT_EQ(GetCanRestorePurchaseItems(), packSkus);
}

TEST_F(StoreTest, MembershipsFollowTheStoreOrElseTheirEndDate) {
    Player& player = *Player::player;
    player.isVipLocal = player.isVipServer = true;
    player.VipLocalTime = player.VipTime = TimerMgr::Instance().GetNow().AddDays(-1);
    Player::vipGoods.CheckSubscribe();
    Player::vipGoodsLocal.CheckSubscribe();
    EXPECT_FALSE(player.IsVip());
    phone->SendToGame("QueryPurchasesSubsCallBack", {{"isFreeSubscribe", true}, {"isSubscribePlus", true}});
    Run();
    EXPECT_TRUE(player.isVipServer);
    EXPECT_TRUE(player.isPVPRemiumPlus);
    Player::vipGoods.Init(); // the store's answer has priority over the date
    EXPECT_TRUE(player.isVipServer);
    phone->SendToGame("QueryPurchasesSubsCallBack", nlohmann::json::object());
    Run();
    EXPECT_FALSE(player.IsVip() || player.CheckHavePVPPremium());
}

// ---- Videos ----

struct VideoTest : StoreTest {
    static constexpr auto kDiamondSlot = RewardAdsType::HunterShopGetDiamonds,
                          kChestSlot = RewardAdsType::HunterShopGetChest;
    using enum E_AdCallBackState;
    static UIAdsController& Ads() { return UIAdsController::Instance(); }
};

TEST_F(VideoTest, PayOnceAndOnlyIfTheyPlayedToTheirEnd) {
    int rewardCount = 0, closeCount = 0;
    Ads().OnCloseAds.Add([&] { ++closeCount; });
    Ads().Offer(kDiamondSlot, "free_diamonds ", [&] { ++rewardCount; });
    phone->ReportVideo({CallShow, Start, Display, Rewarded, Rewarded});
    Run();
    EXPECT_EQ(rewardCount, 1);
    phone->ReportVideo({Completed, Close});
    Run();
    EXPECT_EQ(closeCount, 2);
    EXPECT_FALSE(Ads().CanPlay(kChestSlot)) << "a pause of one second after each video";
    Run(1);
    EXPECT_TRUE(Ads().CanPlay(kChestSlot));
    EXPECT_FALSE(Ads().CanPlay(kDiamondSlot));
    Run(3);
    EXPECT_TRUE(Ads().CanPlay(kDiamondSlot));

    Ads().Offer(kDiamondSlot, "free_diamonds ", [&] { ++rewardCount; });
    phone->ReportVideo({CallShow, Start, Display, Close});
    Run();
    EXPECT_EQ(rewardCount, 1);
    phone->hasVideos = false;
    Ads().ShowAds(kChestSlot, "free_chest", [&] { ++rewardCount; });
    EXPECT_EQ(Preferences().Int("HunterShopGetChest"), 0) << "none was shown, so none counts";
    EXPECT_EQ(closeCount, 4);
}

TEST_F(VideoTest, MuteTheGameWhileTheyPlay) {
    const Ref<SoundSource> effects = AudioController::Instance().GetAudioSourceByType(AudioType::Effect);
    Ads().Offer(kDiamondSlot, "free_diamonds ", {});
    phone->ReportVideo({CallShow});
    Run();
    EXPECT_EQ(effects->volume, 0);
    phone->ReportVideo({Close});
    Run();
    EXPECT_EQ(effects->volume, 1);

    phone->ReportVideo({CallShow}); // the phone never reports the end of this video
    Run(29);
    EXPECT_EQ(effects->volume, 0);
    Run(2);
    EXPECT_EQ(effects->volume, 1);
}

TEST_F(VideoTest, GrantFreeItems) {
    Row<Constant>(12)->value1 = "2";
    const struct {
        int diamonds, gold;
        double multiplier;
        int gotDiamonds, gotGold;
    } cases[] = {{50, 0, 1, 100, 0},
                 {50, 0, 1.5, 150, 0},
                 {100, 0, 1.3, 260, 0},
                 {0, 5, 1.5, 0, 7},
                 {50, 5, 1, 100, 10}};
    for (const auto& [diamonds, gold, multiplier, gotDiamonds, gotGold] : cases) {
        PurchaseItemData row;
        row.ID = 78;
        row.diamond = diamonds;
        row.gold = gold;
        row.isFree = row.isDouble = 1;
        FreeTimerPurchaseItem item(std::make_shared<PurchaseItemData>(row));
        GamePlay::Instance()->addRewardPercent = multiplier;
        Run(5);
        Belongings expected = PlayerBelongings();
        int grantCount = 0;
        item.BuyFree([&](const Rewards&) { ++grantCount; });
        EXPECT_EQ(PlayerBelongings(), expected) << "nobody has watched yet";
        phone->ReportVideo({CallShow, Start, Display, Rewarded, Completed, Close});
        Run();
        expected["diamond"] += gotDiamonds;
        expected["gold"] += gotGold;
        EXPECT_EQ(PlayerBelongings(), expected);
        EXPECT_EQ(grantCount, 1);
        EXPECT_TRUE(item.IsDoubled()) << "a video must not use up the first purchase's bonus";
        phone->hasVideos = false;
        Run(5);
        item.BuyFree([&](const Rewards&) { ++grantCount; });
        phone->ReportVideo({Rewarded});
        Run();
        EXPECT_EQ(PlayerBelongings(), expected);
        EXPECT_EQ(grantCount, 1);
        item.BuyFree(RewardAdsType::Shop, [&](const Rewards&) { ++grantCount; });
        EXPECT_EQ(grantCount, 2) << "other places grant it without a video";
        phone->hasVideos = true;
    }
}

TEST_F(VideoTest, CanBeShownWithoutGrantingTheItem) {
    PurchaseItemData row;
    row.ID = 79, row.diamond = 50, row.isFree = 1;
    FreeTimerPurchaseItem item(std::make_shared<PurchaseItemData>(row));
    item.SpecialDisCount = 3;
    const Belongings oldBelongings = PlayerBelongings();
    int watchCount = 0;
    item.HuntBuyFree([&] { ++watchCount; });
    phone->ReportVideo({CallShow, Start, Display});
    Run();
    EXPECT_EQ(watchCount, 0);
    phone->ReportVideo({Rewarded, Completed, Close});
    Run();
    EXPECT_EQ(watchCount, 1);
    EXPECT_EQ(PlayerBelongings(), oldBelongings);

    const auto copy = item.CloneSelf();
    EXPECT_EQ(copy->m_data->ID, 79);
    EXPECT_EQ(copy->SpecialDisCount, 1);
    EventCounter tipEvents(ConstKey::Event_RefreshFreePurchaseTip);
    copy->OnClockEnd();
    EXPECT_EQ(tipEvents, 1);
}

TEST_F(VideoTest, AreLimitedToFortyADay) {
    for (int i = 0; i < 40; ++i) {
        Run(4);
        ASSERT_TRUE(Ads().CanPlay(kDiamondSlot)) << i;
        Ads().ShowAds(kDiamondSlot, "", {});
    }
    Run(4);
    EXPECT_FALSE(Ads().CanPlay(kDiamondSlot));
    EXPECT_TRUE(Ads().CanPlay(kChestSlot));
    now += static_cast<double>(SecondsToMidnight()) - 60;
    Restart();
    EXPECT_FALSE(Ads().CanPlay(kDiamondSlot)) << "a minute before midnight";
    Run(62);
    EXPECT_TRUE(Ads().CanPlay(kDiamondSlot));
}

} // namespace
