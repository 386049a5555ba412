// The offers of the older shop: prices and amounts with a discount, and free offers that are taken once.
#include "engine/services/Preferences.h"
#include "game/spare/progression/HunterShopOffers.h"
#include "tests/progression/Shop.h"

using namespace game;

namespace {

struct OlderShopTest : ShopBase {
    OlderShopTest() { // its table is only in the proving content, which players don't get
        std::filesystem::copy_file("build/proving/Config_lock202.db", device.File("Config_lock202.db"),
                                   std::filesystem::copy_options::overwrite_existing);
        RestartShop();
    }
    static HunterShopOffer FindOffer(int id) {
        for (HunterShopType type : {HunterShopType::Chest, HunterShopType::Gold, HunterShopType::Diamonds})
            for (HunterShopOffer& offer : OffersOf(type))
                if (offer.HunterShop->ID == id) return offer;
        ADD_FAILURE() << "no offer " << id;
        return {};
    }
};

TEST_F(OlderShopTest, ADiscountLastsUntilItsLastSale) {
    HunterShop& gold = *Row<HunterShop>(kGold);
    gold.Order = 50;
    gold.hunterGold = 1000;
    const struct {
        const char* sale;
        float cost, amount;
    } cases[] = {{"1_0.2", 40, 1000}, {"2_0.5", 50, 1500}, {"3_0.5", 50, 1000}, {"0", 50, 1000}};
    for (const auto& [sale, cost, amount] : cases) {
        gold.OnSale = sale;
        gold.SaleNum = 2;
        EXPECT_EQ(FindOffer(kGold).CurrentTerms().cost, cost) << sale;
        EXPECT_EQ(FindOffer(kGold).CurrentTerms().amount, amount) << sale;
    }
    HunterShop& freeOffer = *Row<HunterShop>(kFreeDiamonds);
    freeOffer.OnSale = "2_0.5", freeOffer.SaleNum = 2;
    EXPECT_EQ(FindOffer(kFreeDiamonds).CurrentTerms().bonus, 0) << "what costs nothing has no discount";
    gold.OnSale = "2_0.5";
    Player::player->diamond.ownCount = 149;
    for (int gainedGold : {1500, 1500, 0}) {
        Belongings expected = PlayerBelongings();
        if (gainedGold > 0) expected["gold"] += gainedGold;
        EXPECT_EQ(FindOffer(kGold).BuyForDiamonds().empty(), gainedGold == 0);
        EXPECT_EQ(PlayerBelongings(), expected);
    }
    EXPECT_EQ(Player::player->diamond.ownCount, 49);
    EXPECT_EQ(FindOffer(kGold).CurrentTerms().amount, 1000) << "the discount is used up";
}

TEST_F(OlderShopTest, AFreeOfferCanBeTakenOnceInEitherShop) {
    const int slot = SlotOf(*Item(kFreeDiamonds).m_data);
    HunterShopOffer offer = FindOffer(kFreeDiamonds);
    EXPECT_EQ(offer.AvailableAt(), 0);
    const int oldDiamonds = Hunter().HunterDiamond;
    EXPECT_FALSE(offer.Take().empty());
    EXPECT_EQ(Hunter().HunterDiamond, oldDiamonds + 10);
    EXPECT_TRUE(offer.Take().empty());
    EXPECT_TRUE(Shop().TakeOffer(Item(kFreeDiamonds), slot).empty());
    EXPECT_GT(offer.AvailableAt(), 0);
    EXPECT_TRUE(FindOffer(kDiamonds).Take().empty()) << "it isn't free";
}

TEST_F(OlderShopTest, AChestForDiamondsIsDeliveredCompletelyOrNotAtAll) {
    constexpr int kChest = 1003;
    Table<PlayerData>().Update(nullptr, "diamond", int64_t{1000});
    auto buyChest = [this] {
        StartShop();
        FindOffer(kChest).BuyForDiamonds();
    };
    auto savedBelongings = [this] {
        RestartShop();
        Belongings belongings = PlayerBelongings();
        belongings["purse"] = static_cast<int>(Player::player->diamond.ownCount);
        return belongings;
    };
    const Belongings oldBelongings = savedBelongings();
    int change = 1;
    for (; IsKilledBefore(change, buyChest); ++change)
        EXPECT_EQ(savedBelongings(), oldBelongings) << "before change " << change;
    EXPECT_GT(change, 2);
    const Belongings newBelongings = savedBelongings();
    EXPECT_NE(newBelongings, oldBelongings);
    EXPECT_LT(newBelongings.at("purse"), oldBelongings.at("purse"));
}

} // namespace
