// Transactions of the arsenal: if the game is killed in the middle, the payment and the goods are either both
// saved or both lost.
#include "game/data/player/ArsenalTables.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "tests/player/PlayerTest.h"

using namespace game;

namespace {

struct DealTest : PlayerTest {
    // Returns what the player owns according to the file.
    std::string Belongings() {
        Start();
        std::string all = "gold " + ToText(Table<HunterPlayerData>().Where()->HunterCurrency);
        for (const auto& rifle : Table<HunterPlayerWeaponData>().tableList())
            all += ", rifle " + ToText(rifle->WeaponID) + " of level " + ToText(rifle->Level);
        for (const auto& debris : Table<HunterPlayerWeaponDebrisData>().tableList())
            all += ", " + ToText(debris->Count) + " fragments of " + ToText(debris->DebrisID);
        for (const auto& stock : Table<HunterPlayerBulletData>().tableList())
            all += ", " + ToText(stock->ReleaseNum) + " bullets " + ToText(stock->BulletID);
        return all + ", hunts with " + ToText(Bullets().currentBullet->BulletId);
    }
};

TEST_F(DealTest, IsSavedCompletelyOrNotAtAll) {
    constexpr int kUnlocked = 629901, kBought = 639901, kUsedUp = 220201;
    Hunter().UpdateHunterCurrency(1'000'000);
    Rifles().UpdateHunterWeaponDebris(kUnlocked, 1000);
    Bullets().ChangeBulletNum(kUsedUp, 1);
    Bullets().EquipBullet(kUsedUp);
    Bullets().ChangeBulletNum(kUsedUp, -1);
    const std::pair<const char*, void (*)()> deals[] = {
        {"unlocking", [] { Rifles().HunterUnlockWeapon(kUnlocked); }},
        {"level-up", [] { Rifles().HunterWeaponLevelUp(kUnlocked, 30, 200); }},
        {"buying", [] { Rifles().GetWeapon(kBought)->BuyWeapon(); }},
        {"the base bullet", [] { Bullets().ChangeBaseBullet(*Bullets().currentBullet); }},
    };
    for (const auto& [name, strike] : deals) {
        const std::string before = Belongings();
        int change = 1;
        for (; IsKilledBefore(change, strike); ++change)
            EXPECT_EQ(Belongings(), before) << name << ", killed before change " << change;
        EXPECT_GT(change, 2) << name;
        EXPECT_NE(Belongings(), before) << name;
    }
}

} // namespace
