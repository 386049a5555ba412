// Analytics: which repeated events are skipped, how totals grow, and what is reported only once.
#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/services/PhoneSdk.h"
#include "game/online/phone/SDKManager.h"
#include "game/spare/online/OtherReports.h"

using namespace game;
using Reports = AnalyticsSDKManager;

namespace {

struct ReportsTest : testing::Test {
    Runtime runtime;

    ReportsTest() { SDKManager::Instance().SetUserID("me"); }

    // Returns the first arguments of all calls since the last `TakeReports`.
    std::string TakeReports() {
        std::string reports;
        for (const auto& call : PhoneSdk::Recorder().calls) reports += call.arguments[0] + " ";
        PhoneSdk::Recorder().calls.clear();
        return reports;
    }
};

TEST_F(ReportsTest, AnEventWithoutArgumentsIsSkippedRightAfterAnother) {
    auto reportEvent = [](const char* id) { Reports::AnalyticsEvent(id, E_AnalyticsType::Firebase); };
    reportEvent("first");
    runtime.Run(10);
    reportEvent("second");
    runtime.Run(2);
    reportEvent("third");
    runtime.Run(1.5); // by now, "second" was skipped more than three seconds ago
    reportEvent("fourth");
    EXPECT_EQ(TakeReports(), "first fourth ");

    for (int i = 0; i < 2; ++i)
        Reports::AnalyticsEvent("with pairs", E_AnalyticsType::QarnData, {{"taskname", "7"}});
    reportEvent("after them");
    EXPECT_EQ(TakeReports(), "with pairs with pairs after them ");
    for (int i = 0; i < 2; ++i) Reports::AnalyticsEvent("in its own right", E_AnalyticsType::Adjust, {});
    EXPECT_EQ(TakeReports(), "in its own right in its own right ");
}

TEST_F(ReportsTest, CountVideosAndReportSomeEventsOnlyOnce) {
    const char* const expectedReports[] = {"r5mowa t3vizu ", "r5mowa ", "r5mowa b7yepo ", "r5mowa ",
                                           "r5mowa n2xuwf "};
    for (const char* expected : expectedReports) {
        Reports::AnalyticsLookAds();
        EXPECT_EQ(TakeReports(), expected);
    }
    for (int i = 0; i < 3; ++i) Reports::UserAddSet("cum_ad_times", 2);
    EXPECT_EQ(TakeReports(), R"({"cum_ad_times":2} {"cum_ad_times":4} {"cum_ad_times":6} )");
    for (const char* player : {"me", "me", "you"}) {
        SDKManager::Instance().SetUserID(player);
        Reports::UserSetOnce("first_pay_time", std::string(player));
        Reports::AnalyticsGuide("start_loading");
    }
    EXPECT_EQ(TakeReports(), R"({"first_pay_time":"me"} guide {"first_pay_time":"you"} guide )");
}

TEST_F(ReportsTest, LevelsAndMissionsAreReportedToTheirServices) {
    OtherReports::AnalyticsLevelUp(4);
    EXPECT_EQ(TakeReports(), "level_up c4jole ");
    OtherReports::AnalyticsLevelUp(5);
    EXPECT_EQ(TakeReports(), "level_up c4jole lv5 w8nudi ");
    OtherReports::AnalyticsLevelUp(20);
    EXPECT_EQ(TakeReports(), "level_up c4jole lv20 ");
    for (int mode : {1, 2, 3}) OtherReports::AnalyticsMissionStartOrOut(mode, 10);
    OtherReports::AnalyticsMissionStartOrOut(1, 11);
    EXPECT_EQ(TakeReports(), "d9wemi x2dorb ");
    for (int i = 0; i < 2; ++i)
        OtherReports::AnalyticsEvent1("once", E_AnalyticsType::QarnData, {{"taskname", "7"}});
    EXPECT_EQ(TakeReports(), "once ");
    for (const char* id : {"first", "second"}) OtherReports::AnalyticsEvent1(id, E_AnalyticsType::QarnData);
    EXPECT_EQ(TakeReports(), "first ");
    runtime.Run(4);
    OtherReports::AnalyticsEvent1("second", E_AnalyticsType::QarnData);
    EXPECT_EQ(TakeReports(), "second ") << "it was skipped before";
    OtherReports::UserSetOnceHunterGround("ground", {{"name", std::string("tour2")}});
    EXPECT_EQ(TakeReports(), R"({"ground":{"name":"tour2"}} )");
}

} // namespace
