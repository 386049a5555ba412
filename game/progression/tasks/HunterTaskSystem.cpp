#include "game/progression/tasks/HunterTaskSystem.h"

#include <algorithm>
#include <set>

#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/player/HuntingTables.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/HunterPlayer.h"
#include "game/progression/ProgressionEvents.h"
#include "game/resources/HUtils.h"
#include "game/time/NetTimeService.h"
#include "game/time/TimeUtil.h"
#include "game/ui/notices/TellOnMainScreen.h"
#include "game/ui/windows/UICommpont.h"

namespace game {

using TaskRules::Change;

namespace {

constexpr int64_t kDay = 86400; // seconds

void Report(const char* event, int taskID) {
    AnalyticsSDKManager::AnalyticsEvent(event, E_AnalyticsType::QarnData,
                                        {{"taskname", std::to_string(taskID)}});
}

// Returns the score on the ground, or the total score for 0.
int ScoreOn(int ground) {
    if (ground == 0) return Table<HunterPlayerData>().Where()->HunterScore;
    auto score =
        Table<HunterPlayerChapterData>().Where([=](const auto& row) { return row.ChapterID == ground; });
    return score ? score->Score : 0;
}

// Returns whether a player gets the task when their newest ground is `ground`.
bool BelongsToGround(int ground, const HunterTask& task) {
    return task.DefaultShow == 1 || task.TaskTour == ground;
}

std::shared_ptr<HunterPlayerTaskData> RowFor(const HunterTask& task) {
    auto row = std::make_shared<HunterPlayerTaskData>(TaskRules::Begin(task));
    if (task.TaskType == static_cast<int>(HunterTaskType::GetScore)) // scores of earlier hunts count, too
        TaskRules::SetScore(*row, task, ScoreOn(TaskRules::GoalOf(task).what));
    return row;
}

struct Award {
    int what = 0, count = 0;
};

Award AwardOf(const HunterTask& task) {
    std::vector<std::string_view> award = Util::Split(task.TaskAward, '_');
    return award.size() < 2 ? Award() : Award{Util::ToInt(award[0]), Util::ToInt(award[1])};
}

void Pay(const HunterTask& task) {
    const auto [what, count] = AwardOf(task);
    auto& rows = Table<HunterPlayerData>();
    if (!HunterPlayer::hunterPlayer) { // `HunterPlayer` doesn't exist yet while the game starts
        if (what == HunterPlayer::Diamond)
            rows.Update(nullptr, "HunterDiamond", rows.Where()->HunterDiamond + count);
        if (what == HunterPlayer::Gold) {
            const int64_t gained = int64_t{rows.Where()->AccumulativeGold} + count;
            rows.UpdateAll(nullptr, {"HunterCurrency", "AccumulativeGold"},
                           {rows.Where()->HunterCurrency + count,
                            static_cast<int32_t>(std::min<int64_t>(gained, INT32_MAX))});
        }
        return;
    }
    if (what == HunterPlayer::Diamond) HunterPlayer::hunterPlayer->UpdateHunterDiamond(count);
    if (what == HunterPlayer::Gold) HunterPlayer::hunterPlayer->UpdateHunterCurrency(count);
}

} // namespace

HunterTaskSystem::HunterTaskSystem() : HunterPlayerTaskDatas(Table<HunterPlayerTaskData>().tableList()) {
    if (HunterPlayerTaskDatas.empty()) ReplaceTasks(Table<HunterPlayerData>().Where()->CurLockChapter);
    AddNewTasks();
    ShowTasks();
    // Uses the server's time: if the device's clock is a day off, the daily tasks would restart at each
    // start. The device's clock is only used while the server can't be reached or is slow.
    NetTimeService& server = NetTimeService::Instance();
    server.RegSuccessNotify([this](const std::string&) { CheckTaskRefresh(); });
    server.GetNetTime({}, [this](const std::string&) {
        constexpr int64_t kPatience = 15; // seconds; the server is asked five times
        if (HUtils::isNetworking())
            day_.Set(Deadline::Now() + kPatience, [this] { CheckTaskRefresh(); });
        else
            CheckTaskRefresh();
    });
}

// ---- What happened ----

void HunterTaskSystem::Record(HunterTaskType type, const Rule& rule) {
    std::vector<std::shared_ptr<HunterPlayerTaskData>> changed;
    for (const auto& row : HunterPlayerTaskDatas) {
        auto task = Row<HunterTask>(row->TaskID);
        if (row->Type != static_cast<int>(type) || !task) continue;
        const int before = GetTaskPros(*row);
        const Change change = rule(*row, *task);
        if (change == Change::None) continue;
        changed.push_back(row);
        if (change == Change::Reached) {
            GameDebug::Log(FormatText("触发任务打点: {0}", task->ID));
            Report("task_accomplish", task->ID);
        }
        if (change != Change::Silent) AddNews(task, before, GetTaskPros(*row), change == Change::Reached);
    }
    if (changed.empty()) return;
    InTransaction([&] {
        for (const auto& row : changed) Table<HunterPlayerTaskData>().Update(row);
    });
}

void HunterTaskSystem::BattleRecord(bool isWin) {
    Record(HunterTaskType::Battle,
           [=](auto& row, auto& task) { return TaskRules::CountOne(row, task, isWin ? 1 : 0); });
}
void HunterTaskSystem::KillPreyRecord(int preyID) {
    Record(HunterTaskType::KillPrey,
           [=](auto& row, auto& task) { return TaskRules::CountOne(row, task, preyID); });
}
void HunterTaskSystem::SpecialKillRecord(int kind) {
    Record(HunterTaskType::SpecialKill,
           [=](auto& row, auto& task) { return TaskRules::CountOne(row, task, kind); });
}
void HunterTaskSystem::OpenChestRecord(int grade) {
    std::erase_if(news_, [](const News& news) { // after opening a chest, only chest tasks are shown
        return news.task->TaskType != static_cast<int>(HunterTaskType::Chest);
    });
    Record(HunterTaskType::Chest,
           [=](auto& row, auto& task) { return TaskRules::CountOne(row, task, grade); });
}
void HunterTaskSystem::GetScoreRecord(int score) {
    GetScoreInCharpterRecord(score, 0);
}
void HunterTaskSystem::GetScoreInCharpterRecord(int score, int ground) {
    Record(HunterTaskType::GetScore, [=](auto& row, auto& task) {
        return TaskRules::GoalOf(task).what == ground ? TaskRules::SetScore(row, task, score) : Change::None;
    });
}
void HunterTaskSystem::WinningStreakRecord(int streak) {
    Record(HunterTaskType::WinningStreak,
           [=](auto& row, auto& task) { return TaskRules::CountWin(row, task, streak); });
}

// ---- The popup after a hunt or a chest ----

void HunterTaskSystem::AddNews(const std::shared_ptr<HunterTask>& task, int before, int count, bool reached) {
    if (task->TaskTab == TaskRules::AchieVement) return;
    auto news = std::ranges::find(news_, task, &News::task);
    if (news == news_.end()) news = news_.insert(news, {.task = task, .before = before});
    news->count = count;
    news->isReached |= reached;
}

void HunterTaskSystem::CheckShowPopup() {
    auto first = std::ranges::min_element(
        news_, {}, [](const News& news) { return std::pair(!news.isReached, news.task->ID); });
    Ref<UICommpont> root = UICommpont::Instance();
    if (first != news_.end() && root)
        root->ShowHunterTaskPopup({.name = first->task->TaskName,
                                   .now = first->count,
                                   .target = TaskRules::GoalOf(*first->task).target,
                                   .before = first->before,
                                   .task = first->task->ID});
    news_.clear();
}

// ---- Collecting ----

std::map<int, int> HunterTaskSystem::GetTaskRedPoint() const {
    std::map<int, int> tabs;
    for (const auto& row : HunterPlayerTaskDatas)
        if (row->State == TaskRules::Reached) ++tabs[row->TaskTab];
    return tabs;
}

bool HunterTaskSystem::GetTaskAward(int taskID) {
    auto row = Table<HunterPlayerTaskData>().Where([=](const HunterPlayerTaskData& row) {
        return row.TaskID == taskID && row.State == TaskRules::Reached;
    });
    auto task = Row<HunterTask>(taskID);
    if (!row || !task) return false;
    auto next = Row<HunterTask>(task->NextTask);
    InTransaction([&] {
        Pay(*task);
        TaskRules::MoveToNext(*row, *task, next.get(), next ? ScoreOn(TaskRules::GoalOf(*next).what) : 0);
        Table<HunterPlayerTaskData>().Update(row);
    });
    if (next) std::ranges::replace(CurShowTask, task, next);
    Report("task_rewardcollect", taskID);
    return true;
}

// ---- A new day ----

int64_t HunterTaskSystem::SecondsToNextDay() const {
    return TaskRules::NextDay(TimeUtil::GetServerTimeNow()) - Deadline::Now();
}
int64_t HunterTaskSystem::SecondsToNextWeek() const {
    return TaskRules::NextWeek(TimeUtil::GetServerTimeNow()) - Deadline::Now();
}

void HunterTaskSystem::CheckTaskRefresh() {
    auto player = Table<HunterPlayerData>().Where();
    if (!player) return; // the account was deleted, and the game is about to end
    const int64_t now = Deadline::Now();
    const DateTime local = TimeUtil::GetServerTimeNow();
    const int64_t day = TaskRules::NextDay(local), week = TaskRules::NextWeek(local);
    const int64_t daily = player->HunterDailyTaskRefreshTime, weekly = player->HunterWeekTaskRefreshTime;
    const bool isNewDay = daily != 0 && (now >= daily || now >= weekly);
    // A stored time that is later than the next midnight or Monday was set while the clock was wrong, and is
    // replaced. Until the server has sent its time, one more day or week is allowed, because the device's
    // clock may be behind.
    const int64_t doubt = TimeUtil::IsSync() ? 0 : kDay;
    if (daily == 0 || isNewDay || daily > day + doubt || weekly > week + 7 * doubt)
        InTransaction([&] {
            if (isNewDay) RefreshTask(now >= weekly);
            Table<HunterPlayerData>().UpdateAll(
                nullptr, {"HunterDailyTaskRefreshTime", "HunterWeekTaskRefreshTime"}, {day, week});
        });
    day_.Set(player->HunterDailyTaskRefreshTime, [this] { CheckTaskRefresh(); });
    week_.Set(player->HunterWeekTaskRefreshTime, [this] { CheckTaskRefresh(); });
    if (isNewDay) EventCenter::Dispatch(ConstKey::Event_RefreshHunterTask);
}

void HunterTaskSystem::TestRefreshTask() {
    RefreshTask(true);
    EventCenter::Dispatch(ConstKey::Event_RefreshHunterTask);
}

void HunterTaskSystem::RefreshTask(bool isAll) {
    news_.clear(); // otherwise, a hunt that lasts past midnight would report old tasks
    // The table lists a ground's own tasks before those for all grounds. So the first row tells for which
    // ground the player got their tasks.
    const int ground = Table<HunterPlayerData>().Where()->CurLockChapter;
    auto first = HunterPlayerTaskDatas.empty() ? nullptr : Row<HunterTask>(HunterPlayerTaskDatas[0]->TaskID);
    if (!first || first->TaskTour < ground) return ReplaceTasks(ground);
    InTransaction([&] {
        for (const auto& row : HunterPlayerTaskDatas) {
            if (row->TaskTab != TaskRules::Daily && !(isAll && row->TaskTab == TaskRules::Week)) continue;
            TaskRules::Restart(*row);
            Table<HunterPlayerTaskData>().Update(row);
        }
    });
}

void HunterTaskSystem::ReplaceTasks(int ground) {
    std::vector<std::shared_ptr<HunterPlayerTaskData>> rows;
    for (const auto& task : Table<HunterTask>().tableList())
        if (BelongsToGround(ground, *task)) rows.push_back(RowFor(*task));
    std::map<int, int> paid;
    InTransaction([&] {
        // Pays for completed tasks whose rewards the player hasn't collected.
        for (const auto& row : HunterPlayerTaskDatas)
            if (auto task = Row<HunterTask>(row->TaskID); task && row->State == TaskRules::Reached) {
                Pay(*task);
                paid[AwardOf(*task).what] += AwardOf(*task).count;
            }
        Table<HunterPlayerTaskData>().DeleteAll();
        Table<HunterPlayerTaskData>().InsertAll(rows);
    });
    ShowTasks();
    if (!paid.empty())
        TellOnMainScreen([gold = paid[HunterPlayer::Gold], diamonds = paid[HunterPlayer::Diamond]] {
            return Words("task_paid") + SumLine("hunt_141", gold) + SumLine("hunt_142", diamonds);
        });
}

// Adds tasks that are new in this version of the game. Tasks form chains (`NextTask`): a player who has
// finished a chain continues with the tasks that were appended to it. Also adds new chains for the player's
// ground.
void HunterTaskSystem::AddNewTasks() {
    auto& held = HunterPlayerTaskDatas;
    auto first = held.empty() ? nullptr : Row<HunterTask>(held[0]->TaskID);
    if (!first) return;
    std::set<int> taken;
    InTransaction([&] {
        for (const auto& row : held) {
            taken.insert(row->TaskID);
            auto task = Row<HunterTask>(row->TaskID);
            auto next = task ? Row<HunterTask>(task->NextTask) : nullptr;
            if (row->State != TaskRules::Closed || !next) continue;
            TaskRules::MoveToNext(*row, *task, next.get(), ScoreOn(TaskRules::GoalOf(*next).what));
            Table<HunterPlayerTaskData>().Update(row);
        }
        std::vector<std::shared_ptr<HunterPlayerTaskData>> added;
        for (const auto& task : Table<HunterTask>().tableList()) {
            if (!BelongsToGround(first->TaskTour, *task)) continue;
            auto step = task;
            while (step && !taken.contains(step->ID)) step = Row<HunterTask>(step->NextTask);
            if (!step) added.push_back(RowFor(*task));
        }
        if (!added.empty()) Table<HunterPlayerTaskData>().InsertAll(added);
    });
}

void HunterTaskSystem::ShowTasks() {
    CurShowTask.clear();
    for (const auto& row : HunterPlayerTaskDatas) {
        auto task = Row<HunterTask>(row->TaskID);
        if (task && std::ranges::find(CurShowTask, task) == CurShowTask.end()) CurShowTask.push_back(task);
    }
}

} // namespace game
