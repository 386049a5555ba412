// Queries about general weapons (`WeaponInfo`), also while no weapon is selected.
#include <limits>

#include "game/data/LocalFileMgr.h"
#include "game/spare/player/PartQueries.h"
#include "game/spare/player/WeaponQueries.h"
#include "tests/player/PlayerTest.h"

using namespace game;
using namespace game::WeaponQueries;

namespace {

TEST_F(PlayerTest, WeaponQueriesWorkWhileNoneIsShown) {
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
    EXPECT_FALSE(JudgeBuyWeapon(system, PurchaseType::Diamond)) << "1 means no discount, not 100 %";
    EXPECT_EQ(NotEnoughNum(system, PurchaseType::Diamond), 3);
    weapon->SetTemporaryDiscount(0.5f);
    EXPECT_TRUE(JudgeBuyWeapon(system, PurchaseType::Diamond)) << "2.5 is rounded to 2";
    weapon->SetTemporaryDiscount(0.3f);
    EXPECT_EQ(NotEnoughNum(system, PurchaseType::Diamond), 2) << "3.5 is rounded to 4";
}

TEST_F(PlayerTest, WeaponQueriesOnlyFindOwnedWeapons) {
    WeaponSystem& system = *CultivateSystem::Instance().weaponSystem;
    for (const auto& weapon : system.weaponList) weapon->owenState = OwnState::NoOwend;
    EXPECT_EQ(GetStrongestWeaponOwned(system), nullptr);
    int id = 1, levels = 1;
    GetMaxPart(system, id, levels);
    EXPECT_EQ(id + levels, 0);

    WeaponInfo &bow = *system.GetWeapon(130101), &weakRifle = *system.GetWeapon(619901),
               &strongRifle = *system.GetWeapon(659902);
    LocalFileMgr::SetInt("SpecialDiscountWeaponInfoID", bow.weaponID);
    EXPECT_EQ(GetSpecialNormalDiscountWeaponInfo(system), std::vector{&bow});
    for (WeaponInfo* weapon : {&bow, &weakRifle, &strongRifle}) weapon->owenState = OwnState::Owend;
    EXPECT_TRUE(GetSpecialNormalDiscountWeaponInfo(system).empty()) << "owned weapons have no discount";
    EXPECT_EQ(GetOwnWeaponDamageMax(system, WeaponType::SniperHunt), &strongRifle);
    GetMaxPart(system, id, levels);
    EXPECT_EQ(id, bow.weaponID) << "rifles have no parts";
}

TEST_F(PlayerTest, RandomWeaponsAreThoseNotOwnedAtTheStart) {
    PlayerWeaponData ownedRow;
    ownedRow.weaponID = 130101;
    Table<PlayerWeaponData>().Insert(ownedRow);
    const WeaponSystem system;
    ASSERT_FALSE(system.randomWeapon.empty());
    for (const WeaponInfo* weapon : system.randomWeapon) {
        EXPECT_EQ(weapon->owenState, OwnState::NoOwend) << weapon->weaponID;
        EXPECT_NE(weapon->weaponID, ownedRow.weaponID);
    }
}

TEST_F(PlayerTest, APartIsCollectedOnceItIsReady) {
    WeaponSystem& system = *CultivateSystem::Instance().weaponSystem;
    WeaponInfo& bow = *system.GetWeapon(130101);
    bow.InitTempPartData();
    system.EquipWeapon(&bow);
    auto nextLevel = bow.partInfo.at(WeaponPartName::Rest)->nextLevel();
    EXPECT_EQ(PartQueries::GetNextLevelPartChangedValue(bow)["stability"], 3);
    for (int minutes : {1, -1}) {
        nextLevel->levelTime = TimerMgr::Instance().GetNow().AddSeconds(60 * minutes);
        EXPECT_EQ(PartQueries::CanCollectWeaponPart(system), minutes < 0);
        PartQueries::CollectWeaponPart(system, WeaponPartName::Rest);
        EXPECT_EQ(bow.partInfo.at(WeaponPartName::Rest)->level, minutes < 0 ? 2 : 1);
    }
    EXPECT_EQ(PartQueries::GetWeaponPartInfoCanCollect(bow), nullptr);
}

TEST_F(PlayerTest, AWeaponCountsTheLevelsOfItsParts) {
    WeaponSystem& system = *CultivateSystem::Instance().weaponSystem;
    WeaponInfo& bow = *system.GetWeapon(130101);
    bow.InitTempPartData();
    system.SelectWeapon(&bow);
    EXPECT_EQ(bow.GetNextLevelPart(WeaponPartName::Rest)->level, 2);
    EXPECT_EQ(bow.UpdatePartPrice(), 200);
    EXPECT_FALSE(bow.WeaponIsMaxLevel());

    while (bow.partInfo.size() > 3) bow.partInfo.erase(std::prev(bow.partInfo.end()));
    // Each part's level, and how many levels above the normal six it can reach.
    const std::pair<int, int> levels[] = {{7, 4}, {9, 4}, {3, 0}};
    for (const auto* partLevels = levels; auto& [slot, part] : bow.partInfo)
        std::tie(part->level, part->breakMaxLevel) = *partLevels++;
    EXPECT_EQ(bow.GetPartInfoBreaklevelProgress(), 0.5f);
    EXPECT_EQ(bow.GetPartInfoNormallevelAdd(), 12);

    bow.partInfo.clear();
    EXPECT_TRUE(bow.WeaponIsMaxLevel());
    EXPECT_EQ(bow.GetPartInfoBreaklevelProgress(), 1);
    bow.InitPartData(8);
    EXPECT_EQ(bow.partInfo.size(), 4u);
    EXPECT_EQ(bow.GetWeaponLevel(), 32);
}

TEST(WeaponQueries, GroupsDigits) {
    auto ConvertInt = CultivateSystem::ConvertInt;
    EXPECT_EQ(ConvertInt(-1234), "-1,234");
    EXPECT_EQ(ConvertInt(-123), "-123");
    EXPECT_EQ(ConvertInt(1000000), "1,000,000");
    EXPECT_EQ(ConvertInt(std::numeric_limits<int64_t>::min()), "-9,223,372,036,854,775,808");
}

} // namespace
