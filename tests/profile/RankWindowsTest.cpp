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
    std::vector<std::string> requests; // requests to the game server, which accepts everything
    int hunterCount = 24;
    bool isSilent = false, isRefusing = false;

    RankWindows() {
        Player::player->ChangeName("Wren Alder");
        Web::AnswerFrom(Settings::Text("server.address"), [this](const WebRequest& request) {
            const std::string path = request.path.substr(request.path.rfind('/') + 1);
            requests.push_back(path);
            if (isRefusing) return WebReply{.body = R"({"code": "500"})"};
            return WebReply{.body = R"({"code": "200", "data": )" + ReplyData(path) + "}",
                            .silent = isSilent};
        });
    }
    std::string ReplyData(const std::string& path) const {
        if (path == "season")
            return R"({"season": 7, "end": )" +
                   std::to_string(Deadline::Now(Deadline::By::Server) + 100'000) + "}";
        if (path != "current") return "{}";
        std::string list = "[";
        for (const HunterRankDataInfo& hunter : SeasonList(hunterCount, 9))
            list += (list == "[" ? "" : ",") + std::string(R"({"rank": )") + std::to_string(hunter.Rank) +
                    R"(, "value": )" + std::to_string(hunter.Value) + R"(, "playerId": ")" + hunter.PlayerId +
                    R"(", "name": ")" + hunter.Name + R"(", "avatar": ")" + hunter.Avatar + R"("})";
        return list + "]";
    }

    static Leaderboard SeasonList(int hunterCount, int playerPlace) {
        const char* const names[] = {"Ida Fell",   "Tam Reeve",  "Rowan Hythe", "Old Bracken",
                                     "Marl Quick", "Dell Marsh", "Hob Sedge"};
        Leaderboard list;
        for (int place = 1; place <= hunterCount; ++place) {
            HunterRankDataInfo& hunter = list.emplace_back();
            hunter.Rank = place;
            hunter.Value = 7 * (hunterCount - place) + 240;
            hunter.PlayerId = place == playerPlace ? "40817263" : "p" + std::to_string(place);
            hunter.Name = place == playerPlace ? "Wren Alder" : names[place % 7];
            hunter.Avatar = "touxiang_00" + std::to_string(1 + place % 4);
        }
        return list;
    }
    static void EnterTier(int tierId) {
        Hunter().UpdatePlayerRankData({tierId, 7, 351});
        Ranks().CurPlayerRankdData = Row<HunterRank>(tierId);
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
    const std::string upText = Words("season_zone_up"), stayText = Words("season_zone_stay"),
                      downText = Words("season_zone_down");
    const std::pair<int, std::set<std::string>> tiers[] = {
        {124, {stayText, downText}}, {107, {upText, stayText}}, {108, {upText, stayText, downText}}};
    for (const auto& [tierId, zones] : tiers) {
        EnterTier(tierId);
        OpenWindow(WinName::HunterRankUI);
        auto list = FindElement<InfiniteListScrollRect>("/DivisionScrollRect");
        EXPECT_TRUE(RowOf("Wren Alder")) << "the player is in view";
        std::set<std::string> headings;
        for (int place : {0, 9, 20}) {
            list->Centre(place);
            for (const auto& text : list->object->AllBelow<Text>())
                if (text->object->name == "Caption") headings.insert(text->text);
        }
        EXPECT_EQ(headings, zones) << tierId;
        list->Centre(8);
        Wait(0.3);
        Picture("season");
        list->Centre(0);
        Wait(0.3);
        Picture("season-best");
        Press("/RankBtn");
        Wait(0.3);
        Picture("tiers");
        auto closeButton = FindElement<Button>("/Close");
        closeButton->Click(), closeButton->Click();
        WaitUntilReady();
        EXPECT_EQ(CurrentWindow(), WinName::HunterMainUI);
    }
    EXPECT_EQ(requests, std::vector<std::string>{"current"})
        << "the list isn't asked for again within half a minute";
}

TEST_F(RankWindows, TheSeasonsCountdownStartsOnceItsEndIsKnown) {
    EnterTier(108); // the player has just left the last tier with simulated hunters
    Ranks().CurPlayerInRankList = true;
    Ranks().HunterRankDataInfos.clear();
    Table<HunterPlayerData>().Update(nullptr, "HunterRankRefreshTime", int64_t{0});
    OpenWindow(WinName::HunterRankUI);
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
    OpenWindow(WinName::HunterRankUI);
    EXPECT_TRUE(RowOf("Fern Holt"));
}

TEST_F(RankWindows, ABetterPlaceIsReachedWithAnAnimation) {
    EnterTier(108);
    const Leaderboard list = SeasonList(24, 4);
    Windows().OpenWin(WinName::HunterRankBattleEndUI, OpenFlag::Ignore, PlaceWon{list, 9});
    Until([] { return CurrentWindow() == WinName::HunterRankBattleEndUI; });
    auto placeOf = [](const std::string& name) {
        for (const auto& text : RowOf(name)->AllBelow<Text>(true))
            if (text->object->name == "RankText") return text->text;
        return std::string();
    };
    Wait(0.3);
    EXPECT_EQ(placeOf("Wren Alder"), "9");
    EXPECT_EQ(placeOf(list[8].Name), "8") << "not passed yet, so one place higher";
    for (int i = 0; kPictures && i < 24; ++i) {
        Picture("climb-" + std::to_string(10 + i));
        Wait(0.1);
    }
    Wait(3);
    EXPECT_EQ(placeOf("Wren Alder"), "4");
    EXPECT_EQ(placeOf(list[4].Name), "5");
}

TEST_F(RankWindows, InvalidDataOfOtherPlayersIsHarmless) {
    EnterTier(108);
    Leaderboard list = SeasonList(6, 4);
    list[1].Name = "<size=900>Bo\nss</size>";
    list[1].Avatar = "../Effect/blood";
    list[1].Value = std::numeric_limits<int>::max();
    list[4].Name = "The Longest Name That Anybody Has Ever Had in This Valley";
    list[4].Value = -5;
    OpenWindow(WinName::HunterRankBattleEndUI, PlaceWon{list});
    Picture("place-up-odd");
    auto oddRow = RowOf("<size=900>Boss</size>");
    ASSERT_TRUE(oddRow);
    auto textNamed = [&](const char* name) {
        for (const auto& text : oddRow->AllBelow<Text>())
            if (text->object->name == name) return text;
        return Ref<Text>();
    };
    EXPECT_TRUE(textNamed("Name")->plain);
    EXPECT_EQ(textNamed("ScoreNum")->text, "2,147,483,647");
    EXPECT_FALSE(textNamed("RankText")) << "a medal replaces the number";
    for (const auto& image : oddRow->AllBelow<Image>())
        if (image->object->name == "Icon")
            EXPECT_EQ(image->sprite,
                      AssetKit::ResMgr::Instance().LoadAssets<Sprite>("UI/Jibie/touxiang_001"));
    oddRow = RowOf(NameRules::Clean(list[4].Name, 30));
    EXPECT_EQ(textNamed("ScoreNum")->text, "0");
    EXPECT_EQ(textNamed("RankText")->text, "5");
}

TEST_F(RankWindows, TenThousandHuntersNeedNoMoreRowsThanTwenty) {
    EnterTier(108);
    hunterCount = 10'000;
    OpenWindow(WinName::HunterRankUI);
    auto list = FindElement<InfiniteListScrollRect>("/DivisionScrollRect");
    EXPECT_EQ(list->DataCount(), 10'000);
    EXPECT_TRUE(RowOf("Wren Alder"));
    list->Centre(9'999);
    Wait(0.3);
    Picture("season-long");
    EXPECT_LE(list->content->object->ChildCount(), 16);

    hunterCount = 0; // an empty list doesn't replace the old rows
    Ranks().HunterRankDataInfos.clear();
    FindElement<UIViewBase>("HunterRankUI")->Refresh({});
    EXPECT_EQ(list->DataCount(), 10'000);
}

TEST_F(RankWindows, AnEmptyListSaysSo) {
    EnterTier(108);
    hunterCount = 0;
    Ranks().HunterRankDataInfos.clear();
    OpenWindow(WinName::HunterRankUI);
    EXPECT_EQ(Shown("/Empty"), Words("season_empty"));
    Picture("season-empty");
}

TEST_F(RankWindows, AListThatCantBeLoadedLeadsBack) {
    EnterTier(108);
    isSilent = true;
    Ranks().HunterRankDataInfos.clear();
    OpenWindow(WinName::HunterRankUI);
    Picture("season-loading");
    Wait(8);
    EXPECT_EQ(CurrentWindow(), WinName::HunterRankUI);
    Wait(3);
    EXPECT_EQ(CurrentWindow(), WinName::HunterMainUI);
    isSilent = false;
    OpenWindow(WinName::HunterRankUI);
    Wait(11);
    EXPECT_EQ(CurrentWindow(), WinName::HunterRankUI) << "the list has loaded this time";
}

TEST_F(RankWindows, ASeasonsEndIsSettledOnceAndOpensItsChest) {
    EnterTier(108);
    for (const HunterRankDataInfo& hunter : SeasonList(24, 3)) {
        HunterPlayerCurrentSeasonData row;
        row.Rank = hunter.Rank, row.Value = hunter.Value;
        row.PlayerId = hunter.PlayerId, row.Name = hunter.Name, row.Avatar = hunter.Avatar;
        Table<HunterPlayerCurrentSeasonData>().Insert(row);
    }
    HunterSeasonEndData seasonEnd;
    seasonEnd.State = static_cast<int>(SeasonEndState::Up), seasonEnd.Tier = 108, seasonEnd.Place = 3;
    Table<HunterSeasonEndData>().Insert(seasonEnd);
    OpenWindow(WinName::HunterRankSeasonEndPopup, {Ranks().GetLocalSeasonData()});
    Picture("season-end");
    auto closeButton = FindElement<Button>("/CloseBtn");
    Windows().currentUI()->viewBase()->OnPhysicalBack();
    closeButton->Click(), closeButton->Click();
    WaitUntilReady();
    EXPECT_EQ(CurrentWindow(), WinName::HunterChestUI_OpenChest);
    EXPECT_EQ(Table<HunterSeasonEndData>().GetTableLength(), 0);
}

TEST_F(RankWindows, ASeasonsEndShowsThePlayersNextTier) {
    EnterTier(108);
    std::set<std::string> shownTexts;
    for (SeasonEndState state : {SeasonEndState::Up, SeasonEndState::Mid, SeasonEndState::Down}) {
        Ranks().CurSeasonEndState = state;
        OpenWindow(WinName::HunterRankSeasonEndPopup, {Ranks().GetLocalSeasonData()});
        Wait(5);
        Picture("season-end-" + ToText(state));
        EXPECT_NE(Shown("/NextTier").find(Words("Rank_108")), std::string::npos);
        shownTexts.insert(Shown("/NextTier"));
        OpenWindow(WinName::HunterMainUI);
    }
    EXPECT_EQ(shownTexts.size(), 3u);
}

TEST_F(RankWindows, AListWithoutThePlayerIsRequestedAgain) {
    EnterTier(108);
    for (bool isAnswering : {true, false}) {
        isSilent = !isAnswering;
        OpenWindow(WinName::HunterRankSeasonEndPopup, {Ranks().GetLocalSeasonData()});
        EXPECT_TRUE(IsShown("/Loading"));
        EXPECT_FALSE(IsShown("/RankList"));
        requests.clear();
        Wait(isAnswering ? 5 : 10);
        EXPECT_EQ(requests, std::vector<std::string>{"current"});
        EXPECT_FALSE(IsShown("/Loading"));
        EXPECT_TRUE(IsShown("/RankList"));
        if (isAnswering) EXPECT_TRUE(RowOf("Wren Alder"));
        Table<HunterPlayerCurrentSeasonData>().DeleteAll();
        OpenWindow(WinName::HunterMainUI);
    }
}

TEST_F(RankWindows, ANewcomerIsPromotedWithoutTheServer) {
    EnterTier(106); // the last tier with simulated hunters
    isSilent = true;
    Table<HunterPlayerData>().Update(nullptr, "HunterRankRefreshTime", int64_t{0});
    Hunter().UpdateRankScore(1'000'000);
    Ranks().CheckBattleEndRefreshRank();
    WaitUntilReady();
    Windows().currentUI()->viewBase()->OnPhysicalBack();
    Wait(3);
    ASSERT_EQ(CurrentWindow(), WinName::HunterRankSeasonEndPopup);
    Press("/CloseBtn");
    Wait(6);
    WaitUntilReady();
    EXPECT_EQ(CurrentWindow(), WinName::HunterChestUI_OpenChest);
    EXPECT_FALSE(Ranks().CheckCanEnterBattle()) << "no season is being settled";
}

TEST_F(RankWindows, AnAccountThatWasJustBoundIsListed) {
    Ranks().BindEndRefreshRankList();
    EXPECT_EQ(requests, std::vector<std::string>()) << "newcomers are only compared with simulated hunters";
    EnterTier(108);
    Ranks().BindEndRefreshRankList();
    Wait(1);
    EXPECT_EQ(requests, (std::vector<std::string>{"update", "current"}));
    EXPECT_TRUE(Ranks().CurPlayerInRankList);
}

TEST_F(RankWindows, ANewcomerClimbsTheLadder) {
    Hunter().UpdateRankScore(200);
    Ranks().CheckBattleEndRefreshRank();
    WaitUntilReady();
    ASSERT_EQ(CurrentWindow(), WinName::HunterRankBattleEndUI);
    EXPECT_EQ(Shown("/RankText"), Words("Rank_101")) << "the list is still that tier's";
    Picture("tier-won");
    Windows().currentUI()->viewBase()->OnPhysicalBack(); // leads on to the chest, like the button
    Wait(1.3);
    Picture("tier-up-moves");
    Wait(2);
    ASSERT_EQ(CurrentWindow(), WinName::HunterRankSeasonEndPopup);
    EXPECT_EQ(Shown("/LastRankText"), Words("hunt_199"));
    Picture("tier-up");
    Press("/CloseBtn");
    WaitUntilReady();
    EXPECT_EQ(CurrentWindow(), WinName::HunterChestUI_OpenChest);
}

TEST_F(RankWindows, ANewcomerWhoLeftTooEarlyClimbsAtTheNextStart) {
    Hunter().UpdateRankScore(200);
    Ranks().CheckBattleEndRefreshRank();
    WaitUntilReady();
    Ranks().IsNewSeason = true; // as after a restart
    UIController::Instance().OpenWin(WinName::HunterMainUI);
    ASSERT_TRUE(Shows(WinName::HunterRankSeasonEndPopup));
    EXPECT_TRUE(IsShown("/LastRankText")) << "not a season's end";
    EXPECT_EQ(Shown("/LastRankText"), Words("hunt_199"));
}

TEST_F(RankWindows, ThePlayerCanCloseTheNoticeAboutAMissingServer) {
    const auto panel = UICommpont::Instance()->HunterNetworkErrorPopup;
    auto isPanelShown = [&] {
        Wait(1);
        return panel->object->ActiveSelf();
    };
    EnterTier(108);
    Ranks().CurPlayerInRankList = true;
    isRefusing = true;
    OpenWindow(WinName::HunterTaskUI);
    Ranks().CheckBattleEndRefreshRank();
    EXPECT_FALSE(isPanelShown()) << "only over the main screen";
    OpenWindow(WinName::HunterMainUI);
    EXPECT_TRUE(isPanelShown());
    panel->Click();
    EXPECT_FALSE(isPanelShown()) << "a tap closes the notice, even without an answer";
    OpenWindow(WinName::HunterTaskUI);
    OpenWindow(WinName::HunterMainUI);
    EXPECT_TRUE(isPanelShown());
    isRefusing = false;
    panel->Click();
    OpenWindow(WinName::HunterTaskUI);
    OpenWindow(WinName::HunterMainUI);
    EXPECT_FALSE(isPanelShown());
}

TEST_F(RankWindows, EachWindowCanBeClosedIfOpenedWithoutArguments) {
    for (WinName window : {WinName::HunterRankBattleEndUI, WinName::HunterRankSeasonEndPopup}) {
        auto view = OpenWindow(window);
        view->Refresh({});
        Press("/CloseBtn");
        WaitUntilReady();
        EXPECT_EQ(CurrentWindow(), WinName::HunterMainUI) << ToText(window);
    }
    OpenWindow(WinName::HunterRankSeasonEndPopup, {true}); // no tier was won
    Press("/CloseBtn");
    WaitUntilReady();
    EXPECT_EQ(CurrentWindow(), WinName::HunterMainUI);
}

} // namespace
