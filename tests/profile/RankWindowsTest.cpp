// The leaderboards and the ladder of tiers.
#include <set>

#include "engine/services/Settings.h"
#include "game/core/WinName.h"
#include "game/player/NameRules.h"
#include "game/progression/rank/SeasonRules.h"
#include "game/resources/ResMgr.h"
#include "game/ui/widgets/InfiniteListScrollRect.h"
#include "game/ui/windows/UICommpont.h"
#include "tests/profile/WindowStage.h"

using namespace game;

namespace {

struct RankWindows : WindowStage {
    std::vector<std::string> asked; // requests to the game server, which accepts everything
    int hunters = 24;
    bool isSilent = false, refuses = false;

    RankWindows() {
        Player::player->ChangeName("Wren Alder");
        Web::AnswerFrom(Settings::Text("server.address"), [this](const WebRequest& request) {
            const std::string path = request.path.substr(request.path.rfind('/') + 1);
            asked.push_back(path);
            if (refuses) return WebReply{.body = R"({"code": "500"})"};
            return WebReply{.body = R"({"code": "200", "data": )" + DataOf(path) + "}", .silent = isSilent};
        });
    }
    std::string DataOf(const std::string& path) const {
        if (path == "season")
            return R"({"season": 7, "end": )" +
                   std::to_string(Deadline::Now(Deadline::By::Server) + 100'000) + "}";
        if (path != "current") return "{}";
        std::string list = "[";
        for (const HunterRankDataInfo& each : Season(hunters, 9))
            list += (list == "[" ? "" : ",") + std::string(R"({"rank": )") + std::to_string(each.Rank) +
                    R"(, "value": )" + std::to_string(each.Value) + R"(, "playerId": ")" + each.PlayerId +
                    R"(", "name": ")" + each.Name + R"(", "avatar": ")" + each.Avatar + R"("})";
        return list + "]";
    }

    static Leaderboard Season(int hunters, int player) {
        const char* const names[] = {"Ida Fell",   "Tam Reeve",  "Rowan Hythe", "Old Bracken",
                                     "Marl Quick", "Dell Marsh", "Hob Sedge"};
        Leaderboard list;
        for (int place = 1; place <= hunters; ++place) {
            HunterRankDataInfo& each = list.emplace_back();
            each.Rank = place;
            each.Value = 7 * (hunters - place) + 240;
            each.PlayerId = place == player ? "40817263" : "p" + std::to_string(place);
            each.Name = place == player ? "Wren Alder" : names[place % 7];
            each.Avatar = "touxiang_00" + std::to_string(1 + place % 4);
        }
        return list;
    }
    static void Enter(int tier) {
        Hunter().UpdatePlayerRankData({tier, 7, 351});
        Ranks().CurPlayerRankdData = Row<HunterRank>(tier);
        Ranks().IsNewPlayeRank = Ranks().CurPlayerRankdData->isAlone == 1;
        Table<HunterPlayerData>().Update(nullptr, "HunterRankRefreshTime",
                                         Deadline::Now(Deadline::By::Server) + 284'400);
    }
    static Ref<SceneObject> RowOf(const std::string& name) { // row of a hunter who is in view
        for (const auto& text : Windows().currentUI()->viewBase()->object->AllBelow<Text>())
            if (text->object->name == "Name" && text->text == name) {
                Ref<SceneObject> row = text->object;
                while (!row->Get<InfiniteListElement>()) row = row->Parent();
                return row;
            }
        ADD_FAILURE() << name << " isn't in view";
        return nullptr;
    }
};

TEST_F(RankWindows, ASeasonsListShowsWhoMovesUpOrDown) {
    const std::string up = Words("season_zone_up"), stays = Words("season_zone_stay"),
                      down = Words("season_zone_down");
    const std::pair<int, std::set<std::string>> tiers[] = {
        {124, {stays, down}}, {107, {up, stays}}, {108, {up, stays, down}}};
    for (const auto& [tier, zones] : tiers) {
        Enter(tier);
        Show(WinName::HunterRankUI);
        auto list = Part<InfiniteListScrollRect>("/DivisionScrollRect");
        EXPECT_TRUE(RowOf("Wren Alder")) << "the player is in view";
        std::set<std::string> heads;
        for (int place : {0, 9, 20}) {
            list->Centre(place);
            for (const auto& text : list->object->AllBelow<Text>())
                if (text->object->name == "Caption") heads.insert(text->text);
        }
        EXPECT_EQ(heads, zones) << tier;
        list->Centre(8);
        Wait(0.3);
        Picture("season");
        list->Centre(0);
        Wait(0.3);
        Picture("season-best");
        Press("/RankBtn");
        Wait(0.3);
        Picture("tiers");
        auto close = Part<Button>("/Close");
        close->Click(), close->Click();
        Settle();
        EXPECT_EQ(Current(), WinName::HunterMainUI);
    }
    EXPECT_EQ(asked, std::vector<std::string>{"current"})
        << "the list isn't asked for again within half a minute";
}

TEST_F(RankWindows, TheSeasonsCountdownStartsOnceItsEndIsKnown) {
    Enter(108); // the player has just left the last tier with simulated hunters
    Ranks().CurPlayerInRankList = true;
    Ranks().HunterRankDataInfos.clear();
    Table<HunterPlayerData>().Update(nullptr, "HunterRankRefreshTime", int64_t{0});
    Show(WinName::HunterRankUI);
    Picture("season-unknown");
    EXPECT_FALSE(IsShown("/TimeBanner"));
    EXPECT_TRUE(RowOf("Wren Alder")) << "no season has ended";
    Player::player->ChangeName("Wren Alder"); // the server is asked again
    Wait(1);
    Picture("season-known");
    EXPECT_TRUE(IsShown("/TimeBanner"));
    EXPECT_EQ(Shown("/TimeText"), "1d 3h 46m");
}

TEST_F(RankWindows, ANewNameIsOnTheListAtOnce) {
    Ranks().CheckBattleEndRefreshRank(); // creates the list
    Player::player->ChangeName("Fern Holt");
    Show(WinName::HunterRankUI);
    EXPECT_TRUE(RowOf("Fern Holt"));
}

TEST_F(RankWindows, ABetterPlaceIsReachedWithAnAnimation) {
    Enter(108);
    const Leaderboard list = Season(24, 4);
    Windows().OpenWin(WinName::HunterRankBattleEndUI, OpenFlag::Ignore, PlaceWon{list, 9});
    Until([] { return Current() == WinName::HunterRankBattleEndUI; });
    auto place = [](const std::string& name) {
        for (const auto& text : RowOf(name)->AllBelow<Text>(true))
            if (text->object->name == "RankText") return text->text;
        return std::string();
    };
    Wait(0.3);
    EXPECT_EQ(place("Wren Alder"), "9");
    EXPECT_EQ(place(list[8].Name), "8") << "not passed yet, so one place higher";
    for (int i = 0; kPictures && i < 24; ++i) {
        Picture("climb-" + std::to_string(10 + i));
        Wait(0.1);
    }
    Wait(3);
    EXPECT_EQ(place("Wren Alder"), "4");
    EXPECT_EQ(place(list[4].Name), "5");
}

TEST_F(RankWindows, InvalidDataOfOtherPlayersIsHarmless) {
    Enter(108);
    Leaderboard list = Season(6, 4);
    list[1].Name = "<size=900>Bo\nss</size>";
    list[1].Avatar = "../Effect/blood";
    list[1].Value = std::numeric_limits<int>::max();
    list[4].Name = "The Longest Name That Anybody Has Ever Had in This Valley";
    list[4].Value = -5;
    Show(WinName::HunterRankBattleEndUI, PlaceWon{list});
    Picture("place-up-odd");
    auto odd = RowOf("<size=900>Boss</size>");
    ASSERT_TRUE(odd);
    auto shown = [&](const char* name) {
        for (const auto& text : odd->AllBelow<Text>())
            if (text->object->name == name) return text;
        return Ref<Text>();
    };
    EXPECT_TRUE(shown("Name")->plain);
    EXPECT_EQ(shown("ScoreNum")->text, "2,147,483,647");
    EXPECT_FALSE(shown("RankText")) << "a medal replaces the number";
    for (const auto& image : odd->AllBelow<Image>())
        if (image->object->name == "Icon")
            EXPECT_EQ(image->sprite,
                      AssetKit::ResMgr::Instance().LoadAssets<Sprite>("UI/Jibie/touxiang_001"));
    odd = RowOf(NameRules::Clean(list[4].Name, 30));
    EXPECT_EQ(shown("ScoreNum")->text, "0");
    EXPECT_EQ(shown("RankText")->text, "5");
}

TEST_F(RankWindows, TenThousandHuntersNeedNoMoreRowsThanTwenty) {
    Enter(108);
    hunters = 10'000;
    Show(WinName::HunterRankUI);
    auto list = Part<InfiniteListScrollRect>("/DivisionScrollRect");
    EXPECT_EQ(list->DataCount(), 10'000);
    EXPECT_TRUE(RowOf("Wren Alder"));
    list->Centre(9'999);
    Wait(0.3);
    Picture("season-long");
    EXPECT_LE(list->content->object->ChildCount(), 16);

    hunters = 0; // an empty list doesn't replace the old rows
    Ranks().HunterRankDataInfos.clear();
    Part<UIViewBase>("HunterRankUI")->Refresh({});
    EXPECT_EQ(list->DataCount(), 10'000);
}

TEST_F(RankWindows, AnEmptyListSaysSo) {
    Enter(108);
    hunters = 0;
    Ranks().HunterRankDataInfos.clear();
    Show(WinName::HunterRankUI);
    EXPECT_EQ(Shown("/Empty"), Words("season_empty"));
    Picture("season-empty");
}

TEST_F(RankWindows, AListThatCantBeLoadedLeadsBack) {
    Enter(108);
    isSilent = true;
    Ranks().HunterRankDataInfos.clear();
    Show(WinName::HunterRankUI);
    Picture("season-loading");
    Wait(8);
    EXPECT_EQ(Current(), WinName::HunterRankUI);
    Wait(3);
    EXPECT_EQ(Current(), WinName::HunterMainUI);
    isSilent = false;
    Show(WinName::HunterRankUI);
    Wait(11);
    EXPECT_EQ(Current(), WinName::HunterRankUI) << "the list has loaded this time";
}

TEST_F(RankWindows, ASeasonsEndIsSettledOnceAndOpensItsChest) {
    Enter(108);
    for (const HunterRankDataInfo& each : Season(24, 3)) {
        HunterPlayerCurrentSeasonData row;
        row.Rank = each.Rank, row.Value = each.Value;
        row.PlayerId = each.PlayerId, row.Name = each.Name, row.Avatar = each.Avatar;
        Table<HunterPlayerCurrentSeasonData>().Insert(row);
    }
    HunterSeasonEndData end;
    end.State = static_cast<int>(SeasonEndState::Up), end.Tier = 108, end.Place = 3;
    Table<HunterSeasonEndData>().Insert(end);
    Show(WinName::HunterRankSeasonEndPopup, {Ranks().GetLocalSeasonData()});
    Picture("season-end");
    auto close = Part<Button>("/CloseBtn");
    Windows().currentUI()->viewBase()->OnPhysicalBack();
    close->Click(), close->Click();
    Settle();
    EXPECT_EQ(Current(), WinName::HunterChestUI_OpenChest);
    EXPECT_EQ(Table<HunterSeasonEndData>().GetTableLength(), 0);
}

TEST_F(RankWindows, ASeasonsEndShowsThePlayersNextTier) {
    Enter(108);
    std::set<std::string> told;
    for (SeasonEndState state : {SeasonEndState::Up, SeasonEndState::Mid, SeasonEndState::Down}) {
        Ranks().CurSeasonEndState = state;
        Show(WinName::HunterRankSeasonEndPopup, {Ranks().GetLocalSeasonData()});
        Wait(5);
        Picture("season-end-" + ToText(state));
        EXPECT_NE(Shown("/NextTier").find(Words("Rank_108")), std::string::npos);
        told.insert(Shown("/NextTier"));
        Show(WinName::HunterMainUI);
    }
    EXPECT_EQ(told.size(), 3u);
}

TEST_F(RankWindows, AListWithoutThePlayerIsRequestedAgain) {
    Enter(108);
    for (bool answers : {true, false}) {
        isSilent = !answers;
        Show(WinName::HunterRankSeasonEndPopup, {Ranks().GetLocalSeasonData()});
        EXPECT_TRUE(IsShown("/Loading"));
        EXPECT_FALSE(IsShown("/RankList"));
        asked.clear();
        Wait(answers ? 5 : 10);
        EXPECT_EQ(asked, std::vector<std::string>{"current"});
        EXPECT_FALSE(IsShown("/Loading"));
        EXPECT_TRUE(IsShown("/RankList"));
        if (answers) EXPECT_TRUE(RowOf("Wren Alder"));
        Table<HunterPlayerCurrentSeasonData>().DeleteAll();
        Show(WinName::HunterMainUI);
    }
}

TEST_F(RankWindows, ANewcomerIsPromotedWithoutTheServer) {
    Enter(106); // the last tier with simulated hunters
    isSilent = true;
    Table<HunterPlayerData>().Update(nullptr, "HunterRankRefreshTime", int64_t{0});
    Hunter().UpdateRankScore(1'000'000);
    Ranks().CheckBattleEndRefreshRank();
    Settle();
    Windows().currentUI()->viewBase()->OnPhysicalBack();
    Wait(3);
    ASSERT_EQ(Current(), WinName::HunterRankSeasonEndPopup);
    Press("/CloseBtn");
    Wait(6);
    Settle();
    EXPECT_EQ(Current(), WinName::HunterChestUI_OpenChest);
    EXPECT_FALSE(Ranks().CheckCanEnterBattle()) << "no season is being settled";
}

TEST_F(RankWindows, AnAccountThatWasJustBoundIsListed) {
    Ranks().BindEndRefreshRankList();
    EXPECT_EQ(asked, std::vector<std::string>()) << "newcomers are only compared with simulated hunters";
    Enter(108);
    Ranks().BindEndRefreshRankList();
    Wait(1);
    EXPECT_EQ(asked, (std::vector<std::string>{"update", "current"}));
    EXPECT_TRUE(Ranks().CurPlayerInRankList);
}

TEST_F(RankWindows, ANewcomerClimbsTheLadder) {
    Hunter().UpdateRankScore(200);
    Ranks().CheckBattleEndRefreshRank();
    Settle();
    ASSERT_EQ(Current(), WinName::HunterRankBattleEndUI);
    EXPECT_EQ(Shown("/RankText"), Words("Rank_101")) << "the list is still that tier's";
    Picture("tier-won");
    Windows().currentUI()->viewBase()->OnPhysicalBack(); // leads on to the chest, like the button
    Wait(1.3);
    Picture("tier-up-moves");
    Wait(2);
    ASSERT_EQ(Current(), WinName::HunterRankSeasonEndPopup);
    EXPECT_EQ(Shown("/LastRankText"), Words("hunt_199"));
    Picture("tier-up");
    Press("/CloseBtn");
    Settle();
    EXPECT_EQ(Current(), WinName::HunterChestUI_OpenChest);
}

TEST_F(RankWindows, ANewcomerWhoLeftTooEarlyClimbsAtTheNextStart) {
    Hunter().UpdateRankScore(200);
    Ranks().CheckBattleEndRefreshRank();
    Settle();
    Ranks().IsNewSeason = true; // as after a restart
    UIController::Instance().OpenWin(WinName::HunterMainUI);
    ASSERT_TRUE(Shows(WinName::HunterRankSeasonEndPopup));
    EXPECT_TRUE(IsShown("/LastRankText")) << "not a season's end";
    EXPECT_EQ(Shown("/LastRankText"), Words("hunt_199"));
}

TEST_F(RankWindows, ThePlayerCanCloseTheNoticeAboutAMissingServer) {
    const auto panel = UICommpont::Instance()->HunterNetworkErrorPopup;
    auto isHeld = [&] {
        Wait(1);
        return panel->object->ActiveSelf();
    };
    Enter(108);
    Ranks().CurPlayerInRankList = true;
    refuses = true;
    Show(WinName::HunterTaskUI);
    Ranks().CheckBattleEndRefreshRank();
    EXPECT_FALSE(isHeld()) << "only over the main screen";
    Show(WinName::HunterMainUI);
    EXPECT_TRUE(isHeld());
    panel->Click();
    EXPECT_FALSE(isHeld()) << "a tap closes the notice, even without an answer";
    Show(WinName::HunterTaskUI);
    Show(WinName::HunterMainUI);
    EXPECT_TRUE(isHeld());
    refuses = false;
    panel->Click();
    Show(WinName::HunterTaskUI);
    Show(WinName::HunterMainUI);
    EXPECT_FALSE(isHeld());
}

TEST_F(RankWindows, EachWindowCanBeClosedIfOpenedWithoutArguments) {
    for (WinName window : {WinName::HunterRankBattleEndUI, WinName::HunterRankSeasonEndPopup}) {
        auto view = Show(window);
        view->Refresh({});
        Press("/CloseBtn");
        Settle();
        EXPECT_EQ(Current(), WinName::HunterMainUI) << ToText(window);
    }
    Show(WinName::HunterRankSeasonEndPopup, {true}); // no tier was won
    Press("/CloseBtn");
    Settle();
    EXPECT_EQ(Current(), WinName::HunterMainUI);
}

} // namespace
