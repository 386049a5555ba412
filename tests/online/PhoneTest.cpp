// The phone's smaller services, the store's channel, and services that have no way to the server.
#include <gtest/gtest.h>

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

TEST_F(PhoneServices, TheTextFieldTellsWhatIsTyped) {
    PhoneSdk::Send("UACommunication", "InputValueChangeCallBack", "nobody asked");
    runtime.Step();
    sdk.MyInputSDK = std::make_unique<InputSDK>();
    std::string heard;
    sdk.MyInputSDK->OpenInput(
        "Ida", [&](const std::string& text) { heard += text; },
        [&](bool isShown) { heard += isShown ? "[" : "]"; });
    EXPECT_EQ(PhoneSdk::Recorder().calls.back().method, "openInput");
    for (auto [method, text] : {std::pair("InputShowChangeCallBack", "TRUE"),
                                {"InputValueChangeCallBack", "Ida B"},
                                {"InputShowChangeCallBack", "perhaps"},
                                {"InputShowChangeCallBack", "false"}})
        PhoneSdk::Send("UACommunication", method, text);
    runtime.Step();
    runtime.Step();
    EXPECT_EQ(heard, "[Ida B]");
}

TEST_F(PhoneServices, AServiceWithoutALineSaysSo) {
    std::string why;
    RedeemService::Instance().Redeem(
        {}, [](const std::string&) { FAIL(); }, [&](const std::string& error) { why = error; });
    EXPECT_EQ(why, "") << "never inside the call";
    runtime.Step();
    EXPECT_EQ(why, "unknow error");
    const auto common = RedeemService::AddCommonParam();
    EXPECT_EQ(common["game"], 101);
    EXPECT_EQ(RedeemService::Instance().GetTopic("HD_Redeem"), "RedeemCodeZellik/HD_Redeem");
}

TEST_F(PhoneServices, TheStoresChannelKnowsItsPlaces) {
    SDK::PlantformSystem::Instance().PlayVideo("anything"); // before there is one
    EXPECT_TRUE(SDK::PlantformSystem::Instance().Init({}).IsDone());
    SDK::IChannel& channel = *SDK::PlantformSystem::Instance().currentChannel;
    EXPECT_TRUE(channel.advertiseCtrl().PlayVideo(""));
    EXPECT_TRUE(channel.iapCtrl().recordList.empty());
    EXPECT_STREQ(GA::RankEnumToGAName(7), "Zongshi");
    EXPECT_STREQ(GA::DifToGVEDifName(5), "None");
}

} // namespace
