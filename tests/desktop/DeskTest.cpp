// The game at a desk: no server, no account and no network of its own, and whole all the same.
#include "tests/desktop/Player.h"

#include "game/data/player/HuntingTables.h"
#include "game/player/CultivateSystem.h"
#include "game/progression/rank/HunterRankSystem.h"
#include "game/ui/windows/UICommpont.h"

using namespace game;

namespace {

TEST(DeskTest, AHunterAboveTheNewcomersFindsASeason) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    Table<HunterPlayerData>().UpdateAll(nullptr, {"PlayerRank", "Guide"}, {107, 1});
    const double seconds = player.Start();
    ASSERT_GT(seconds, 0) << "the start waits for a server";
    EXPECT_LT(seconds, 2);
    const HunterRankSystem& ranks = *CultivateSystem::Instance().hunterRankSystem;
    EXPECT_EQ(ranks.HunterRankDataInfos.size(), 30u);
    EXPECT_TRUE(ranks.CurPlayerInRankList);
    EXPECT_GT(ranks.SecondsToSeasonEnd(), 0);
    EXPECT_FALSE(UICommpont::Instance()->HunterNetworkErrorPopup->object->ActiveSelf());
}

} // namespace
