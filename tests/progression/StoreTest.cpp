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
    std::vector<Order> owned; // paid orders that the store still lists
    std::vector<std::string> asked, consumed, reported;
    bool hasVideos = true;

    std::string Call(const std::string&, const std::string& method,
                     const std::vector<std::string>& arguments) override {
        if (method == "isReady") return hasVideos ? "true" : "false";
        if (method == "purchase") asked.push_back(arguments[0]);
        if (method == "onTrackUserSet") reported.push_back(arguments[0]);
        if (method == "queryPurchasesInAppAsync") {
            nlohmann::json list = nlohmann::json::array();
            for (const Order& each : owned)
                list.push_back(
                    {{"productId", each.product}, {"orderId", each.id}, {"purchaseToken", "of " + each.id}});
            Send("QueryPurchasesInAppCallBack", {{"inAppInfo", list}});
        }
        if (method == "consumeProductAsync") {
            consumed.push_back(arguments[1]);
            std::erase_if(owned, [&](const Order& each) { return "of " + each.id == arguments[1]; });
            Send("ConsumeProductCallBack", {{"productId", arguments[0]}, {"purchaseToken", arguments[1]}});
        }
        return {};
    }
    static void Answer(const Order& order, int code = 0) {
        Send("PurchaseCallBack", {{"productId", order.product},
                                  {"purchaseOrderId", order.id},
                                  {"responseCode", code},
                                  {"responseDescribe", nullptr}});
    }
    static void Video(std::initializer_list<E_AdCallBackState> states) {
        for (E_AdCallBackState state : states)
            PhoneSdk::Send("UACommunication", "RewardVideoAdCallBackState",
                           std::to_string(static_cast<int>(state)));
    }
    static void Send(const std::string& method, const nlohmann::json& record) {
        PhoneSdk::Send("UACommunication", method, record.dump());
    }
};

struct StoreTest : ShopBase {
    std::shared_ptr<TestPhone> phone = std::make_shared<TestPhone>();

    StoreTest() { Restart(); }
    void Restart(const std::function<void()>& change = {}) {
        Start(change);
        Open();
    }
    void Open() {
        PhoneSdk::Use(phone);
        SDKManager::Instance().InitALLSDK();
        StartShop();
        UIAdsController::Instance().Init();
        Run();
    }
    void Recover() {
        PurchaseSystem::Instance().ConsumeOrder();
        Run();
    }
    static Belongings Plus(Belongings all, const Rewards& more) {
        for (const HunterChestInfo& each : more) Add(all, each);
        return all;
    }
    static std::vector<std::shared_ptr<PurchaseItemData>> ForMoney() {
        return Table<PurchaseItemData>().WhereList([](const PurchaseItemData& row) {
            return row.Stype == static_cast<int>(HunterShopGetWayType::cash);
        });
    }
};

TEST_F(StoreTest, EveryItemIsBoughtOnceWhateverTheStoreRepeats) {
    ASSERT_GE(ForMoney().size(), 9u);
    for (const auto& row : ForMoney()) {
        PurchaseItem& item = Item(row->ID);
        item.ShelfState = E_PurchaseItemState::Sheif;
        const TestPhone::Order order{item.sku, "order of " + item.sku};
        const Belongings before = Owned();
        std::vector<Rewards> got;
        item.BuyIap("", [&](const Rewards& rewards) { got.push_back(rewards); }, [] { ADD_FAILURE(); });
        Run();
        ASSERT_EQ(phone->asked.back(), item.sku);
        EXPECT_EQ(Owned(), before) << "nobody has paid yet";
        phone->Answer(order);
        phone->Answer(order);
        Run();
        ASSERT_EQ(got.size(), 1u) << row->ID;
        const Belongings after = Plus(before, got[0]);
        EXPECT_NE(after, before) << row->ID;
        EXPECT_EQ(Owned(), after) << row->ID;
        phone->owned = {order};
        Recover();
        EXPECT_EQ(Owned(), after) << row->ID << ", listed although it was delivered";
        EXPECT_TRUE(phone->owned.empty());
    }
}

TEST_F(StoreTest, CallbacksGetTheNameOfTheProduct) {
    IGameIap& product = Item(3001);
    std::vector<std::string> told;
    product.onBuySuccess.Add([&](const std::string& sku) { told.push_back("sold " + sku); });
    auto buy = [&] {
        product.BuyIap(
            1, "", [&](const std::string& sku) { told.push_back(sku); },
            [&](const std::string& why) { told.push_back(why); });
        Run();
    };
    buy();
    phone->Answer({product.Sku(), "an order"});
    Run();
    EXPECT_EQ(told, (std::vector{product.Sku(), "sold " + product.Sku()}));
    buy();
    phone->Answer({product.Sku(), "another order"});
    Run();
    EXPECT_EQ(told.size(), 3u) << "the event is only raised for one purchase";
    Item(3001).ShelfState = E_PurchaseItemState::UnSheif;
    buy();
    EXPECT_EQ(told.back(), "购买失败");
}

TEST_F(StoreTest, EveryLostItemArrivesAfterARestartAndOnlyOnce) {
    for (const auto& row : ForMoney()) {
        const int id = row->ID;
        Item(id).ShelfState = E_PurchaseItemState::Sheif;
        Item(id).SpecialDisCount = 2;
        Item(id).BuyIap("", {});
        phone->owned = {{Item(id).sku, "lost " + std::to_string(id)}};
        const bool isDoubled = Item(id).IsDoubled();
        Restart();
        const Belongings before = Owned();
        Recover();
        const Belongings after = Owned();
        for (const HunterChestInfo& each : Item(id).Contents())
            if (each.AwardType == ChestAwardType::Currency) {
                const int came = after.at(each.CurrencyID) - before.at(each.CurrencyID);
                EXPECT_GE(came, each.CurrencyCount * (isDoubled ? 4 : 2)) << id;
            }
        EXPECT_NE(after, before) << id;
        EXPECT_TRUE(phone->owned.empty()) << id;
        phone->Answer({Item(id).sku, "lost " + std::to_string(id)}); // a late answer
        Run();
        EXPECT_EQ(Owned(), after) << id;
    }
}

// The note of the order must be on the disk before the store opens. The game doesn't stop while it waits.
TEST_F(StoreTest, AnOrderIsOnTheDiskBeforeThePlayerPays) {
    PurchaseItem& item = Item(3001);
    item.SpecialDisCount = 2;
    Time::simulated = false;
    const int waits = diskWaits;
    for (int taps = 0; taps < 2; ++taps) item.BuyIap("", {});
    EXPECT_TRUE(phone->asked.empty());
    for (int i = 0; i < 5000 && phone->asked.empty(); ++i) {
        Run(0.02);
        usleep(1000); // the disk needs real time
    }
    Time::simulated = true;
    EXPECT_EQ(phone->asked, std::vector{item.sku});
    EXPECT_EQ(diskWaits, waits);
    const std::string file = Application::DataFolder() + "/preferences.json";
    EXPECT_NE(ReadFile(file).value_or("").find(item.sku), std::string::npos);
    EXPECT_FALSE(Disk::MayForget(file));
}

TEST_F(StoreTest, AKilledDeliveryIsRepeatedCompletely) {
    const std::string sku = Item(6001).sku;
    phone->owned = {{sku, "7"}};
    auto strike = [this] {
        Open();
        Recover();
    };
    const Belongings before = Owned();
    auto state = [&] { // according to the file
        Restart();
        return std::pair(Owned(), Table<DeliveredOrder>().GetTableLength());
    };
    int change = 1;
    for (; IsKilledBefore(change, strike); ++change)
        EXPECT_EQ(state(), std::pair(before, 0)) << "killed before change " << change;
    EXPECT_GT(change, 8);
    const auto after = state();
    EXPECT_NE(after.first, before);
    EXPECT_EQ(after.second, 1);
    // The delivery ran in a child process with its own store. The store here still lists the order.
    Recover();
    EXPECT_EQ(Owned(), after.first);
    EXPECT_EQ(phone->consumed.size(), 1u);
}

// The profile from the cloud replaces a damaged file, and the store still lists an order that was consumed.
TEST_F(StoreTest, ACloudSaveKnowsWhichPurchasesWereDelivered) {
    const std::vector<TestPhone::Order> order = {{Item(3001).sku, "7"}};
    phone->owned = order;
    Recover();
    const Belongings after = Owned();
    ASSERT_TRUE(DataMgr::Json2PlayerSql(DataMgr::PlayerSql2Json(), true));
    Restart();
    phone->owned = order;
    Recover();
    EXPECT_TRUE(phone->owned.empty());
    EXPECT_EQ(Owned(), after);
}

TEST_F(StoreTest, OrdersStayInTheStoreWhileTheDiskIsFull) {
    phone->owned = {{Item(3001).sku, "7"}};
    {
        FullDisk full;
        for (int i = 0; i < 2; ++i) Recover(); // the main screen opens twice
    }
    EXPECT_EQ(phone->owned.size(), 1u);
    const Belongings after = Owned();
    Recover();
    EXPECT_TRUE(phone->owned.empty());
    const int waits = diskWaits;
    Recover();
    EXPECT_EQ(diskWaits, waits) << "without lost orders, the game doesn't wait for the disk";
    Restart();
    EXPECT_EQ(Owned(), after);
}

TEST_F(StoreTest, APaymentGoesToTheItemThatItNames) {
    Item(3001).BuyIap("", [](const Rewards&) { ADD_FAILURE() << "its payment hasn't come"; });
    int done = 0;
    Item(3003).BuyIap("", [&](const Rewards&) { ++done; });
    const int before = Hunter().HunterDiamond;
    phone->Answer({Item(3004).sku, "1"}); // from a purchase long ago
    Run();
    EXPECT_EQ(Hunter().HunterDiamond, before + 2800);
    phone->Answer({Item(3003).sku, "2"});
    Run();
    EXPECT_EQ(done, 1);
    EXPECT_EQ(Hunter().HunterDiamond, before + 4000);

    phone->owned = {{"product of another version", "3"}, {Item(3003).sku, "4"}};
    phone->Answer({"product of another version", "5"});
    Recover();
    EXPECT_EQ(Hunter().HunterDiamond, before + 5200);
    ASSERT_EQ(phone->owned.size(), 1u) << "a later version may know the product";
    EXPECT_EQ(phone->owned[0].id, "3");
}

// A pack can be sold together with a membership, as one product. The shop's table has no row for this
// product, so the game finds the pack by the player's last purchase.
TEST_F(StoreTest, AMembershipAlsoDeliversThePackItWasBoughtWith) {
    auto product = std::make_shared<IapData>();
    product->iapID = "99";
    product->googlePlay = "member";
    Table<IapData>().tableList().push_back(product);
    Row<PurchaseItemData>(6001)->VIPIpa = 99;
    phone->owned = {{"member", "1"}};
    Recover();
    EXPECT_FALSE(Player::player->IsVip()) << "nobody bought that pack";

    Player::player->lastBuyGiftID = 6001;
    const Belongings before = Owned();
    Recover();
    const Belongings after = Owned();
    EXPECT_NE(after, before);
    EXPECT_TRUE(Player::player->IsVip());
    EnergyValue& energy = PlayerOtherModes::Instance().energyValue;
    EXPECT_EQ(energy.energyValue, energy.MaxEnergy());
    EXPECT_TRUE(phone->owned.empty());
    phone->owned = {{"member", "1"}};
    Recover();
    EXPECT_EQ(Owned(), after);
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
    int failed = 0;
    auto buy = [&](PurchaseItem& item) {
        item.BuyIap("", [](const Rewards&) { ADD_FAILURE(); }, [&] { ++failed; });
    };
    const Belongings before = Owned();
    for (int code : {1, 6}) {
        buy(Item(3001));
        phone->Answer({}, code);
        phone->Answer({}, code);
        Run();
    }
    EXPECT_EQ(failed, 2);
    const size_t asked = phone->asked.size();
    buy(Item(2001)); // for diamonds
    buy(Item(6003)); // of a ground that isn't open
    PurchaseItemData empty;
    empty.iapID = "1";
    PurchaseItem nothing(std::make_shared<PurchaseItemData>(empty));
    buy(nothing);
    {
        const FullDisk full; // the purchase couldn't be saved
        buy(Item(3001));
    }
    EXPECT_EQ(failed, 6);
    EXPECT_EQ(phone->asked.size(), asked);
    EXPECT_EQ(Owned(), before);
}

TEST_F(StoreTest, PricesComeFromTheStoreOnceItHasAnswered) {
    EXPECT_EQ(Item(3001).IapPrice(), "US$0.99");
    EXPECT_EQ(Item(2001).IapPrice(), "");
    phone->Send("QueryProductDetailsCallBack", {{"detailsInfo",
                                                 {{{"productId", Item(3001).sku}, {"currencyPrice", "€1,09"}},
                                                  {{"productId", Item(3002).sku}, {"currencyPrice", ""}}}}});
    Run();
    EXPECT_EQ(Item(3001).IapPrice(), "€1,09");
    EXPECT_EQ(Item(3002).IapPrice(), "US$4.99");
    Item(3002).BuyIap("", {});
    phone->Answer({Item(3002).sku, "1"});
    Run();
    EXPECT_EQ(std::ranges::count(phone->reported, R"({"cum_pay_revenue":4.99})"), 1);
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
    phone->Send("QueryProductDetailsCallBack", {{"detailsInfo",
                                                 {{{"productId", Item(3001).sku},
                                                   {"currencyPrice", "€1,25"},
                                                   {"currencyCode", "EUR"},
                                                   {"price", 1.25}},
                                                  {{"productId", "member"}, {"currencyPrice", "€8,00"}}}}});
    Run();
    EXPECT_EQ(prices(), "1.25 EUR, €8,00");
    std::vector<std::string> packs;
    for (const auto& row : ForMoney())
        if (row->type == static_cast<int>(PurchaseItemType::GiftPackage)) packs.push_back(Item(row->ID).sku);
    EXPECT_EQ(GetCanRestorePurchaseItems(), packs);
}

TEST_F(StoreTest, MembershipsFollowTheStoreOrElseTheirEndDate) {
    Player& player = *Player::player;
    player.isVipLocal = player.isVipServer = true;
    player.VipLocalTime = player.VipTime = TimerMgr::Instance().GetNow().AddDays(-1);
    Player::vipGoods.CheckSubscribe();
    Player::vipGoodsLocal.CheckSubscribe();
    EXPECT_FALSE(player.IsVip());
    phone->Send("QueryPurchasesSubsCallBack", {{"isFreeSubscribe", true}, {"isSubscribePlus", true}});
    Run();
    EXPECT_TRUE(player.isVipServer);
    EXPECT_TRUE(player.isPVPRemiumPlus);
    Player::vipGoods.Init(); // the store's answer has priority over the date
    EXPECT_TRUE(player.isVipServer);
    phone->Send("QueryPurchasesSubsCallBack", nlohmann::json::object());
    Run();
    EXPECT_FALSE(player.IsVip() || player.CheckHavePVPPremium());
}

// ---- Videos ----

struct VideoTest : StoreTest {
    static constexpr auto kSlot = RewardAdsType::HunterShopGetDiamonds,
                          kOther = RewardAdsType::HunterShopGetChest;
    using enum E_AdCallBackState;
    static UIAdsController& Ads() { return UIAdsController::Instance(); }
};

TEST_F(VideoTest, PayOnceAndOnlyIfTheyPlayedToTheirEnd) {
    int rewards = 0, closed = 0;
    Ads().OnCloseAds.Add([&] { ++closed; });
    Ads().Offer(kSlot, "free_diamonds ", [&] { ++rewards; });
    phone->Video({CallShow, Start, Display, Rewarded, Rewarded});
    Run();
    EXPECT_EQ(rewards, 1);
    phone->Video({Completed, Close});
    Run();
    EXPECT_EQ(closed, 2);
    EXPECT_FALSE(Ads().CanPlay(kOther)) << "a pause of one second after each video";
    Run(1);
    EXPECT_TRUE(Ads().CanPlay(kOther));
    EXPECT_FALSE(Ads().CanPlay(kSlot));
    Run(3);
    EXPECT_TRUE(Ads().CanPlay(kSlot));

    Ads().Offer(kSlot, "free_diamonds ", [&] { ++rewards; });
    phone->Video({CallShow, Start, Display, Close});
    Run();
    EXPECT_EQ(rewards, 1);
    phone->hasVideos = false;
    Ads().ShowAds(kOther, "free_chest", [&] { ++rewards; });
    EXPECT_EQ(Preferences().Int("HunterShopGetChest"), 0) << "none was shown, so none counts";
    EXPECT_EQ(closed, 4);
}

TEST_F(VideoTest, MuteTheGameWhileTheyPlay) {
    const Ref<SoundSource> effects = AudioController::Instance().GetAudioSourceByType(AudioType::Effect);
    Ads().Offer(kSlot, "free_diamonds ", {});
    phone->Video({CallShow});
    Run();
    EXPECT_EQ(effects->volume, 0);
    phone->Video({Close});
    Run();
    EXPECT_EQ(effects->volume, 1);

    phone->Video({CallShow}); // the phone never reports the end of this video
    Run(29);
    EXPECT_EQ(effects->volume, 0);
    Run(2);
    EXPECT_EQ(effects->volume, 1);
}

TEST_F(VideoTest, GrantFreeItems) {
    Row<Constant>(12)->value1 = "2";
    const struct {
        int diamonds, gold;
        double more;
        int gotDiamonds, gotGold;
    } cases[] = {{50, 0, 1, 100, 0},
                 {50, 0, 1.5, 150, 0},
                 {100, 0, 1.3, 260, 0},
                 {0, 5, 1.5, 0, 7},
                 {50, 5, 1, 100, 10}};
    for (const auto& [diamonds, gold, more, gotDiamonds, gotGold] : cases) {
        PurchaseItemData row;
        row.ID = 78;
        row.diamond = diamonds;
        row.gold = gold;
        row.isFree = row.isDouble = 1;
        FreeTimerPurchaseItem item(std::make_shared<PurchaseItemData>(row));
        GamePlay::Instance()->addRewardPercent = more;
        Run(5);
        Belongings expected = Owned();
        int done = 0;
        item.BuyFree([&](const Rewards&) { ++done; });
        EXPECT_EQ(Owned(), expected) << "nobody has watched yet";
        phone->Video({CallShow, Start, Display, Rewarded, Completed, Close});
        Run();
        expected["diamond"] += gotDiamonds;
        expected["gold"] += gotGold;
        EXPECT_EQ(Owned(), expected);
        EXPECT_EQ(done, 1);
        EXPECT_TRUE(item.IsDoubled()) << "a video must not use up the first purchase's bonus";
        phone->hasVideos = false;
        Run(5);
        item.BuyFree([&](const Rewards&) { ++done; });
        phone->Video({Rewarded});
        Run();
        EXPECT_EQ(Owned(), expected);
        EXPECT_EQ(done, 1);
        item.BuyFree(RewardAdsType::Shop, [&](const Rewards&) { ++done; });
        EXPECT_EQ(done, 2) << "other places grant it without a video";
        phone->hasVideos = true;
    }
}

TEST_F(VideoTest, CanBeShownWithoutGrantingTheItem) {
    PurchaseItemData row;
    row.ID = 79, row.diamond = 50, row.isFree = 1;
    FreeTimerPurchaseItem item(std::make_shared<PurchaseItemData>(row));
    item.SpecialDisCount = 3;
    const Belongings before = Owned();
    int watched = 0;
    item.HuntBuyFree([&] { ++watched; });
    phone->Video({CallShow, Start, Display});
    Run();
    EXPECT_EQ(watched, 0);
    phone->Video({Rewarded, Completed, Close});
    Run();
    EXPECT_EQ(watched, 1);
    EXPECT_EQ(Owned(), before);

    const auto copy = item.CloneSelf();
    EXPECT_EQ(copy->m_data->ID, 79);
    EXPECT_EQ(copy->SpecialDisCount, 1);
    EventCounter tip(ConstKey::Event_RefreshFreePurchaseTip);
    copy->OnClockEnd();
    EXPECT_EQ(tip, 1);
}

TEST_F(VideoTest, AreLimitedToFortyADay) {
    for (int i = 0; i < 40; ++i) {
        Run(4);
        ASSERT_TRUE(Ads().CanPlay(kSlot)) << i;
        Ads().ShowAds(kSlot, "", {});
    }
    Run(4);
    EXPECT_FALSE(Ads().CanPlay(kSlot));
    EXPECT_TRUE(Ads().CanPlay(kOther));
    now += static_cast<double>(Midnight()) - 60;
    Restart();
    EXPECT_FALSE(Ads().CanPlay(kSlot)) << "a minute before midnight";
    Run(62);
    EXPECT_TRUE(Ads().CanPlay(kSlot));
}

} // namespace
