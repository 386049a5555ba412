// Purchases and videos on a desktop, in the real game: their dialogs, and what they report to the game.
#include "desktop/phone/DesktopPhone.h"
#include "engine/base/Log.h"
#include "engine/ui/controls/Button.h"
#include "game/online/phone/SDKManager.h"
#include "tests/hud/HuntStage.h"

using namespace game;

namespace {

constexpr const char* kPurseProduct = "pelloryvale.diamonds500";

struct PhoneTest : HuntStage {
    std::string reports;

    void Buy() {
        SDKManager::Instance().MyIAPSDK.Purchase(
            kPurseProduct,
            [this](const PurchaseInfo& info) {
                reports += info.productId + " " + std::to_string(info.responseCode) + ";";
            },
            [this](const VerifyPurchaseInfo& info) { reports += "verified " + info.productId + ";"; });
        Wait(0.5);
    }
    void WatchVideo() {
        SDKManager::Instance().MyAdSDK.ShowRewardVideoAd(
            "test", [this](E_AdCallBackState state) { reports += ToText(state) + " "; }, {});
        Wait(0.5);
    }
    static Ref<SceneObject> Panel() { return Find("UIRoot/Canvas/DeskPanel"); }
    std::string Tap(const char* button) {
        Panel()->Child(std::string("Window/") + button)->Get<Button>()->Click();
        Wait(0.5);
        EXPECT_FALSE(Panel());
        return std::exchange(reports, "");
    }
    static std::string DialogText() { return Panel()->Child("Window/Words")->Get<Text>()->text; }
};

TEST_F(PhoneTest, TheStoreExplainsThatNothingIsPaidAndAnswersOnce) {
    LogCapture log;
    Buy();
    ASSERT_TRUE(Panel());
    EXPECT_EQ(DialogText(), "A test purchase of “Purse of diamonds” for US$4.99. No money moves.");
    Picture("desk-purchase");
    EXPECT_EQ(Tap("Cancel"), " 1;");
    Buy();
    EXPECT_EQ(Tap("OK"), std::string(kPurseProduct) + " 0;verified " + kPurseProduct + ";");

    desk->phone->loseNextPurchase = true;
    Buy();
    EXPECT_EQ(Tap("OK"), "");
    std::vector<InAppInfo> purchases;
    auto purchaseCount = [&] {
        SDKManager::Instance().MyIAPSDK.QueryInappPurchasesAsync(
            [&](auto newPurchases) { purchases = std::move(newPurchases); });
        Wait(0.1);
        return purchases.size();
    };
    ASSERT_EQ(purchaseCount(), 1u);
    const std::string token = purchases[0].purchaseToken;
    SDKManager::Instance().MyIAPSDK.ConsumeProductAsync(kPurseProduct, token, {});
    EXPECT_EQ(purchaseCount(), 0u);
    EXPECT_FALSE(log.Has(token));
}

TEST_F(PhoneTest, TheBackKeyClosesOnlyTheDialog) {
    ASSERT_TRUE(Open<UIViewBase>(WinName::HunterRankUI));
    ASSERT_TRUE(Shows(WinName::HunterRankUI));
    const std::tuple<void (PhoneTest::*)(), const char*> cases[] = {
        {&PhoneTest::Buy, " 1;"}, {&PhoneTest::WatchVideo, "CallShow Start Display Close "}};
    for (const auto& [openDialog, expectedReports] : cases) {
        (this->*openDialog)();
        Play("key back");
        Wait(0.5);
        EXPECT_FALSE(Panel());
        EXPECT_EQ(std::exchange(reports, ""), expectedReports);
        EXPECT_EQ(Window(), WinName::HunterRankUI);
    }
    Play("key back");
    Wait(2);
    EXPECT_NE(Window(), WinName::HunterRankUI) << "the window handles the back key again";
}

TEST_F(PhoneTest, AVideoOnlyPaysIfItPlaysToItsEnd) {
    WatchVideo();
    ASSERT_TRUE(Panel());
    Picture("desk-video");
    EXPECT_EQ(Tap("Cancel"), "CallShow Start Display Close ");
    WatchVideo();
    Wait(6);
    EXPECT_FALSE(Panel());
    EXPECT_EQ(reports, "CallShow Start Display Rewarded Completed Close ");
}

} // namespace
