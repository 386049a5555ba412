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
    bool RunUntilDone(const AsyncLoadProcess& process) {
        for (int i = 0; i < 3000 && !process.IsDone(); ++i) device.runtime->Step();
        return process.IsDone();
    }
};

TEST_F(SignInTest, TheSettingSelectsTheAccount) {
    // Values of the setting "signin", and what the start must lead to: a session, a bound Facebook account.
    const std::tuple<const char*, bool, bool> kCases[] = {
        {"stored", false, false}, {"apple", true, false}, {"facebook", true, true}, {"stored", true, true}};
    for (auto [setting, hasSession, hasFacebook] : kCases) {
        Settings::Set("signin", setting);
        Begin();
        ASSERT_TRUE(RunUntilDone(Signin::Instance().Init({}))) << setting;
        EXPECT_EQ(GamePlay::Instance()->ServerLoginSuccess, hasSession) << setting;
        EXPECT_EQ(GamePlay::Instance()->bindFacebook, hasFacebook) << setting;
    }
}

TEST_F(SignInTest, NewPlayersAreRecognisedOnce) {
    Begin();
    std::string results;
    for (const char* expected : {"new", "known"}) {
        FSMTreeNode::Node node = std::make_shared<NodeIsNewUser>();
        node->AddYesAction([&] { results += "new "; });
        node->AddNoAction([&] { results += "known "; });
        std::make_shared<FSMTree>(node)->Run();
        EXPECT_EQ(InitCloudSave({}).IsDone(), expected == std::string("new"));
        Preferences().SetInt("IsNewUser", 1);
        EXPECT_TRUE(results.ends_with(std::string(expected) + " "));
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
    int completions = 0;
    OlderSignIn olderSignIn{.SuccessCB = [&] { ++completions; }, .FailedCB = [&] { ++completions; }};
    olderSignIn.Success();
    EXPECT_TRUE(RunUntilDone(olderSignIn.process));
    olderSignIn.process.Reset();
    olderSignIn.Failed();
    EXPECT_TRUE(olderSignIn.process.IsDone());
    EXPECT_EQ(completions, 2);
}

TEST_F(SignInTest, OlderBattlesAskTheServerWhichVersionsMayPlay) {
    const int gameVersion = Util::VersionToInt();
    const std::tuple<int, std::string, bool> kCases[] = {
        {gameVersion - 1, "[]", false},
        {gameVersion - 1, "[" + std::to_string(gameVersion) + "]", true},
        {gameVersion, "[]", true}};
    for (const auto& [lowVersion, blockedVersions, isBlocked] : kCases) {
        Begin();
        const Json param{{"pve_low_ver", lowVersion}, {"pve_limit", Json::parse(blockedVersions)}};
        const Json reply{{"code", "200"}, {"data", {{"open", true}, {"param", param.dump()}}}};
        server->faults["GET api/v1/activity/config"] = {.body = reply.dump()};
        VersionLimit::Instance().RequestConfig();
        device.runtime->Run(1);
        EXPECT_TRUE(VersionLimit::Instance().afterGetVersionConfig);
        EXPECT_EQ(VersionLimit::Instance().currentVersionLimit, isBlocked) << lowVersion << blockedVersions;
    }
}

TEST_F(SignInTest, RefusesACloudSaveOfANewerVersion) {
    const int gameVersion = Util::VersionToInt();
    auto archive = [](const Json& version) {
        const Json table{{"PlayerData", Json::array({{{"UserVersion", version}}})}};
        return Json{{"PlayerData", table.dump()}}.dump();
    };
    EXPECT_TRUE(CheckCloudPlayerVersion(archive(gameVersion)));
    EXPECT_TRUE(CheckCloudPlayerVersion(archive(nullptr)));
    EXPECT_FALSE(CheckCloudPlayerVersion(archive(gameVersion + 1)));
}

} // namespace
