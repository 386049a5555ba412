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

HunterTask MakeTask(HunterTaskType type, int tab, const char* goal, int nextTask = 0) {
    HunterTask task;
    task.ID = 1;
    task.TaskType = static_cast<int>(type);
    task.TaskTab = tab;
    task.TaskArg = goal;
    task.NextTask = nextTask;
    return task;
}

TEST(TaskRulesTest, CountOnlyTheirOwnEventsUpToTheirGoal) {
    using enum HunterTaskType;
    using enum TaskRules::E_TaskType;
    const struct {
        const char* description;
        HunterTask task;
        std::vector<int> events;
        int count, state;
    } cases[] = {
        {"any match", MakeTask(Battle, Daily, "1_3"), {0, 1}, 2, 0},
        {"matches that weren't lost", MakeTask(Battle, Daily, "0_2"), {1, 0, 0}, 1, 0},
        {"a daily one stops at its target", MakeTask(KillPrey, Daily, "1_2"), {5, 6, 7}, 2, 1},
        {"an achievement counts on", MakeTask(KillPrey, AchieVement, "1_2"), {5, 6, 7}, 3, 1},
        {"but not for one animal", MakeTask(KillPrey, AchieVement, "5_2"), {5, 6, 5, 5}, 2, 1},
        {"any chest", MakeTask(Chest, AchieVement, "0_2"), {1, 2, 3}, 3, 1},
        {"chests of a grade", MakeTask(Chest, AchieVement, "3_1"), {2, 3, 3}, 1, 1},
        {"hearts", MakeTask(SpecialKill, Daily, "1_2"), {1, 2, 2}, 1, 0},
    };
    for (const auto& [description, task, events, count, state] : cases) {
        HunterPlayerTaskData row = TaskRules::NewRow(task);
        for (int event : events) TaskRules::CountOne(row, task, event);
        EXPECT_EQ(TaskRules::CountOf(row), count) << description;
        EXPECT_EQ(row.State, state) << description;
    }
}

TEST(TaskRulesTest, ScoresStayReachedAndStreaksCountOnlyInARow) {
    HunterTask scoreTask = MakeTask(HunterTaskType::GetScore, 1, "0_1000");
    HunterPlayerTaskData row = TaskRules::NewRow(scoreTask);
    EXPECT_EQ(TaskRules::SetScore(row, scoreTask, 999), Change::Progress);
    EXPECT_EQ(TaskRules::SetScore(row, scoreTask, 1000), Change::Reached);
    TaskRules::SetScore(row, scoreTask, 900);
    EXPECT_EQ(row.State, 1);
    EXPECT_EQ(row.GetScore, 900);

    HunterTask streakTask = MakeTask(HunterTaskType::WinningStreak, 1, "3_1"),
               longerTask = MakeTask(HunterTaskType::WinningStreak, 1, "5_1");
    row = TaskRules::NewRow(streakTask);
    for (int wins : {1, 2, 1, 2, 1}) EXPECT_EQ(TaskRules::CountWin(row, streakTask, wins), Change::Progress);
    EXPECT_LT(row.WinningStreakCount, 3) << "otherwise it would look reached";
    EXPECT_EQ(TaskRules::CountWin(row, streakTask, 3), Change::Reached);
    for (int wins : {1, 2, 1, 2}) TaskRules::CountWin(row, streakTask, wins);
    TaskRules::MoveToNext(row, streakTask, &longerTask, 0);
    EXPECT_EQ(row.State, 0) << "there was no streak of that length";
    row.WinningStreakCount = 6;
    TaskRules::MoveToNext(row, streakTask, &longerTask, 0);
    EXPECT_EQ(row.State, 1);
}

TEST(TaskRulesTest, KnowMidnightAndMonday) {
    auto unixSeconds = [](int day) {
        return static_cast<int64_t>(DateTime(2026, 3, day).LocalToUtc().ToUnix());
    };
    const std::tuple<int, int, int> days[] = {{2, 3, 9}, {7, 8, 9}, {8, 9, 9}}; // Monday, Saturday, Sunday
    for (auto [day, nextDay, nextMonday] : days) {
        EXPECT_EQ(TaskRules::NextDay(DateTime(2026, 3, day, 23, 59)), unixSeconds(nextDay));
        EXPECT_EQ(TaskRules::NextWeek(DateTime(2026, 3, day, 0, 0)), unixSeconds(nextMonday));
    }
}

struct TaskTest : PlayerTest {
    static constexpr int kHuntTask = 9101,
                         kKillTask = 9301; // a daily task; a career task that has a next one

    TaskTest() {
        Settings::Set("network", "none"); // otherwise the first day waits for the server's time
        Start();
    }

    static std::shared_ptr<HunterPlayerTaskData> TaskRow(int taskId) {
        return Table<HunterPlayerTaskData>().Where([=](const auto& row) { return row.TaskID == taskId; });
    }
    // Sets the clock to noon of that day in March 2026. The 2nd is a Monday.
    void GoToDay(int day) {
        Time::SetUnixClock([day] { return DateTime(2026, 3, day, 12).LocalToUtc().ToUnix(); });
        device.runtime->Run(0.1f);
    }
    static void Hunt(int hunts) {
        for (int i = 0; i < hunts; ++i) Tasks().BattleRecord(true), Tasks().KillPreyRecord(7);
    }
};

TEST_F(TaskTest, PaysOnceAndContinuesWithTheNextTask) {
    const int64_t diamonds = Hunter().HunterDiamond;
    EXPECT_FALSE(Tasks().GetTaskAward(kKillTask));
    Hunt(10);
    EXPECT_EQ(Tasks().GetTaskRedPoint().at(3), 1);
    const int nextTask = Row<HunterTask>(kKillTask)->NextTask;
    EXPECT_TRUE(Tasks().GetTaskAward(kKillTask));
    EXPECT_FALSE(Tasks().GetTaskAward(kKillTask)) << "a double tap";
    EXPECT_EQ(Hunter().HunterDiamond, diamonds + 3);
    EXPECT_EQ(TaskRow(nextTask)->KillPreyCount, 10);
    EXPECT_EQ(TaskRow(nextTask)->State, 0);
    EXPECT_TRUE(
        std::count(Tasks().CurShowTask.begin(), Tasks().CurShowTask.end(), Row<HunterTask>(nextTask)));

    EXPECT_TRUE(Tasks().GetTaskAward(kHuntTask));
    EXPECT_EQ(TaskRow(kHuntTask)->State, -1);
    EXPECT_FALSE(Tasks().GetTaskAward(kHuntTask)) << "it is closed";
}

TEST_F(TaskTest, AnotherGroundsScoreIsComparedWithThatGround) {
    HunterTask& totalTask = *Row<HunterTask>(1301); // the score of ground 1, of which the player has none
    HunterTask& groundTask = *Row<HunterTask>(totalTask.NextTask);
    totalTask.TaskArg = "0_100";
    groundTask.TaskArg = "2_50";
    Hunter().UpdateHunterScore(200, false);
    Hunter().UpdateHunterChapterScore(2, 30, false);
    ASSERT_TRUE(Tasks().GetTaskAward(totalTask.ID));
    EXPECT_EQ(TaskRow(groundTask.ID)->State, 0);
    EXPECT_EQ(TaskRow(groundTask.ID)->GetScore, 30);
}

TEST_F(TaskTest, MidnightDoesNothingAfterTheAccountWasDeleted) {
    GoToDay(3);
    Table<HunterPlayerData>().UpdateAll(nullptr, {"HunterDailyTaskRefreshTime"}, {0});
    Start();
    DataMgr::Instance().DeleteAllData();
    GoToDay(4);
    EXPECT_EQ(Table<HunterPlayerTaskData>().GetTableLength(), 0);
}

TEST_F(TaskTest, ANewGroundTakesNoRewardAway) {
    GoToDay(3);
    Table<HunterPlayerData>().UpdateAll(nullptr, {"HunterDailyTaskRefreshTime"}, {0});
    Start();
    for (int day : {4, 5}) { // the 4th begins while the game runs, the 5th while it is closed
        Hunt(10);
        ASSERT_EQ(TaskRow(kKillTask)->State, 1);
        int64_t expectedDiamonds = Hunter().HunterDiamond, expectedGold = Hunter().HunterGold.ownCount;
        const int64_t spentGold = Hunter().AccumulativeGold - expectedGold;
        for (const auto& row : Table<HunterPlayerTaskData>().tableList())
            if (const std::string award = Row<HunterTask>(row->TaskID)->TaskAward; row->State == 1)
                (award.starts_with("888888") ? expectedGold : expectedDiamonds) += std::stoi(award.substr(7));
        Hunter().UpdateHunterScoreTest(day == 4 ? 120 : 1200);
        Hunter().CheckLockChapter();
        if (day == 5) {
            Time::SetUnixClock([day] { return DateTime(2026, 3, day, 12).LocalToUtc().ToUnix(); });
            HunterPlayer::hunterPlayer = nullptr;
            Start();
        }
        GoToDay(day);
        EXPECT_EQ(TaskRow(kKillTask)->KillPreyCount, 0);
        EXPECT_EQ(Hunter().HunterDiamond, expectedDiamonds) << day;
        EXPECT_EQ(Hunter().HunterGold.ownCount, expectedGold)
            << day << ": the rewards of the old day are paid";
        EXPECT_EQ(Hunter().AccumulativeGold - expectedGold, spentGold)
            << day << ": the gold was gained like any other";
    }
}

TEST_F(TaskTest, TasksStartOverEachDayAndWeekAndOnANewGround) {
    GoToDay(3);
    Table<HunterPlayerData>().UpdateAll(nullptr, {"HunterDailyTaskRefreshTime"}, {0});
    Start();
    EventCounter refreshCount(ConstKey::Event_RefreshHunterTask);
    auto counts = [] {
        return std::array{TaskRow(9101)->IsWin, TaskRow(9201)->IsWin, TaskRow(kKillTask)->KillPreyCount};
    };
    using Counts = std::array<int, 3>;
    Hunt(2);
    EXPECT_EQ(counts(), (Counts{2, 2, 2}));
    GoToDay(4);
    EXPECT_EQ(counts(), (Counts{0, 2, 2}));
    EXPECT_EQ(refreshCount, 1);
    Hunt(1);
    GoToDay(9);
    EXPECT_EQ(counts(), (Counts{0, 0, 3}));
    EXPECT_EQ(refreshCount, 2);
    Hunt(1);
    Hunter().UpdateHunterScoreTest(120);
    Hunter().UpdateHunterChapterScore(2, 30, false);
    Hunter().CheckLockChapter();
    EXPECT_EQ(counts(), (Counts{1, 1, 4})) << "not before the day ends";
    Start(); // a restart before midnight must not lose the new ground
    GoToDay(10);
    EXPECT_EQ(counts(), (Counts{0, 0, 0}));
    EXPECT_TRUE(TaskRow(2101));
    EXPECT_FALSE(TaskRow(1101));
    EXPECT_EQ(TaskRow(2301)->GetScore, 30) << "the score so far counts";
}

TEST_F(TaskTest, ACareerContinuesWhenTheTableGetsLonger) {
    constexpr int kChestTask = 9304, kScoreTask = 1301;
    const size_t oldTaskCount = Tasks().HunterPlayerTaskDatas.size();
    Hunter().UpdateHunterChapterScore(1, 60, false);
    Hunt(12);
    // In the older table, these were the last tasks of their kind. Their rewards have been collected.
    for (int lastTask : {kKillTask, kScoreTask}) {
        TaskRow(lastTask)->State = -1;
        Table<HunterPlayerTaskData>().Update(TaskRow(lastTask));
    }
    Table<HunterPlayerTaskData>().Delete([](const auto& row) { return row.TaskID == kChestTask; });
    for (int start = 0; start < 2; ++start) {
        Start();
        EXPECT_EQ(Tasks().HunterPlayerTaskDatas.size(), oldTaskCount);
        EXPECT_TRUE(TaskRow(kChestTask));
        EXPECT_EQ(TaskRow(9201)->IsWin, 12);
        const auto killRow = TaskRow(Row<HunterTask>(kKillTask)->NextTask),
                   scoreRow = TaskRow(Row<HunterTask>(kScoreTask)->NextTask);
        ASSERT_TRUE(killRow && scoreRow);
        EXPECT_EQ(killRow->KillPreyCount, 12);
        EXPECT_EQ(scoreRow->GetScore, 60);
        EXPECT_EQ(std::pair(killRow->State, scoreRow->State), std::pair(0, 0));
    }
}

TEST_F(TaskTest, ADeviceThatIsADayBehindKeepsItsTasksUntilTheServerAnswers) {
    auto noon = [](int day) { return DateTime(2026, 3, day, 12).LocalToUtc().ToUnix(); };
    GoToDay(3);
    Table<HunterPlayerData>().UpdateAll(nullptr, {"HunterDailyTaskRefreshTime"}, {0});
    Start();
    Hunt(2);
    Time::SetUnixClock([=] { return noon(2); });
    Start();
    device.runtime->Run(0.1f);
    for (int today : {3, 4}) {
        TimeUtil::SetServerTS(static_cast<int64_t>(noon(today)));
        device.runtime->Run(0.1f);
        EXPECT_EQ(TaskRow(kHuntTask)->IsWin, today == 3 ? 2 : 0) << today;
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
    auto popupText = [&] {
        popup->TaskPopupDes->text = "";
        Tasks().CheckShowPopup();
        return popup->TaskPopupDes->text;
    };
    Hunt(3);
    Tasks().TestRefreshTask(); // as at midnight, before the hunt is over
    EXPECT_EQ(popupText(), "");
    Tasks().OpenChestRecord(1);
    popupText();
    for (int chest = 0; chest < 2; ++chest) Tasks().OpenChestRecord(1); // both from one pack
    EXPECT_TRUE(popupText().ends_with("task_9102_text")) << "the first of them reached it";
    Tasks().BattleRecord(true);
    EXPECT_TRUE(popupText().ends_with("task_1101_text")) << "the first of those that go on";
    Tasks().BattleRecord(false); // a loss only counts for tasks that ask for any match
    Tasks().BattleRecord(false);
    EXPECT_TRUE(popupText().ends_with("task_9101_text"));
    EXPECT_EQ(popupText(), "") << "the other changes were dropped";

    for (int kill = 0; kill < 2; ++kill) Tasks().KillPreyRecord(136);
    EXPECT_TRUE(popupText().ends_with("task_1102_text"));
    device.runtime->Run(1.1);
    EXPECT_EQ(popup->TaskPopupSliderNum->text, "2/3") << "of the whole hunt";
}

TEST_F(TaskTest, RewardsArePaidAndNotedTogether) {
    Hunt(3);
    auto savedState = [this] {
        Start();
        return ToText(Table<HunterPlayerData>().Where()->HunterDiamond) + " diamonds, " +
               ToText(TaskRow(kHuntTask)->State);
    };
    const std::string oldState = savedState();
    int change = 1;
    for (; IsKilledBefore(change, [] { Tasks().GetTaskAward(kHuntTask); }); ++change)
        EXPECT_EQ(savedState(), oldState) << "killed before change " << change;
    EXPECT_GT(change, 1);
    EXPECT_NE(savedState(), oldState);
}

} // namespace
