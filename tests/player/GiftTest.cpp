// Which packs may be offered again.
#include "game/player/PlayerGiftSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/progression/shop/PurchaseItem.h"
#include "tests/player/PlayerTest.h"

using namespace game;

namespace {

struct GiftTest : PlayerTest {
    static PlayerGiftSystem& Gifts() { return PlayerGiftSystem::Instance(); }
    static bool MayOffer(PurchaseItemData item) {
        item.ID = 1;
        return Gifts().Rule(PurchaseItem(std::make_shared<PurchaseItemData>(item)));
    }
    static void Save(int bought, int secondsLeft) {
        auto row = std::make_shared<PlayerGiftNumData>();
        row->buyNum = bought;
        row->countDownTime = DateTime::Now().AddSeconds(secondsLeft);
        Gifts().SaveData(1, row);
    }
};

TEST_F(GiftTest, AreLimitedByNumberTimeAndOwnedRifles) {
    PurchaseItemData pushed, twice, rifle, owned;
    pushed.isPush = 1;
    twice.quota = 2;
    rifle.weapon = "629901_639901";
    owned.weapon = "629901_619901";
    EXPECT_FALSE(MayOffer(pushed)) << "it was never pushed";
    EXPECT_TRUE(MayOffer(twice));
    EXPECT_TRUE(MayOffer(rifle));
    EXPECT_FALSE(MayOffer(owned));
    Save(1, 60);
    EXPECT_TRUE(MayOffer(pushed));
    EXPECT_TRUE(MayOffer(twice));
    Save(2, -1);
    EXPECT_FALSE(MayOffer(pushed));
    EXPECT_FALSE(MayOffer(twice));
    Start();
    EXPECT_EQ(Table<PlayerGiftNumData>().GetTableLength(), 1);
    EXPECT_EQ(Gifts().GetData(1)->buyNum, 2);
}

} // namespace
