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
    static void SaveGiftRow(int boughtCount, int secondsLeft) {
        auto row = std::make_shared<PlayerGiftNumData>();
        row->buyNum = boughtCount;
        row->countDownTime = DateTime::Now().AddSeconds(secondsLeft);
        Gifts().SaveData(1, row);
    }
};

TEST_F(GiftTest, AreLimitedByNumberTimeAndOwnedRifles) {
    PurchaseItemData pushedPack, limitedPack, newRiflePack, ownedRiflePack;
    pushedPack.isPush = 1;
    limitedPack.quota = 2;
    newRiflePack.weapon = "629901_639901";
    ownedRiflePack.weapon = "629901_619901";
    EXPECT_FALSE(MayOffer(pushedPack)) << "it was never pushed";
    EXPECT_TRUE(MayOffer(limitedPack));
    EXPECT_TRUE(MayOffer(newRiflePack));
    EXPECT_FALSE(MayOffer(ownedRiflePack));
    SaveGiftRow(1, 60);
    EXPECT_TRUE(MayOffer(pushedPack));
    EXPECT_TRUE(MayOffer(limitedPack));
    SaveGiftRow(2, -1);
    EXPECT_FALSE(MayOffer(pushedPack));
    EXPECT_FALSE(MayOffer(limitedPack));
    Start();
    EXPECT_EQ(Table<PlayerGiftNumData>().GetTableLength(), 1);
    EXPECT_EQ(Gifts().GetData(1)->buyNum, 2);
}

} // namespace
