// Tasks: what counts for them, what they pay, and what changes with a new day, week or ground.
#include "engine/frame/Time.h"
#include "engine/services/Settings.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/time/TimeUtil.h"
#include "game/ui/windows/UICommpont.h"
#include "tests/player/PlayerTest.h"

using namespace game;
using TaskRules::Change;

namespace {

HunterTask Task(HunterTaskType type, int tab, const char* goal, int next = 0) {
    HunterTask task;
    task.ID = 1;
    task.TaskType = static_cast<int>(type);
    task.TaskTab = tab;
    task.TaskArg = goal;
    task.NextTask = next;
    return task;
}

TEST(TaskRulesTest, CountOnlyTheirOwnEventsUpToTheirGoal) {
    using enum HunterTaskType;
    using enum TaskRules::E_TaskType;
    const struct {
        const char* what;
        HunterTask task;
        std::vector<int> happened;
        int count, state;
    } cases[] = {
        {"any match", Task(Battle, Daily, "1_3"), {0, 1}, 2, 0},
        {"matches that weren't lost", Task(Battle, Daily, "0_2"), {1, 0, 0}, 1, 0},
        {"a daily one stops at its target", Task(KillPrey, Daily, "1_2"), {5, 6, 7}, 2, 1},
        {"an achievement counts on", Task(KillPrey, AchieVement, "1_2"), {5, 6, 7}, 3, 1},
        {"but not for one animal", Task(KillPrey, AchieVement, "5_2"), {5, 6, 5, 5}, 2, 1},
        {"any chest", Task(Chest, AchieVement, "0_2"), {1, 2, 3}, 3, 1},
        {"chests of a grade", Task(Chest, AchieVement, "3_1"), {2, 3, 3}, 1, 1},
        {"hearts", Task(SpecialKill, Daily, "1_2"), {1, 2, 2}, 1, 0},
    };
    for (const auto& [what, task, happened, count, state] : cases) {
        HunterPlayerTaskData row = TaskRules::Begin(task);
        for (int each : happened) TaskRules::CountOne(row, task, each);
        EXPECT_EQ(TaskRules::CountOf(row), count) << what;
        EXPECT_EQ(row.State, state) << what;
    }
}

TEST(TaskRulesTest, ScoresStayReachedAndStreaksCountOnlyInARow) {
    HunterTask score = Task(HunterTaskType::GetScore, 1, "0_1000");
    HunterPlayerTaskData row = TaskRules::Begin(score);
    EXPECT_EQ(TaskRules::SetScore(row, score, 999), Change::Progress);
    EXPECT_EQ(TaskRules::SetScore(row, score, 1000), Change::Reached);
    TaskRules::SetScore(row, score, 900);
    EXPECT_EQ(row.State, 1);
    EXPECT_EQ(row.GetScore, 900);

    HunterTask streak = Task(HunterTaskType::WinningStreak, 1, "3_1"),
               longer = Task(HunterTaskType::WinningStreak, 1, "5_1");
    row = TaskRules::Begin(streak);
    for (int wins : {1, 2, 1, 2, 1}) EXPECT_EQ(TaskRules::CountWin(row, streak, wins), Change::Progress);
    EXPECT_LT(row.WinningStreakCount, 3) << "otherwise it would look reached";
    EXPECT_EQ(TaskRules::CountWin(row, streak, 3), Change::Reached);
    for (int wins : {1, 2, 1, 2}) TaskRules::CountWin(row, streak, wins);
    TaskRules::MoveToNext(row, streak, &longer, 0);
    EXPECT_EQ(row.State, 0) << "there was no streak of that length";
    row.WinningStreakCount = 6;
    TaskRules::MoveToNext(row, streak, &longer, 0);
    EXPECT_EQ(row.State, 1);
}

TEST(TaskRulesTest, KnowMidnightAndMonday) {
    auto unix = [](int day) { return static_cast<int64_t>(DateTime(2026, 3, day).LocalToUtc().ToUnix()); };
    const std::tuple<int, int, int> days[] = {{2, 3, 9}, {7, 8, 9}, {8, 9, 9}}; // Monday, Saturday, Sunday
    for (auto [day, next, monday] : days) {
        EXPECT_EQ(TaskRules::NextDay(DateTime(2026, 3, day, 23, 59)), unix(next));
        EXPECT_EQ(TaskRules::NextWeek(DateTime(2026, 3, day, 0, 0)), unix(monday));
    }
}

struct TaskTest : PlayerTest {
    static constexpr int kHunts = 9101, kKills = 9301; // a daily task; a career task that has a next one

    TaskTest() {
        Settings::Set("network", "none"); // otherwise the first day waits for the server's time
        Start();
    }

    static std::shared_ptr<HunterPlayerTaskData> Of(int task) {
        return Table<HunterPlayerTaskData>().Where([=](const auto& row) { return row.TaskID == task; });
    }
    // Sets the clock to noon of that day in March 2026. The 2nd is a Monday.
    void Go(int day) {
        Time::SetUnixClock([day] { return DateTime(2026, 3, day, 12).LocalToUtc().ToUnix(); });
        device.runtime->Run(0.1f);
    }
    static void Hunt(int times) {
        for (int i = 0; i < times; ++i) Tasks().BattleRecord(true), Tasks().KillPreyRecord(7);
    }
};

TEST_F(TaskTest, PaysOnceAndContinuesWithTheNextTask) {
    const int64_t diamonds = Hunter().HunterDiamond;
    EXPECT_FALSE(Tasks().GetTaskAward(kKills));
    Hunt(10);
    EXPECT_EQ(Tasks().GetTaskRedPoint().at(3), 1);
    const int next = Row<HunterTask>(kKills)->NextTask;
    EXPECT_TRUE(Tasks().GetTaskAward(kKills));
    EXPECT_FALSE(Tasks().GetTaskAward(kKills)) << "a double tap";
    EXPECT_EQ(Hunter().HunterDiamond, diamonds + 3);
    EXPECT_EQ(Of(next)->KillPreyCount, 10);
    EXPECT_EQ(Of(next)->State, 0);
    EXPECT_TRUE(std::count(Tasks().CurShowTask.begin(), Tasks().CurShowTask.end(), Row<HunterTask>(next)));

    EXPECT_TRUE(Tasks().GetTaskAward(kHunts));
    EXPECT_EQ(Of(kHunts)->State, -1);
    EXPECT_FALSE(Tasks().GetTaskAward(kHunts)) << "it is closed";
}

TEST_F(TaskTest, AnotherGroundsScoreIsComparedWithThatGround) {
    HunterTask& total = *Row<HunterTask>(1301); // the score of ground 1, of which the player has none
    HunterTask& ground = *Row<HunterTask>(total.NextTask);
    total.TaskArg = "0_100";
    ground.TaskArg = "2_50";
    Hunter().UpdateHunterScore(200, false);
    Hunter().UpdateHunterChapterScore(2, 30, false);
    ASSERT_TRUE(Tasks().GetTaskAward(total.ID));
    EXPECT_EQ(Of(ground.ID)->State, 0);
    EXPECT_EQ(Of(ground.ID)->GetScore, 30);
}

TEST_F(TaskTest, MidnightDoesNothingAfterTheAccountWasDeleted) {
    Go(3);
    Table<HunterPlayerData>().UpdateAll(nullptr, {"HunterDailyTaskRefreshTime"}, {0});
    Start();
    DataMgr::Instance().DeleteAllData();
    Go(4);
    EXPECT_EQ(Table<HunterPlayerTaskData>().GetTableLength(), 0);
}

TEST_F(TaskTest, ANewGroundTakesNoRewardAway) {
    Go(3);
    Table<HunterPlayerData>().UpdateAll(nullptr, {"HunterDailyTaskRefreshTime"}, {0});
    Start();
    for (int day : {4, 5}) { // the 4th begins while the game runs, the 5th while it is closed
        Hunt(10);
        ASSERT_EQ(Of(kKills)->State, 1);
        int64_t diamonds = Hunter().HunterDiamond, gold = Hunter().HunterGold.ownCount;
        const int64_t spent = Hunter().AccumulativeGold - gold;
        for (const auto& row : Table<HunterPlayerTaskData>().tableList())
            if (const std::string award = Row<HunterTask>(row->TaskID)->TaskAward; row->State == 1)
                (award.starts_with("888888") ? gold : diamonds) += std::stoi(award.substr(7));
        Hunter().UpdateHunterScoreTest(day == 4 ? 120 : 1200);
        Hunter().CheckLockChapter();
        if (day == 5) {
            Time::SetUnixClock([day] { return DateTime(2026, 3, day, 12).LocalToUtc().ToUnix(); });
            HunterPlayer::hunterPlayer = nullptr;
            Start();
        }
        Go(day);
        EXPECT_EQ(Of(kKills)->KillPreyCount, 0);
        EXPECT_EQ(Hunter().HunterDiamond, diamonds) << day;
        EXPECT_EQ(Hunter().HunterGold.ownCount, gold) << day << ": the rewards of the old day are paid";
        EXPECT_EQ(Hunter().AccumulativeGold - gold, spent) << day << ": the gold was gained like any other";
    }
}

TEST_F(TaskTest, TasksStartOverEachDayAndWeekAndOnANewGround) {
    Go(3);
    Table<HunterPlayerData>().UpdateAll(nullptr, {"HunterDailyTaskRefreshTime"}, {0});
    Start();
    EventCounter refreshed(ConstKey::Event_RefreshHunterTask);
    auto counts = [] { return std::array{Of(9101)->IsWin, Of(9201)->IsWin, Of(kKills)->KillPreyCount}; };
    using Counts = std::array<int, 3>;
    Hunt(2);
    EXPECT_EQ(counts(), (Counts{2, 2, 2}));
    Go(4);
    EXPECT_EQ(counts(), (Counts{0, 2, 2}));
    EXPECT_EQ(refreshed, 1);
    Hunt(1);
    Go(9);
    EXPECT_EQ(counts(), (Counts{0, 0, 3}));
    EXPECT_EQ(refreshed, 2);
    Hunt(1);
    Hunter().UpdateHunterScoreTest(120);
    Hunter().UpdateHunterChapterScore(2, 30, false);
    Hunter().CheckLockChapter();
    EXPECT_EQ(counts(), (Counts{1, 1, 4})) << "not before the day ends";
    Start(); // a restart before midnight must not lose the new ground
    Go(10);
    EXPECT_EQ(counts(), (Counts{0, 0, 0}));
    EXPECT_TRUE(Of(2101));
    EXPECT_FALSE(Of(1101));
    EXPECT_EQ(Of(2301)->GetScore, 30) << "the score so far counts";
}

TEST_F(TaskTest, ACareerContinuesWhenTheTableGetsLonger) {
    constexpr int kChests = 9304, kScore = 1301;
    const size_t before = Tasks().HunterPlayerTaskDatas.size();
    Hunter().UpdateHunterChapterScore(1, 60, false);
    Hunt(12);
    // In the older table, these were the last tasks of their kind. Their rewards have been collected.
    for (int last : {kKills, kScore}) {
        Of(last)->State = -1;
        Table<HunterPlayerTaskData>().Update(Of(last));
    }
    Table<HunterPlayerTaskData>().Delete([](const auto& row) { return row.TaskID == kChests; });
    for (int start = 0; start < 2; ++start) {
        Start();
        EXPECT_EQ(Tasks().HunterPlayerTaskDatas.size(), before);
        EXPECT_TRUE(Of(kChests));
        EXPECT_EQ(Of(9201)->IsWin, 12);
        const auto kills = Of(Row<HunterTask>(kKills)->NextTask),
                   score = Of(Row<HunterTask>(kScore)->NextTask);
        ASSERT_TRUE(kills && score);
        EXPECT_EQ(kills->KillPreyCount, 12);
        EXPECT_EQ(score->GetScore, 60);
        EXPECT_EQ(std::pair(kills->State, score->State), std::pair(0, 0));
    }
}

TEST_F(TaskTest, ADeviceThatIsADayBehindKeepsItsTasksUntilTheServerAnswers) {
    auto noon = [](int day) { return DateTime(2026, 3, day, 12).LocalToUtc().ToUnix(); };
    Go(3);
    Table<HunterPlayerData>().UpdateAll(nullptr, {"HunterDailyTaskRefreshTime"}, {0});
    Start();
    Hunt(2);
    Time::SetUnixClock([=] { return noon(2); });
    Start();
    device.runtime->Run(0.1f);
    for (int today : {3, 4}) {
        TimeUtil::SetServerTS(static_cast<int64_t>(noon(today)));
        device.runtime->Run(0.1f);
        EXPECT_EQ(Of(kHunts)->IsWin, today == 3 ? 2 : 0) << today;
    }
}

TEST_F(TaskTest, OnlyOneChangeIsShownAndReachedTasksFirst) {
    Ref<UICommpont> root = Create("UI")->Add<UICommpont>();
    const auto popup = Create("News")->Add<HunterTaskPopup>();
    root->HunterTaskPopup = popup;
    for (Ref<Text>* text : {&popup->TaskPopupName, &popup->TaskPopupDes, &popup->TaskPopupSliderNum})
        *text = Create("Text")->Add<Text>();
    popup->TaskPopupSlider = Create("Bar")->Add<Slider>();
    popup->TaskPopupIcon = Create("Icon")->Add<Image>();
    auto told = [&] {
        popup->TaskPopupDes->text = "";
        Tasks().CheckShowPopup();
        return popup->TaskPopupDes->text;
    };
    Hunt(3);
    Tasks().TestRefreshTask(); // as at midnight, before the hunt is over
    EXPECT_EQ(told(), "");
    Tasks().OpenChestRecord(1);
    told();
    for (int chest = 0; chest < 2; ++chest) Tasks().OpenChestRecord(1); // both from one pack
    EXPECT_TRUE(told().ends_with("task_9102_text")) << "the first of them reached it";
    Tasks().BattleRecord(true);
    EXPECT_TRUE(told().ends_with("task_1101_text")) << "the first of those that go on";
    Tasks().BattleRecord(false); // a loss only counts for tasks that ask for any match
    Tasks().BattleRecord(false);
    EXPECT_TRUE(told().ends_with("task_9101_text"));
    EXPECT_EQ(told(), "") << "the other changes were dropped";

    for (int kill = 0; kill < 2; ++kill) Tasks().KillPreyRecord(136);
    EXPECT_TRUE(told().ends_with("task_1102_text"));
    device.runtime->Run(1.1);
    EXPECT_EQ(popup->TaskPopupSliderNum->text, "2/3") << "of the whole hunt";
}

TEST_F(TaskTest, RewardsArePaidAndNotedTogether) {
    Hunt(3);
    auto state = [this] {
        Start();
        return ToText(Table<HunterPlayerData>().Where()->HunterDiamond) + " diamonds, " +
               ToText(Of(kHunts)->State);
    };
    const std::string before = state();
    int change = 1;
    for (; IsKilledBefore(change, [] { Tasks().GetTaskAward(kHunts); }); ++change)
        EXPECT_EQ(state(), before) << "killed before change " << change;
    EXPECT_GT(change, 1);
    EXPECT_NE(state(), before);
}

} // namespace
