// Tests signing in at the start, with the desktop's game server.
#include "game/account/signin/Signin.h"

#include <gtest/gtest.h>

#include "desktop/Desk.h"
#include "desktop/server/GameServer.h"
#include "engine/base/Log.h"
#include "engine/services/Application.h"
#include "engine/services/Preferences.h"
#include "game/account/cloud/Archives.h"
#include "game/core/Util.h"
#include "game/online/phone/SDKManager.h"
#include "game/spare/account/OtherNodes.h"
#include "game/spare/online/VersionLimit.h"
#include "tests/core/Root.h"
#include "tests/start/FreshDevice.h"

using namespace game;

namespace {

struct SignInTest : testing::Test {
    FreshDevice device;
    std::shared_ptr<desktop::GameServer> server =
        std::make_shared<desktop::GameServer>(device.folder + "/server");
    std::unique_ptr<desktop::Desk> desk;

    void Begin() {
        desk.reset();
        device.Begin();
        desk = std::make_unique<desktop::Desk>(server);
        Root::AddToScene();
        SDKManager::Instance().InitALLSDK();
    }
    ~SignInTest() override {
        desk.reset();
        Settings::Set("signin", "google");
    }
    bool Frames(const AsyncLoadProcess& process) {
        for (int i = 0; i < 3000 && !process.IsDone(); ++i) device.runtime->Step();
        return process.IsDone();
    }
};

TEST_F(SignInTest, TheSettingSelectsTheAccount) {
    // Values of the setting "signin", and what the start must lead to: a session, a bound Facebook account.
    const std::tuple<const char*, bool, bool> kWays[] = {
        {"stored", false, false}, {"apple", true, false}, {"facebook", true, true}, {"stored", true, true}};
    for (auto [way, hasSession, hasFacebook] : kWays) {
        Settings::Set("signin", way);
        Begin();
        ASSERT_TRUE(Frames(Signin::Instance().Init({}))) << way;
        EXPECT_EQ(GamePlay::Instance()->ServerLoginSuccess, hasSession) << way;
        EXPECT_EQ(GamePlay::Instance()->bindFacebook, hasFacebook) << way;
    }
}

TEST_F(SignInTest, NewPlayersAreRecognisedOnce) {
    Begin();
    std::string way;
    for (const char* isNew : {"new", "known"}) {
        FSMTreeNode::Node ask = std::make_shared<NodeIsNewUser>();
        ask->AddYesAction([&] { way += "new "; });
        ask->AddNoAction([&] { way += "known "; });
        std::make_shared<FSMTree>(ask)->Run();
        EXPECT_EQ(InitCloudSave({}).IsDone(), isNew == std::string("new"));
        Preferences().SetInt("IsNewUser", 1);
        EXPECT_TRUE(way.ends_with(std::string(isNew) + " "));
    }
}

TEST_F(SignInTest, ShowsNoNumbersWithoutACloudSave) {
    Begin();
    LogCapture log;
    EXPECT_EQ(GoogleCloudSave::GetHunterPlayerSomeDataFromJson().gold, "");
    EXPECT_EQ(log.Errors(), 0);
}

TEST_F(SignInTest, TheOlderSignInAlsoCompletesTheStep) {
    Begin();
    int ends = 0;
    OlderSignIn older{.SuccessCB = [&] { ++ends; }, .FailedCB = [&] { ++ends; }};
    older.Success();
    EXPECT_TRUE(Frames(older.process));
    older.process.Reset();
    older.Failed();
    EXPECT_TRUE(older.process.IsDone());
    EXPECT_EQ(ends, 2);
}

TEST_F(SignInTest, OlderBattlesAskTheServerWhichVersionsMayPlay) {
    const int own = Util::VersionToInt();
    const std::tuple<int, std::string, bool> kCases[] = {
        {own - 1, "[]", false}, {own - 1, "[" + std::to_string(own) + "]", true}, {own, "[]", true}};
    for (const auto& [low, list, isLimited] : kCases) {
        Begin();
        const Json param{{"pve_low_ver", low}, {"pve_limit", Json::parse(list)}};
        const Json reply{{"code", "200"}, {"data", {{"open", true}, {"param", param.dump()}}}};
        server->faults["GET api/v1/activity/config"] = {.body = reply.dump()};
        VersionLimit::Instance().RequestConfig();
        device.runtime->Run(1);
        EXPECT_TRUE(VersionLimit::Instance().afterGetVersionConfig);
        EXPECT_EQ(VersionLimit::Instance().currentVersionLimit, isLimited) << low << list;
    }
}

TEST_F(SignInTest, RefusesACloudSaveOfANewerVersion) {
    const int own = Util::VersionToInt();
    auto archive = [](const Json& version) {
        const Json table{{"PlayerData", Json::array({{{"UserVersion", version}}})}};
        return Json{{"PlayerData", table.dump()}}.dump();
    };
    EXPECT_TRUE(CheckCloudPlayerVersion(archive(own)));
    EXPECT_TRUE(CheckCloudPlayerVersion(archive(nullptr)));
    EXPECT_FALSE(CheckCloudPlayerVersion(archive(own + 1)));
}

} // namespace
