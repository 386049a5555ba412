// Tests the clocks that go on between runs, and the server's time.
#include <httplib.h>

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/services/Settings.h"
#include "game/core/CoreEvents.h"
#include "game/core/EventCenter.h"
#include "game/data/player/ProfileTables.h"
#include "game/spare/online/PlantformSystem.h"
#include "game/spare/time/Moments.h"
#include "game/time/Clock.h"
#include "game/time/NetTimeService.h"
#include "game/time/TimeUtil.h"
#include "game/time/TimerMgr.h"
#include "tests/core/Root.h"
#include "tests/start/FreshDevice.h"

using namespace game;

namespace {

struct TimeTest : testing::Test {
    double deviceTime = DateTime(2025, 1, 31, 12).ToUnix();

    TimeTest() {
        setenv("TZ", "UTC", 1);
        tzset();
        Time::SetUnixClock([this] { return deviceTime; });
    }
    ~TimeTest() override { Time::SetUnixClock({}); }
};

TEST_F(TimeTest, ClocksContinueWhileTheGameIsClosed) {
    FreshDevice device;
    ASSERT_TRUE(device.Start());
    for (auto [name, secondsAgo] : {std::pair("spent", 100), std::pair("running", 10)}) {
        PlayerTimeData row;
        row.timeID = name;
        row.time = DateTime::Now().AddSeconds(-secondsAgo);
        row.totalSeconds = 60;
        Table<PlayerTimeData>().Insert(row);
    }
    Root::AddToScene();
    TimerMgr::Instance().Init({});
    int endEvents = 0;
    game::Clock::Get("spent")->OnClockEnd.Add([&] { ++endEvents; });
    device.runtime->Run(0.5);
    EXPECT_EQ(endEvents, 1);
    EXPECT_EQ(Table<PlayerTimeData>().Where([](auto& row) { return row.timeID == "spent"; })->time,
              DateTime());
    EXPECT_NEAR(game::Clock::Get("running")->GetCDTime(), 49.5, 0.1);

    deviceTime += 20;
    ASSERT_TRUE(device.Start());
    Root::AddToScene();
    TimerMgr::Instance().Init({});
    EXPECT_NEAR(game::Clock::Get("running")->GetCDTime(), 30, 0.1);
    game::Clock& restartedClock = game::Clock::AddOrUpdate("running", TimerMgr::Instance().GetNow(), 100);
    int updates = 0;
    restartedClock.OnClockRunning.Add([&](double) { ++updates; });
    device.runtime->Step();
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(Table<PlayerTimeData>().GetTableLength(), 2);
}

TEST_F(TimeTest, ClocksContinueWhileTheMachineSleeps) {
    FreshDevice device;
    ASSERT_TRUE(device.Start());
    Root::AddToScene();
    TimerMgr::Instance().Init({});
    const DateTime startTime = TimerMgr::Instance().GetNow();
    Time::missed += 3600;
    device.runtime->Step();
    EXPECT_NEAR(TimerMgr::Instance().GetNow() - startTime, 3600, 0.1);
}

TEST_F(TimeTest, AClearedClockDoesntAffectTheNextWithItsName) {
    FreshDevice device;
    ASSERT_TRUE(device.Start());
    Root::AddToScene();
    TimerMgr::Instance().Init({});
    const DateTime now = TimerMgr::Instance().GetNow();
    int endEvents = 0;
    game::Clock::AddOrUpdate("refill", now, 1).OnClockEnd.Add([&] { ++endEvents; });
    game::Clock::Get("refill")->Clear();
    EXPECT_FALSE(game::Clock::CotentClock("refill"));
    game::Clock& newClock = game::Clock::AddOrUpdate("refill", now, 100);
    device.runtime->Run(2);
    EXPECT_EQ(endEvents, 1);
    EXPECT_NEAR(newClock.GetDuation(), 2, 0.1);
    auto rows = Table<PlayerTimeData>().WhereList();
    ASSERT_EQ(rows.size(), 1u);
    EXPECT_EQ(rows[0]->time, now);
}

TEST_F(TimeTest, RemindersAreForTheNextCalendarDay) {
    setenv("TZ", "Europe/Berlin", 1);
    tzset();
    deviceTime = DateTime(2025, 3, 29, 22, 30).ToUnix(); // daylight saving time begins that night
    FreshDevice device;
    ASSERT_TRUE(device.Start());
    Root::AddToScene();
    TimerMgr::Instance().Init({});
    EXPECT_EQ(SDK::PushSystem::Instance().RegistPush(),
              (std::array{DateTime(2025, 3, 30, 12), DateTime(2025, 3, 30, 20)}));
}

TEST_F(TimeTest, SettingTheClockBackDoesntStopACountdown) {
    FreshDevice device;
    ASSERT_TRUE(device.Start());
    PlayerTimeData row;
    row.timeID = "pause";
    row.time = DateTime::Now().AddSeconds(4 * 3600);
    row.totalSeconds = 3;
    Table<PlayerTimeData>().Insert(row);
    Root::AddToScene();
    TimerMgr::Instance().Init({});
    EXPECT_NEAR(game::Clock::Get("pause")->GetCDTime(), 3, 0.1);
    device.runtime->Run(4);
    EXPECT_TRUE(game::Clock::Get("pause")->IsTimeOut());
}

TEST_F(TimeTest, TheNextDayReportsThePlayersLastVisit) {
    struct Listener {
        std::vector<DateTime> lastVisits;
        void OnNewDay(DateTime lastVisit) { lastVisits.push_back(lastVisit); }
    } firstVisit, sameDayVisit, nextDayVisit;
    FreshDevice device;
    DateTime startTime = DateTime::Now();
    auto startGame = [&](Listener& listener) {
        device.Start();
        EventCenter::Clear(ConstKey::LastLoginDay);
        // Replaces the sticky event of the last run.
        EventCenter::Dispatch(ConstKey::LastLoginDay, DateTime());
        Root::AddToScene();
        TimerMgr::Instance().Init({});
        EventCenter::GetEvent(ConstKey::LastLoginDay)->Register(&listener, &Listener::OnNewDay);
    };
    startGame(firstVisit);
    startGame(sameDayVisit);
    deviceTime += 86400; // the next day is in another month
    startGame(nextDayVisit);
    EXPECT_EQ(firstVisit.lastVisits, std::vector{startTime});
    EXPECT_TRUE(sameDayVisit.lastVisits.empty());
    EXPECT_EQ(nextDayVisit.lastVisits, std::vector{startTime});
}

struct TimeServer {
    httplib::Server server;
    std::string reply;
    int port = server.bind_to_any_port("localhost");
    std::thread thread;
    TimeServer() {
        server.Get("/ServerTime/",
                   [this](auto&, auto& response) { response.set_content(reply, "application/json"); });
        thread = std::thread([this] { server.listen_after_bind(); });
        Settings::Set("time.address", "http://localhost:" + std::to_string(port));
        Settings::Set("network", "local");
    }
    ~TimeServer() {
        server.stop();
        thread.join();
    }
};

TEST_F(TimeTest, TheServersAnswerCorrectsTheClockAndAnUnreadableOneDoesNot) {
    TimeServer server;
    Runtime runtime;
    Root::AddToScene();
    auto fetchTime = [&] {
        NetTimeService::Instance().GetServerTime();
        for (int i = 0; i < 100; ++i) {
            runtime.Step(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
    };
    std::vector<std::string> results;
    auto requestTime = [&] {
        NetTimeService::Instance().GetNetTime([&](const std::string& time) { results.push_back(time); },
                                              [&](const std::string&) { results.push_back("failed"); });
    };
    DateTime now(2025, 1, 31, 12);
    LogCapture log;
    requestTime();
    for (std::string time : {"soon", "0001-01-01 00:00:00", "9999-12-31 23:59:59"}) {
        server.reply =
            "{\"data\": {\"currentTime\": \"" + time + "\"}, \"more\": \"" + std::string(9000, 'x') + "\"}";
        log.Clear();
        fetchTime();
        EXPECT_FALSE(TimeUtil::IsSync());
        EXPECT_TRUE(log.Has(time));
        EXPECT_LT(log.Text().size(), 2000);
    }
    EXPECT_FALSE(TimeUtil::GetIsTimeIn(now, now, true, true)); // the server hasn't answered yet
    EXPECT_TRUE(TimeUtil::GetIsTimeIn(now, now, true, false));

    std::vector<std::string> notifiedTimes;
    auto subscribe = [&] {
        NetTimeService::Instance().RegSuccessNotify(
            [&](const std::string& time) { notifiedTimes.push_back(time); });
    };
    subscribe();
    server.reply = R"({"data": {"currentTime": "2025-01-31 12:00:00"}})";
    deviceTime = DateTime(2025, 1, 31, 12).ToUnix() + 90.7;
    fetchTime();
    EXPECT_TRUE(TimeUtil::IsSync());
    EXPECT_NEAR(DateTime::UtcNow() - TimeUtil::GetUtcTimeNow(), 90, 1e-3);
    EXPECT_TRUE(TimeUtil::GetIsTimeAfter(now, true, true));
    EXPECT_FALSE(TimeUtil::GetIsTimeIn(now, now, false, true)); // the device's clock is 90 seconds ahead
    requestTime();
    EXPECT_EQ(results, (std::vector<std::string>{"failed", "1/31/2025 12:00:00 PM"}));
    EXPECT_EQ(notifiedTimes, std::vector<std::string>{"2025-01-31 12:00:00"});
    subscribe(); // the new callback is called at once, and with the next answer
    fetchTime();
    EXPECT_EQ(notifiedTimes.size(), 3u);
}

TEST_F(TimeTest, AReturnReportsTheAbsenceAndAsksTheServerAgain) {
    Runtime runtime;
    Root::AddToScene();
    NetTimeService& service = NetTimeService::Instance();
    service.Init({});
    double secondsAway = 0;
    GamePlay::Instance()->OnBackApplication.Add([&](double seconds) { secondsAway = seconds; });
    Application::TellFocus(false);
    runtime.Step();
    deviceTime += 30;
    service.IsServerTime = true;
    Application::TellFocus(true);
    runtime.Step();
    EXPECT_EQ(secondsAway, 30);
    EXPECT_FALSE(service.IsServerTime);
}

TEST_F(TimeTest, DaylightSavingTimeFollowsTheServersDate) {
    setenv("TZ", "Europe/Berlin", 1);
    tzset();
    Runtime runtime; // the device's date is in January
    TimeUtil::SetServerTS(static_cast<int64_t>(DateTime(2025, 7, 10, 22, 30).ToUnix()));
    EXPECT_EQ(TimeUtil::GetServerTimeNow(), DateTime(2025, 7, 11, 0, 30));
}

TEST_F(TimeTest, TheNextFiveOClockIsTomorrowsAtFive) {
    Runtime runtime;
    const std::pair<DateTime, DateTime> kCases[] = {
        {DateTime(2025, 1, 31, 4, 59, 59), DateTime(2025, 1, 31, 5)},
        {DateTime(2025, 1, 31, 5), DateTime(2025, 2, 1, 5)},
        {DateTime(2025, 1, 31, 23), DateTime(2025, 2, 1, 5)}};
    for (auto [now, nextFive] : kCases) {
        deviceTime = now.ToUnix();
        EXPECT_EQ(TimeUtil::GetTodayNoon(5), nextFive) << now.ToString();
    }
}

TEST_F(TimeTest, PartsOfADate) {
    Runtime runtime;
    deviceTime = DateTime(2024, 12, 31, 12).ToUnix();
    EXPECT_EQ(Moments::GetDayOfYear(), 366);
    EXPECT_EQ(Moments::GetMonth(), 12);
    for (int offset : {-1, 0, 1})
        EXPECT_EQ(Moments::CompareLocalTimeTs(static_cast<int64_t>(deviceTime) + offset), -offset);
    const auto now = static_cast<int64_t>(deviceTime);
    for (auto [start, remaining] : {std::pair(now - 20, 40), {now - 100, 0}, {now + 5, 60}})
        EXPECT_EQ(TimeUtil::GetRemainTimeWithSince1970SecUtc(start, 60), remaining);
    EXPECT_TRUE(TimeUtil::IsTimeRefresh(12) && !TimeUtil::IsTimeRefresh(13));
    EXPECT_TRUE(TimeUtil::IsOverDayFromTime(now - 43201) && !TimeUtil::IsOverDayFromTime(now - 43200));
    EXPECT_EQ(Moments::Format("2025/1/31/14/5/6", '/'), DateTime(2025, 1, 31, 14, 5, 6));
    for (const char* invalidText : {"", "2025/1/31", "2025/1/31/14/5/x"})
        EXPECT_THROW(Moments::Format(invalidText, '/'), std::invalid_argument) << invalidText;
    EXPECT_EQ((game::TimeOfDay{2025, 3, 1} - game::TimeOfDay{2024, 2, 28}), 367);
}

TEST_F(TimeTest, CountdownsAsText) {
    EXPECT_EQ(TimeUtil::GetRefreshTime(3725), "01:02:05");
    EXPECT_EQ(TimeUtil::GetRefreshTime(-1), "00:00:00");
    EXPECT_EQ(TimeUtil::ToDateTime(125.9), "2:05");
}

} // namespace
