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
        std::string belongings = "gold " + ToText(Table<HunterPlayerData>().Where()->HunterCurrency);
        for (const auto& rifle : Table<HunterPlayerWeaponData>().tableList())
            belongings += ", rifle " + ToText(rifle->WeaponID) + " of level " + ToText(rifle->Level);
        for (const auto& debris : Table<HunterPlayerWeaponDebrisData>().tableList())
            belongings += ", " + ToText(debris->Count) + " fragments of " + ToText(debris->DebrisID);
        for (const auto& stock : Table<HunterPlayerBulletData>().tableList())
            belongings += ", " + ToText(stock->ReleaseNum) + " bullets " + ToText(stock->BulletID);
        return belongings + ", hunts with " + ToText(Bullets().currentBullet->BulletId);
    }
};

TEST_F(DealTest, IsSavedCompletelyOrNotAtAll) {
    constexpr int kUnlockedRifle = 629901, kBoughtRifle = 639901, kUsedUpBullet = 220201;
    Hunter().UpdateHunterCurrency(1'000'000);
    Rifles().UpdateHunterWeaponDebris(kUnlockedRifle, 1000);
    Bullets().ChangeBulletNum(kUsedUpBullet, 1);
    Bullets().EquipBullet(kUsedUpBullet);
    Bullets().ChangeBulletNum(kUsedUpBullet, -1);
    const std::pair<const char*, void (*)()> deals[] = {
        {"unlocking", [] { Rifles().HunterUnlockWeapon(kUnlockedRifle); }},
        {"level-up", [] { Rifles().HunterWeaponLevelUp(kUnlockedRifle, 30, 200); }},
        {"buying", [] { Rifles().GetWeapon(kBoughtRifle)->BuyWeapon(); }},
        {"the base bullet", [] { Bullets().ChangeBaseBullet(*Bullets().currentBullet); }},
    };
    for (const auto& [name, action] : deals) {
        const std::string oldBelongings = Belongings();
        int change = 1;
        for (; IsKilledBefore(change, action); ++change)
            EXPECT_EQ(Belongings(), oldBelongings) << name << ", killed before change " << change;
        EXPECT_GT(change, 2) << name;
        EXPECT_NE(Belongings(), oldBelongings) << name;
    }
}

} // namespace
