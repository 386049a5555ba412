// Lists of awards, and the short queries of `Lookups`.
#include "game/player/weapons/WeaponSystem.h"
#include "game/spare/progression/PurchaseItemInfo.h"
#include "game/spare/world/Lookups.h"
#include "game/world/ChapterController.h"
#include "tests/player/PlayerTest.h"

using namespace game;

namespace {

TEST_F(PlayerTest, AwardListsContainAllKindsOfAwards) {
    const int rifle = CultivateSystem::Instance().weaponSystem->weaponList.front()->weaponID;
    const auto list = GetPurchaseItemInfoList(5, 0, 7, {rifle, -1}, {1});
    ASSERT_EQ(list.size(), 4u);
    EXPECT_EQ(list[0].item.get(), &Player::player->diamond);
    EXPECT_EQ(list[1].count, 7);
    EXPECT_EQ(list[3].count, 1);
}

TEST_F(PlayerTest, GoldDoublesWithEachChapter) {
    ChapterController::Instance().Init({});
    const Chapter* nearest = ChapterController::Instance().GetNearestChapter();
    ASSERT_TRUE(nearest);
    EXPECT_EQ(Lookups::GetGoldNum(3), 3 << (nearest->index - 1));
    ChestData chest;
    EXPECT_EQ(Lookups::GetSilkBGColor(chest).a, 0);
    chest.green = chest.red = 1;
    EXPECT_EQ(Lookups::GetSilkBGColor(chest).g, 215 / 255.0f);
    EXPECT_FALSE(Lookups::CheckRewareIsTalent(CheakPassRewardType::Talent, ""));
    EXPECT_TRUE(Lookups::CheckRewareIsTalent({}, ""));
}

} // namespace
