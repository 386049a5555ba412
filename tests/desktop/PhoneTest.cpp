// Purchases and videos on a desktop, in the real game: their dialogs, and what they report to the game.
#include "desktop/phone/DesktopPhone.h"
#include "engine/base/Log.h"
#include "engine/ui/controls/Button.h"
#include "game/online/phone/SDKManager.h"
#include "tests/hud/HuntStage.h"

using namespace game;

namespace {

constexpr const char* kPurse = "pelloryvale.diamonds500";

struct PhoneTest : HuntStage {
    std::string heard;

    void Buy() {
        SDKManager::Instance().MyIAPSDK.Purchase(
            kPurse,
            [this](const PurchaseInfo& info) {
                heard += info.productId + " " + std::to_string(info.responseCode) + ";";
            },
            [this](const VerifyPurchaseInfo& info) { heard += "verified " + info.productId + ";"; });
        Wait(0.5);
    }
    void Watch() {
        SDKManager::Instance().MyAdSDK.ShowRewardVideoAd(
            "test", [this](E_AdCallBackState state) { heard += ToText(state) + " "; }, {});
        Wait(0.5);
    }
    static Ref<SceneObject> Panel() { return Find("UIRoot/Canvas/DeskPanel"); }
    std::string Tap(const char* button) {
        Panel()->Child(std::string("Window/") + button)->Get<Button>()->Click();
        Wait(0.5);
        EXPECT_FALSE(Panel());
        return std::exchange(heard, "");
    }
    static std::string Words() { return Panel()->Child("Window/Words")->Get<Text>()->text; }
};

TEST_F(PhoneTest, TheStoreExplainsThatNothingIsPaidAndAnswersOnce) {
    LogCapture log;
    Buy();
    ASSERT_TRUE(Panel());
    EXPECT_EQ(Words(), "A test purchase of “Purse of diamonds” for US$4.99. No money moves.");
    Picture("desk-purchase");
    EXPECT_EQ(Tap("Cancel"), " 1;");
    Buy();
    EXPECT_EQ(Tap("OK"), std::string(kPurse) + " 0;verified " + kPurse + ";");

    desk->phone->loseNextPurchase = true;
    Buy();
    EXPECT_EQ(Tap("OK"), "");
    std::vector<InAppInfo> owned;
    auto list = [&] {
        SDKManager::Instance().MyIAPSDK.QueryInappPurchasesAsync([&](auto all) { owned = std::move(all); });
        Wait(0.1);
        return owned.size();
    };
    ASSERT_EQ(list(), 1u);
    const std::string token = owned[0].purchaseToken;
    SDKManager::Instance().MyIAPSDK.ConsumeProductAsync(kPurse, token, {});
    EXPECT_EQ(list(), 0u);
    EXPECT_FALSE(log.Has(token));
}

TEST_F(PhoneTest, TheBackKeyClosesOnlyTheDialog) {
    ASSERT_TRUE(Open<UIViewBase>(WinName::HunterRankUI));
    ASSERT_TRUE(Shows(WinName::HunterRankUI));
    const std::tuple<void (PhoneTest::*)(), const char*> panels[] = {
        {&PhoneTest::Buy, " 1;"}, {&PhoneTest::Watch, "CallShow Start Display Close "}};
    for (const auto& [open, answer] : panels) {
        (this->*open)();
        Play("key back");
        Wait(0.5);
        EXPECT_FALSE(Panel());
        EXPECT_EQ(std::exchange(heard, ""), answer);
        EXPECT_EQ(Window(), WinName::HunterRankUI);
    }
    Play("key back");
    Wait(2);
    EXPECT_NE(Window(), WinName::HunterRankUI) << "the window handles the back key again";
}

TEST_F(PhoneTest, AVideoOnlyPaysIfItPlaysToItsEnd) {
    Watch();
    ASSERT_TRUE(Panel());
    Picture("desk-video");
    EXPECT_EQ(Tap("Cancel"), "CallShow Start Display Close ");
    Watch();
    Wait(6);
    EXPECT_FALSE(Panel());
    EXPECT_EQ(heard, "CallShow Start Display Rewarded Completed Close ");
}

} // namespace
