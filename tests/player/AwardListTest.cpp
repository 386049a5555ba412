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
    const auto awards = GetPurchaseItemInfoList(5, 0, 7, {rifle, -1}, {1});
    ASSERT_EQ(awards.size(), 4u);
    EXPECT_EQ(awards[0].item.get(), &Player::player->diamond);
    EXPECT_EQ(awards[1].count, 7);
    EXPECT_EQ(awards[3].count, 1);
}

TEST_F(PlayerTest, GoldDoublesWithEachChapter) {
    ChapterController::Instance().Init({});
    const Chapter* nearestChapter = ChapterController::Instance().GetNearestChapter();
    ASSERT_TRUE(nearestChapter);
    EXPECT_EQ(Lookups::GetGoldNum(3), 3 << (nearestChapter->index - 1));
    ChestData chest;
    EXPECT_EQ(Lookups::GetSilkBGColor(chest).a, 0);
    chest.green = chest.red = 1;
    EXPECT_EQ(Lookups::GetSilkBGColor(chest).g, 215 / 255.0f);
    EXPECT_FALSE(Lookups::CheckRewareIsTalent(CheakPassRewardType::Talent, ""));
    EXPECT_TRUE(Lookups::CheckRewareIsTalent({}, ""));
}

} // namespace
