// The phone's smaller services: text field, consent, vibration. Also "topics", which are requests that never
// reach a server, and `PlantformSystem`, a stand-in for an app store.
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/services/PhoneSdk.h"
#include "game/online/activities/RedeemService.h"
#include "game/online/phone/SDKManager.h"
#include "game/spare/online/GA.h"
#include "game/spare/online/PlantformSystem.h"

using namespace game;

namespace {

struct PhoneServices : testing::Test {
    Runtime runtime;
    SDKManager& sdk = SDKManager::Instance();
    PhoneServices() { sdk.InitALLSDK(); }
};

TEST_F(PhoneServices, TheTextFieldReportsWhatIsTyped) {
    PhoneSdk::Send("UACommunication", "InputValueChangeCallBack", "nobody asked");
    runtime.Step();
    sdk.MyInputSDK = std::make_unique<InputSDK>();
    std::string events;
    sdk.MyInputSDK->OpenInput(
        "Ida", [&](const std::string& text) { events += text; },
        [&](bool isShown) { events += isShown ? "[" : "]"; });
    EXPECT_EQ(PhoneSdk::Recorder().calls.back().method, "openInput");
    for (auto [method, text] : {std::pair("InputShowChangeCallBack", "TRUE"),
                                {"InputValueChangeCallBack", "Ida B"},
                                {"InputShowChangeCallBack", "perhaps"},
                                {"InputShowChangeCallBack", "false"}})
        PhoneSdk::Send("UACommunication", method, text);
    runtime.Step();
    runtime.Step();
    EXPECT_EQ(events, "[Ida B]");
}

TEST_F(PhoneServices, SignsOutAndRevokesTheConsentForAds) {
    using Record = PhoneSdkRecorder::Record;
    sdk.MyAccountSDK.LoginOut(E_LoginChannel::google);
    sdk.MyCommonSDK.RevocationUMP();
    const auto& calls = PhoneSdk::Recorder().calls;
    ASSERT_GE(calls.size(), 2u);
    EXPECT_EQ(calls.end()[-2], (Record{"morvane.account.AccountManager", "loginOut", {"google"}}));
    EXPECT_EQ(calls.back(), (Record{"morvane.common.CommonManager", "revocationUMP", {}}));
}

TEST_F(PhoneServices, VibratesInAPatternUntilTheNextOneStarts) {
    LogCapture log;
    sdk.MyCommonSDK.CreateWaveform({100, 30, 100, 40}, 2);
    runtime.Run(0.2);
    EXPECT_TRUE(log.Has("vibrate for 30 ms"));
    EXPECT_FALSE(log.Has("vibrate for 40 ms"));
    runtime.Run(0.4);
    log.Clear();
    runtime.Run(0.4);
    EXPECT_FALSE(log.Has("vibrate for 30 ms")) << "it repeats from index 2";
    EXPECT_TRUE(log.Has("vibrate for 40 ms"));
    sdk.MyCommonSDK.CreateWaveform({0, 50}, -1);
    log.Clear();
    runtime.Run(1);
    EXPECT_TRUE(log.Has("vibrate for 50 ms"));
    EXPECT_FALSE(log.Has("vibrate for 40 ms")) << "the new pattern replaces the old one";
}

TEST_F(PhoneServices, ATopicEndsWithAnError) {
    LogCapture log;
    RedeemService::Instance().SubTopic("news", [](const auto&) { FAIL(); });
    EXPECT_TRUE(log.Has("Service SubTopic:news"));
    EXPECT_EQ(log.Errors(), 0);
    RedeemService::Instance().SubTopic("news", {});
    EXPECT_TRUE(log.Has("Service SubTopic but no Cb"));
    std::string failure;
    RedeemService::Instance().Redeem(
        {}, [](const std::string&) { FAIL(); }, [&](const std::string& error) { failure = error; });
    EXPECT_EQ(failure, "") << "only in a later frame";
    runtime.Step();
    EXPECT_EQ(failure, "unknow error");
    const auto parameters = RedeemService::AddCommonParam();
    EXPECT_EQ(parameters["game"], 101);
    EXPECT_EQ(RedeemService::Instance().GetTopic("HD_Redeem"), "RedeemCodeZellik/HD_Redeem");
}

TEST_F(PhoneServices, TheStandInForTheStorePlaysVideos) {
    SDK::PlantformSystem::Instance().PlayVideo("anything"); // does nothing before `Init`
    EXPECT_TRUE(SDK::PlantformSystem::Instance().Init({}).IsDone());
    SDK::IChannel& channel = *SDK::PlantformSystem::Instance().currentChannel;
    EXPECT_TRUE(channel.advertiseCtrl().PlayVideo(""));
    EXPECT_TRUE(channel.iapCtrl().recordList.empty());
    EXPECT_STREQ(GA::RankEnumToGAName(7), "Zongshi");
    EXPECT_STREQ(GA::DifToGVEDifName(5), "None");
}

} // namespace
