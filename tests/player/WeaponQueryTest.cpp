// Questions about the general weapons, also while none is shown.
#include <limits>

#include "game/player/weapons/WeaponQueries.h"
#include "tests/player/PlayerTest.h"

using namespace game;
using namespace game::WeaponQueries;

namespace {

TEST_F(PlayerTest, WeaponQueriesBearThatNoneIsShown) {
    WeaponSystem& system = *CultivateSystem::Instance().weaponSystem;
    float max = 1;
    EXPECT_EQ(GetDamage(system, &max), 0);
    EXPECT_EQ(max, 0);
    EXPECT_FALSE(JudgeBuyWeapon(system, PurchaseType::Diamond));

    WeaponInfo* weapon = system.weaponList.front().get();
    system.SelectWeapon(weapon);
    EXPECT_EQ(GetDamage(system, &max), weapon->GetDamage());
    EXPECT_EQ(max, weapon->weaponData->max_damage);

    weapon->purchases = {{PurchaseType::Diamond, 5}};
    Hunter().UpdateHunterDiamond(2 - Hunter().HunterDiamond);
    weapon->isDicount = false;
    weapon->dicount = 1;
    EXPECT_FALSE(JudgeBuyWeapon(system, PurchaseType::Diamond)) << "no discount isn't a whole one";
    EXPECT_EQ(NotEnoughNum(system, PurchaseType::Diamond), 3);
    weapon->SetTemporaryDiscount(0.5f);
    EXPECT_TRUE(JudgeBuyWeapon(system, PurchaseType::Diamond)) << "2.5 is 2";
}

TEST(WeaponQueries, GroupsDigits) {
    EXPECT_EQ(ConvertInt(-1234), "-1,234");
    EXPECT_EQ(ConvertInt(-123), "-123");
    EXPECT_EQ(ConvertInt(1000000), "1,000,000");
    EXPECT_EQ(ConvertInt(std::numeric_limits<int64_t>::min()), "-9,223,372,036,854,775,808");
}

} // namespace
