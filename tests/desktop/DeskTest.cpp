// The game at a desk: no server, no account and no network of its own, and whole all the same.
#include "tests/desktop/Player.h"

#include "game/account/cloud/GoogleCloudSave.h"
#include "game/account/signin/SignInNodes.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/progression/codes/CDKeySystem.h"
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

// What a profile window does: the phone's account, a session, the cloud's progress.
void SignInWithGoogle(DeskPlayer& player) {
    auto tree = std::make_shared<FSMTree>(std::make_shared<GoogleSignInNode>(true));
    tree->head->AddYesNode(std::make_shared<ServerSignInNode>(LoginType::googlepc))
        ->AddYesNode(std::make_shared<DownLoadCloudNode>());
    bool isOver = false;
    tree->onRunComplete = [&] { isOver = true; };
    tree->Run();
    player.runtime->Run(1);
    EXPECT_TRUE(isOver);
    EXPECT_TRUE(GamePlay::Instance()->bindGoogle);
}

void Save(DeskPlayer& player) {
    GoogleCloudSave::UploadData2Cloud(true);
    player.runtime->Run(1);
}

TEST(DeskTest, TwoDevicesShareAHunterAndNeitherLosesAnything) {
    DeskPlayer first, second;
    first.server = second.server = std::make_shared<desktop::GameServer>(first.folder + "/shared");
    ASSERT_GT(first.Start(), 0);
    HunterPlayer::hunterPlayer->UpdateHunterCurrency(5000);
    const int rich = first.Hunter().HunterCurrency;
    Save(first);
    SignInWithGoogle(first);
    EXPECT_FALSE(GoogleCloudSave::IsTipCloudSave()) << "its own progress";
    const std::string user = Preferences().Text(ConstKey::PlayerServerUID);
    first.End();

    ASSERT_GT(second.Start(), 0);
    const int poor = second.Hunter().HunterCurrency;
    Save(second);
    EXPECT_NE(Preferences().Text(ConstKey::PlayerServerUID), user);
    SignInWithGoogle(second);
    EXPECT_EQ(Preferences().Text(ConstKey::PlayerServerUID), user);
    ASSERT_TRUE(GoogleCloudSave::IsTipCloudSave());
    EXPECT_EQ(GoogleCloudSave::GetHunterPlayerSomeDataFromJson().gold, std::to_string(rich));
    Save(second); // must not write over what is on offer
    EXPECT_EQ(second.Hunter().HunterCurrency, poor);
    ASSERT_GT(second.Start(), 0);
    ASSERT_TRUE(GoogleCloudSave::IsTipCloudSave()) << "it is still there after a restart";
    ASSERT_TRUE(GoogleCloudSave::CloudData2Local());
    Save(second);
    ASSERT_GT(second.Start(), 0);
    EXPECT_EQ(second.Hunter().HunterCurrency, rich);
    EXPECT_FALSE(GoogleCloudSave::IsTipCloudSave());
    HunterPlayer::hunterPlayer->UpdateHunterCurrency(1);
    Save(second);
    second.End();

    ASSERT_GT(first.Start(), 0);
    EXPECT_TRUE(GoogleCloudSave::IsTipCloudSave());
    EXPECT_EQ(first.Hunter().HunterCurrency, rich);
    GoogleCloudSave::KeepLocal();
    first.runtime->Run(1);
    ASSERT_GT(first.Start(), 0);
    EXPECT_FALSE(GoogleCloudSave::IsTipCloudSave());

    std::filesystem::remove(first.File("Data_lock146.db")); // lost, though the cloud's stamp is known
    ASSERT_GT(first.Start(), 0);
    EXPECT_EQ(first.Hunter().HunterCurrency, rich);
}

TEST(DeskTest, AnAnswerThatWasLostIsNoOtherDevice) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    Save(player);
    const std::string stamp = Preferences().Text(ConstKey::UpDateDataVersion);
    player.runtime->Run(5);
    player.desk->server->orders["api/v1/user/archive"] = {.seconds = 40, .times = 1};
    for (int i = 0; i < 3; ++i) GoogleCloudSave::UploadData2Cloud(true);
    player.runtime->Run(1);
    EXPECT_EQ(Preferences().Text(ConstKey::UpDateDataVersion), stamp);
    ASSERT_GT(player.Start(), 0);
    EXPECT_FALSE(GoogleCloudSave::IsTipCloudSave());
}

TEST(DeskTest, AnIdAloneOpensNoAccountAndNoTokenIsLogged) {
    LogCapture log;
    DeskPlayer owner, thief;
    owner.server = thief.server = std::make_shared<desktop::GameServer>(owner.folder + "/shared");
    ASSERT_GT(owner.Start(), 0);
    const std::string user = Preferences().Text(ConstKey::PlayerServerUID);
    const std::string token = GamePlay::Instance()->ServerToken;
    ASSERT_FALSE(token.empty());
    EXPECT_FALSE(log.Has(token));
    owner.End();
    EXPECT_EQ(ReadFile(owner.File("preferences.json"))->find(token), std::string::npos);
    ASSERT_GT(thief.Start(), 0);
    Preferences().SetText(ConstKey::PlayerServerUID, user);
    GamePlay::Instance()->ResetLoginAllInfo();
    ASSERT_GT(thief.Start(), 0);
    EXPECT_NE(Preferences().Text(ConstKey::PlayerServerUID), user);
}

// Late, cut off, of the wrong type, refused, an error, and far too long.
TEST(DeskTest, WhateverTheServerAnswersTheGameStartsAndNothingIsLost) {
    const desktop::Order kOrders[] = {{.silent = true},
                                      {.seconds = 12},
                                      {.status = 500},
                                      {.code = "500"},
                                      {.code = "-1"},
                                      {.body = R"({"code": "2)"},
                                      {.body = R"({"code": "200", "data": 7, "token": []})"},
                                      {.body = std::string(100 << 20, 'x')}};
    const char* kPaths[] = {"api/v1/user/login",      "api/v1/user/archive",    "api/v1/user/bind",
                            "api/v1/activity/config", "api/v1/activity/redeem", "ServerTime/"};
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    HunterPlayer::hunterPlayer->UpdateHunterCurrency(77);
    const int gold = player.Hunter().HunterCurrency;
    for (const char* path : kPaths)
        for (const desktop::Order& order : kOrders) {
            SCOPED_TRACE(std::string(path) + " " + order.code + order.body.substr(0, 40));
            player.orders = [&](desktop::GameServer& server) { server.orders[path] = order; };
            ASSERT_GT(player.Start(), 0);
            Save(player);
            int granted = 0;
            CDKeySystem::Instance().ExchangeCDKey("FIRST HUNT", [&](const auto&) { ++granted; });
            player.runtime->Run(1);
            const int expected = granted ? gold + 500 : gold;
            EXPECT_EQ(player.Hunter().HunterCurrency, expected);
            Table<HunterPlayerData>().Update(nullptr, "HunterCurrency", gold);
        }
}

// Those of a season hold the start at a panel, whose button tries again.
TEST(DeskTest, ASeasonsCallsAreTriedAgainUntilTheyAreGranted) {
    const desktop::Order kOrders[] = {{.silent = true, .times = 1},
                                      {.status = 500, .times = 1},
                                      {.code = "401", .times = 1},
                                      {.body = "{", .times = 1},
                                      {.body = R"({"code": "200", "data": "x"})", .times = 1}};
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    Table<HunterPlayerData>().UpdateAll(nullptr, {"PlayerRank", "Guide"}, {107, 1});
    for (const char* path :
         {"api/v1/user/info", "api/v1/rank/season", "api/v1/rank/update", "api/v1/rank/current"})
        for (const desktop::Order& order : kOrders) {
            SCOPED_TRACE(std::string(path) + " " + order.code + order.body);
            player.orders = [&](desktop::GameServer& server) { server.orders[path] = order; };
            if (player.Start() == 0) {
                HunterNetworkError& panel = *UICommpont::Instance()->HunterNetworkErrorPopup;
                ASSERT_TRUE(panel.object->ActiveSelf());
                panel.Click();
                player.runtime->Run(8);
            }
            EXPECT_TRUE(GamePlay::Instance()->AllInitComplete);
            EXPECT_EQ(CultivateSystem::Instance().hunterRankSystem->HunterRankDataInfos.size(), 30u);
        }
}

TEST(DeskTest, ACodeBringsItsGiftsOnce) {
    DeskPlayer player;
    ASSERT_GT(player.Start(), 0);
    const int gold = player.Hunter().HunterCurrency, diamonds = player.Hunter().HunterDiamond;
    int granted = 0;
    auto enter = [&](const char* code) {
        CDKeySystem::Instance().ExchangeCDKey(code,
                                              [&](const auto& awards) { granted += int(awards.size()); });
    };
    enter("FIRST HUNT");
    enter("FIRSTHUNT"); // a second tap
    player.runtime->Run(1);
    for (const char* code : {"FIRSTHUNT", "firsthunt", "SPRING2025", "YEAR2100", "short", "no-hyphen"})
        enter(code);
    player.runtime->Run(1);
    EXPECT_EQ(granted, 2);
    EXPECT_EQ(player.Hunter().HunterCurrency, gold + 500);
    EXPECT_EQ(player.Hunter().HunterDiamond, diamonds + 20);
}

} // namespace
