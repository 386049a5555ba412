// Ranks: newcomers among simulated hunters, and seasons, with a clock that the tests move.
#include "engine/frame/Time.h"
#include "engine/services/Preferences.h"
#include "engine/services/Settings.h"
#include "engine/services/Web.h"
#include "game/core/ConstKey.h"
#include "game/player/PlayerEvents.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/rank/HunterRankSystem.h"
#include "game/progression/rank/SeasonRules.h"
#include "game/ui/notices/HunterNetworkError.h"
#include "game/ui/windows/UICommpont.h"
#include "tests/data/FullDisk.h"
#include "tests/player/PlayerTest.h"

using namespace game;

namespace {

TEST(SeasonRulesTest, MovePlayersByTheirPlace) {
    using enum SeasonEndState;
    std::vector<std::shared_ptr<HunterRank>> tiers;
    auto addTier = [&](int areaA, int areaB, int areaC) {
        auto& tier = *tiers.emplace_back(std::make_shared<HunterRank>());
        tier.ID = 100 + static_cast<int>(tiers.size());
        tier.areaA = areaA, tier.areaB = areaB, tier.areaC = areaC;
    };
    addTier(3, 10, 0), addTier(3, 10, 1), addTier(0, 10, 1);
    const struct {
        int tier, place;
        SeasonEndState state;
        int nextTier;
    } cases[] = {
        {102, 3, Up, 103},    {102, 4, Mid, 102},  {102, 10, Mid, 102}, {102, 11, Down, 101},
        {102, 0, Up, 103},    {101, 99, Mid, 101}, {103, 0, Mid, 103},  {103, 1, Mid, 103},
        {103, 11, Down, 102}, {999, 1, None, 101},
    };
    for (const auto& [tier, place, state, nextTier] : cases) {
        SeasonRules::Move move = SeasonRules::MoveAtEnd(tiers, tier, place);
        EXPECT_EQ(move.state, state) << tier << ", place " << place;
        EXPECT_EQ(move.tier, nextTier) << tier << ", place " << place;
    }
    tiers[0]->award = "7|8";
    const std::pair<int, int> chests[] = {{0, 0}, {1, 7}, {2, 8}, {3, 0}};
    for (auto [place, chest] : chests) EXPECT_EQ(SeasonRules::ChestFor(*tiers[0], place), chest) << place;
}

struct RankTest : PlayerTest {
    static constexpr int kLastNewcomerTier = 106, kSeasonTier = 108;

    // A simulated game server. The tests change its season.
    struct Server {
        int64_t season = 7, end = 0, place = 5;
        std::string refusedPath;  // refuses calls of this path
        std::string refusedToken; // refuses calls with this session
        std::vector<std::string> calledPaths;
    } server;
    double now = 1.9e9;

    RankTest() {
        server.end = static_cast<int64_t>(now) + 100'000;
        Time::SetUnixClock([this] { return now; });
        Settings::Set("network", "local"); // even if the machine has no network
    }
    ~RankTest() override { Time::SetUnixClock({}); }

    void StartInTier(int tier, int season = 0) {
        Table<HunterPlayerData>().UpdateAll(nullptr, {"PlayerRank", "PlayerRankSeason"}, {tier, season});
        Restart();
    }
    void Restart() {
        Start([this] {
            Preferences().SetText(ConstKey::PlayerServerUID, "me");
            Time::SetUnixClock([this] { return now; });
            Web::AnswerFrom(Settings::Text("server.address"),
                            [this](const WebRequest& request) { return AnswerRequest(request); });
        });
        device.runtime->Run(1);
    }
    WebReply AnswerRequest(const WebRequest& request) {
        const std::string path = request.path.substr(request.path.rfind('/') + 1);
        server.calledPaths.push_back(path);
        for (const auto& [name, value] : request.headers)
            if (!server.refusedToken.empty() && value == "Bearer " + server.refusedToken)
                return {.body = R"({"code": "401", "msg": "who are you?"})"};
        if (path == "login")
            return {.body = R"({"code": "200", "token": "new", "expire": 1999999999, "userId": "me"})"};
        if (path == server.refusedPath) return {.body = R"({"code": "500", "msg": "later"})"};
        std::string data = "{}";
        if (path == "season")
            data = R"({"season": )" + std::to_string(server.season) + R"(, "end": ")" +
                   // Numbers may come as texts.
                   std::to_string(server.end) + R"(", "previous": 6, "start": 1})";
        if (path == "current")
            data =
                R"([{"rank": "1", "value": 900, "playerId": "you", "name": "<b>Y", "avatar": "a", "headBox": ""},
                       {"rank": )" +
                std::to_string(server.place) +
                R"(, "value": 1, "playerId": "me", "name": "M", "avatar": "a"}])";
        return {.body = R"({"code": "200", "msg": "", "data": )" + data + "}"};
    }

    static HunterPlayerData& StoredCareer() { return *Table<HunterPlayerData>().Where(); }
    static void ScoreInHunt(int points) { // as after a hunt
        Hunter().UpdateRankScore(points);
        Ranks().CheckBattleEndRefreshRank();
    }
};

TEST_F(RankTest, NewcomersClimbAmongSimulatedHuntersWithoutAServer) {
    Restart();
    EXPECT_TRUE(Ranks().IsNewPlayeRank);
    EXPECT_FALSE(Ranks().CheckCanEnterBattle());
    EXPECT_EQ(Hunter().PlayerRanking, 10);
    ScoreInHunt(80); // as many as the second simulated hunter
    EXPECT_EQ(Hunter().PlayerRanking, 3);
    ScoreInHunt(21);
    EXPECT_EQ(Hunter().PlayerRank, 102);
    EXPECT_EQ(StoredCareer().MaxRank, 102);
    EXPECT_EQ(Hunter().PlayerRankScore, 0);
    EXPECT_TRUE(Ranks().NewPlayerRankIsRankUP);
    EXPECT_EQ(Ranks().GetLocalSeasonData()[0].PlayerId, "me") << "the list of the tier that was won";
    EXPECT_EQ(Ranks().HunterRankDataInfos.back().PlayerId, "me") << "the list of the next tier";

    Restart(); // the game was closed before it showed the new tier
    EXPECT_TRUE(Ranks().IsNewSeason);
    EXPECT_EQ(Ranks().LastSeasonEndPlayerRank, 101);
    int chest = 0;
    Ranks().FinishSeason([&](int id, const auto& rewards) { chest = rewards.empty() ? 0 : id; });
    EXPECT_EQ(chest, 120103);
    Ranks().FinishSeason([&](int id, const auto&) { chest = id; });
    EXPECT_EQ(chest, 0) << "it is paid once";
    EXPECT_TRUE(server.calledPaths.empty());
}

TEST_F(RankTest, ATierThatWasWonBeforeTheStartIsShownOnce) {
    Restart();
    Hunter().UpdateRankScore(101); // the game is closed before it updates the leaderboard
    Restart();
    EXPECT_TRUE(Ranks().IsNewSeason);
    Ranks().FinishSeason([](int, const auto&) {});
    EXPECT_FALSE(Ranks().NewPlayerRankIsRankUP) << "a better place isn't another tier";
}

TEST_F(RankTest, TheBestNewcomersMoveUpAfterTwoDays) {
    Restart();
    ScoreInHunt(85);
    EXPECT_EQ(Hunter().PlayerRanking, 2);
    now += 172'801;
    Restart();
    EXPECT_EQ(Hunter().PlayerRank, 102);
    EXPECT_GT(Hunter().PlayerRanking, 3);
    EXPECT_EQ(Hunter().PlayerRankScore, 85);
    EXPECT_TRUE(Ranks().IsNewSeason) << "the player sees it";
    int chest = 0;
    Ranks().FinishSeason([&](int id, const auto&) { chest = id; });
    EXPECT_EQ(chest, 120102) << "the chest that the player's row showed";
    now += 172'801;
    Restart();
    EXPECT_EQ(Hunter().PlayerRank, 102) << "the last place doesn't move up";
}

TEST_F(RankTest, LastNewcomersTierLeadsToTheServersList) {
    StartInTier(kLastNewcomerTier);
    ScoreInHunt(1'000'000);
    EXPECT_TRUE(server.calledPaths.empty());
    bool isOver = false;
    Ranks().FinishSeason([&](int, const auto&) { isOver = true; });
    device.runtime->Run(1);
    EXPECT_TRUE(isOver);
    EXPECT_EQ(server.calledPaths, (std::vector<std::string>{"info", "season", "update", "current"}));
    EXPECT_FALSE(Ranks().IsNewPlayeRank);
    EXPECT_EQ(Hunter().PlayerRank, kLastNewcomerTier + 1);
    EXPECT_EQ(Hunter().PlayerRankSeason, 7);
    EXPECT_EQ(Hunter().PlayerRanking, 5);
    EXPECT_FALSE(Ranks().IsNewSeason);
}

TEST_F(RankTest, SeasonEndsWhileTheGameRunsAndIsSettledOnce) {
    StartInTier(kSeasonTier, 7);
    Hunter().UpdateRankScore(300);
    EXPECT_FALSE(Ranks().CheckCanEnterBattle());
    now = static_cast<double>(server.end - 600);
    EXPECT_TRUE(Ranks().CheckCanEnterBattle());
    EventCounter settledSeasons(ConstKey::Event_HunterRankTimeEndRafresh);
    server.season = 8;
    server.place = 40;
    now = static_cast<double>(server.end) + 2;
    Ranks().BindEndRefreshRankList(); // gets the list before the season is settled
    device.runtime->Run(1);
    EXPECT_EQ(settledSeasons, 0);
    server.end += 100'000;
    now += 1;
    device.runtime->Run(1);
    EXPECT_EQ(settledSeasons, 1);
    EXPECT_TRUE(Ranks().IsNewSeason);
    EXPECT_EQ(Ranks().CurSeasonEndState, SeasonEndState::Up);
    EXPECT_EQ(Ranks().SeasonEndPlayeRanking, 5);
    EXPECT_EQ(Hunter().PlayerRank, kSeasonTier + 1);
    EXPECT_EQ(Hunter().PlayerRankScore, 0);
    EXPECT_EQ(Ranks().GetLocalSeasonData()[1].Rank, 5) << "the old list, until it was seen";

    Restart();
    EXPECT_TRUE(Ranks().IsNewSeason);
    Ranks().FinishSeason([](int, const auto&) {});
    EXPECT_EQ(Ranks().GetLocalSeasonData()[1].Rank, 40);
    Restart();
    EXPECT_FALSE(Ranks().IsNewSeason);
    EXPECT_EQ(Hunter().PlayerRank, kSeasonTier + 1);
}

TEST_F(RankTest, NeitherAWrongClockNorItsCorrectionEndsASeason) {
    StartInTier(kSeasonTier, 60);
    for (const auto& [season, isEnding] : {std::pair{1, false}, {60, false}, {61, true}}) {
        server.season = season;
        Restart();
        EXPECT_EQ(Hunter().PlayerRankSeason, season);
        EXPECT_EQ(Ranks().IsNewSeason, isEnding) << season;
    }
}

TEST_F(RankTest, InvalidSeasonsAndPlacesCostNoTier) {
    StartInTier(kSeasonTier, 7);
    constexpr int64_t kAbsurdNumber = int64_t{1} << 40;
    server.place = kAbsurdNumber;
    Restart();
    EXPECT_EQ(StoredCareer().PlayerRanking, 5);
    server.season = kAbsurdNumber;
    Restart();
    EXPECT_EQ(StoredCareer().PlayerRankSeason, 7);
    EXPECT_FALSE(Ranks().IsNewSeason);
}

TEST_F(RankTest, OnlyABetterPlaceIsShownAfterAHunt) {
    StartInTier(kSeasonTier, 7);
    int shownWindows = 0; // counted in the log, because there are no windows here
    const int listener = Log::Listen(
        [&](const Log::Line& line) { shownWindows += line.text.ends_with("HunterRankBattleEndUI"); });
    for (auto [place, expectedWindows] : {std::pair{5, 0}, {6, 0}, {4, 1}, {4, 1}}) {
        server.place = place;
        ScoreInHunt(10);
        device.runtime->Run(1);
        EXPECT_EQ(shownWindows, expectedWindows) << place;
        EXPECT_EQ(Hunter().PlayerRanking, place);
    }
    Log::Unlisten(listener);
}

TEST_F(RankTest, RefusedCallsWaitForTheButtonAndARefusedSessionIsRenewed) {
    StartInTier(kSeasonTier, 7);
    Ref<UICommpont> root = Create("UI")->Add<UICommpont>();
    root->HunterNetworkErrorPopup = Create("Panel")->Add<HunterNetworkError>();
    root->HunterNetworkErrorPopup->object->SetActive(false);
    GamePlay::Instance()->ServerToken = server.refusedToken = "old";
    GamePlay::Instance()->ServerEndTime = DateTime::Now().AddDays(1);
    server.refusedPath = "update";
    server.calledPaths.clear();
    EventCenter::Dispatch(ConstKey::Event_ChangeName);
    auto pressRetry = [&] {
        device.runtime->Run(1);
        EXPECT_TRUE(root->HunterNetworkErrorPopup->object->ActiveSelf());
        root->HunterNetworkErrorPopup->Click();
        device.runtime->Run(6); // the sign-in waits five seconds for this phone
    };
    pressRetry(); // the old session is refused
    pressRetry(); // then the score is refused
    server.refusedPath = "";
    pressRetry();
    EXPECT_FALSE(root->HunterNetworkErrorPopup->object->ActiveSelf());
    EXPECT_EQ(server.calledPaths, (std::vector<std::string>{"info", "login", "info", "season", "update",
                                                            "update", "update", "current"}));
}

TEST_F(RankTest, ASeasonCanBeFinishedWhileTheDiskIsFull) {
    Restart();
    ScoreInHunt(101);
    int chest = 0;
    {
        FullDisk fullDisk;
        Ranks().FinishSeason([&](int id, const auto&) { chest = id; });
    }
    EXPECT_EQ(chest, 120103);
    Hunter().UpdateHunterCurrency(1);
    Restart();
    EXPECT_FALSE(Ranks().IsNewSeason) << "paid once";
}

TEST_F(RankTest, AnUnknownSeasonEndCountsAsStaying) {
    Restart();
    HunterSeasonEndData seasonEnd;
    seasonEnd.State = 7;
    Table<HunterSeasonEndData>().Insert(seasonEnd);
    Restart();
    EXPECT_EQ(Ranks().CurSeasonEndState, SeasonEndState::Mid);
}

TEST_F(RankTest, ASeasonsEndAndItsRewardAreSavedTogether) {
    StartInTier(kLastNewcomerTier);
    Hunter().UpdateRankScore(1'000'000);
    auto savedState = [this] {
        Restart();
        int cards = 0;
        for (const auto& each : Table<HunterPlayerWeaponDebrisData>().tableList()) cards += each->Count;
        return ToText(Table<HunterSeasonEndData>().GetTableLength()) + " ends, " + ToText(cards) + " cards";
    };
    const std::string oldState =
        savedState(); // at the start, the game finds that the player has won the tier
    EXPECT_TRUE(oldState.starts_with("1 ends")) << oldState;
    int change = 1;
    for (; IsKilledBefore(change, [] { Ranks().FinishSeason([](int, const auto&) {}); }); ++change)
        EXPECT_EQ(savedState(), oldState) << "killed before change " << change;
    EXPECT_GT(change, 3);
    EXPECT_TRUE(savedState().starts_with("0 ends"));
}

} // namespace
