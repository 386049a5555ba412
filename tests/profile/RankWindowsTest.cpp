// The leaderboards and the ladder.
#include "game/ui/widgets/InfiniteListScrollRect.h"
#include "tests/profile/WindowStage.h"

using namespace game;

namespace {

struct RankWindows : WindowStage {
    static Leaderboard Season(int hunters, int player) {
        const char* const names[] = {"Ida Fell",    "Tam Reeve", "Rowan Hythe", "Old Bracken",
                                     "Marl Quick", "Dell Marsh", "Hob Sedge"};
        Leaderboard list;
        for (int place = 1; place <= hunters; ++place) {
            HunterRankDataInfo& each = list.emplace_back();
            each.Rank = place;
            each.Value = 412 + 40 * (hunters - place);
            each.PlayerId = place == player ? "40817263" : "p" + std::to_string(place);
            each.Name = place == player ? "Wren Alder" : names[place % 7];
            each.Avatar = "touxiang_00" + std::to_string(1 + place % 7);
        }
        return list;
    }
    void Enter(int tier) {
        Hunter().UpdatePlayerRankData({tier, 7, 351});
        Ranks().CurPlayerRankdData = Row<HunterRank>(tier);
        Ranks().IsNewPlayeRank = Ranks().CurPlayerRankdData->isAlone == 1;
        Table<HunterPlayerData>().Update(nullptr, "HunterRankRefreshTime",
                                         Deadline::Now(Deadline::By::Server) + 284'400);
    }
};

TEST_F(RankWindows, Season) {
    Enter(108);
    Ranks().HunterRankDataInfos = Season(24, 9);
    Show(WinName::HunterRankUI);
    Picture("season");
    Press("/RankBtn");
    Wait(0.3);
    Picture("tiers");
    Press("/Close");
    Settle();
    EXPECT_EQ(Current(), WinName::HunterMainUI);
}

TEST_F(RankWindows, ABetterPlace) {
    Enter(108);
    Show(WinName::HunterRankBattleEndUI, {Season(24, 5)});
    Picture("place-up");
}

TEST_F(RankWindows, EndOfASeason) {
    Enter(108);
    for (const HunterRankDataInfo& each : Season(24, 3)) {
        HunterPlayerCurrentSeasonData row;
        row.Rank = each.Rank, row.Value = each.Value;
        row.PlayerId = each.PlayerId, row.Name = each.Name, row.Avatar = each.Avatar;
        Table<HunterPlayerCurrentSeasonData>().Insert(row);
    }
    Show(WinName::HunterRankSeasonEndPopup, {Ranks().GetLocalSeasonData()});
    Picture("season-end");
}

TEST_F(RankWindows, ANewTier) {
    Enter(101);
    Hunter().UpdateRankScore(200);
    Ranks().CheckBattleEndRefreshRank();
    Settle();
    EXPECT_EQ(Current(), WinName::HunterRankBattleEndUI);
    Picture("tier-won");
    Press("/NewTierBtn");
    Wait(0.9);
    Picture("tier-up-moves");
    Wait(2);
    Picture("tier-up");
}

} // namespace
