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

void ReportTask(const char* event, int taskID) {
    AnalyticsSDKManager::AnalyticsEvent(event, E_AnalyticsType::QarnData,
                                        {{"taskname", std::to_string(taskID)}});
}

// Returns the score on the ground, or the total score for 0.
int ScoreOnGround(int ground) {
    if (ground == 0) return Table<HunterPlayerData>().Where()->HunterScore;
    auto scoreRow =
        Table<HunterPlayerChapterData>().Where([=](const auto& row) { return row.ChapterID == ground; });
    return scoreRow ? scoreRow->Score : 0;
}

// Returns whether a player gets the task when their newest ground is `ground`.
bool BelongsToGround(int ground, const HunterTask& task) {
    return task.DefaultShow == 1 || task.TaskTour == ground;
}

std::shared_ptr<HunterPlayerTaskData> MakeTaskRow(const HunterTask& task) {
    auto row = std::make_shared<HunterPlayerTaskData>(TaskRules::Begin(task));
    if (task.TaskType == static_cast<int>(HunterTaskType::GetScore)) // scores of earlier hunts count, too
        TaskRules::SetScore(*row, task, ScoreOnGround(TaskRules::GoalOf(task).subject));
    return row;
}

struct Award {
    int currency = 0, count = 0;
};

Award ReadAward(const HunterTask& task) {
    std::vector<std::string_view> currencyAndCount = Util::Split(task.TaskAward, '_');
    return currencyAndCount.size() < 2
               ? Award()
               : Award{Util::ToInt(currencyAndCount[0]), Util::ToInt(currencyAndCount[1])};
}

void PayAward(const HunterTask& task) {
    const auto [currency, count] = ReadAward(task);
    auto& table = Table<HunterPlayerData>();
    if (!HunterPlayer::hunterPlayer) { // `HunterPlayer` doesn't exist yet while the game starts
        if (currency == HunterPlayer::Diamond)
            table.Update(nullptr, "HunterDiamond", table.Where()->HunterDiamond + count);
        if (currency == HunterPlayer::Gold) {
            const int64_t totalGold = int64_t{table.Where()->AccumulativeGold} + count;
            table.UpdateAll(nullptr, {"HunterCurrency", "AccumulativeGold"},
                            {table.Where()->HunterCurrency + count,
                             static_cast<int32_t>(std::min<int64_t>(totalGold, INT32_MAX))});
        }
        return;
    }
    if (currency == HunterPlayer::Diamond) HunterPlayer::hunterPlayer->UpdateHunterDiamond(count);
    if (currency == HunterPlayer::Gold) HunterPlayer::hunterPlayer->UpdateHunterCurrency(count);
}

} // namespace

HunterTaskSystem::HunterTaskSystem() : HunterPlayerTaskDatas(Table<HunterPlayerTaskData>().tableList()) {
    if (HunterPlayerTaskDatas.empty()) ReplaceTasks(Table<HunterPlayerData>().Where()->CurLockChapter);
    AddNewTasks();
    UpdateShownTasks();
    // Uses the server's time: if the device's clock is a day off, the daily tasks would restart at each
    // start. The device's clock is only used while the server can't be reached or is slow.
    NetTimeService& netTime = NetTimeService::Instance();
    netTime.RegSuccessNotify([this](const std::string&) { CheckTaskRefresh(); });
    netTime.GetNetTime({}, [this](const std::string&) {
        constexpr int64_t kMaxWait = 15; // seconds; the server is asked five times
        if (HUtils::isNetworking())
            nextDay_.Set(Deadline::Now() + kMaxWait, [this] { CheckTaskRefresh(); });
        else
            CheckTaskRefresh();
    });
}

// ---- What happened ----

void HunterTaskSystem::RecordProgress(HunterTaskType type, const Rule& rule) {
    std::vector<std::shared_ptr<HunterPlayerTaskData>> changedRows;
    for (const auto& row : HunterPlayerTaskDatas) {
        auto task = Row<HunterTask>(row->TaskID);
        if (row->Type != static_cast<int>(type) || !task) continue;
        const int oldCount = GetTaskPros(*row);
        const Change change = rule(*row, *task);
        if (change == Change::None) continue;
        changedRows.push_back(row);
        if (change == Change::Reached) {
            GameDebug::Log(FormatText("触发任务打点: {0}", task->ID));
            ReportTask("task_accomplish", task->ID);
        }
        if (change != Change::Silent) AddNews(task, oldCount, GetTaskPros(*row), change == Change::Reached);
    }
    if (changedRows.empty()) return;
    InTransaction([&] {
        for (const auto& row : changedRows) Table<HunterPlayerTaskData>().Update(row);
    });
}

void HunterTaskSystem::BattleRecord(bool isWin) {
    RecordProgress(HunterTaskType::Battle,
                   [=](auto& row, auto& task) { return TaskRules::CountOne(row, task, isWin ? 1 : 0); });
}
void HunterTaskSystem::KillPreyRecord(int preyID) {
    RecordProgress(HunterTaskType::KillPrey,
                   [=](auto& row, auto& task) { return TaskRules::CountOne(row, task, preyID); });
}
void HunterTaskSystem::SpecialKillRecord(int killKind) {
    RecordProgress(HunterTaskType::SpecialKill,
                   [=](auto& row, auto& task) { return TaskRules::CountOne(row, task, killKind); });
}
void HunterTaskSystem::OpenChestRecord(int grade) {
    std::erase_if(news_, [](const News& news) { // after opening a chest, only chest tasks are shown
        return news.task->TaskType != static_cast<int>(HunterTaskType::Chest);
    });
    RecordProgress(HunterTaskType::Chest,
                   [=](auto& row, auto& task) { return TaskRules::CountOne(row, task, grade); });
}
void HunterTaskSystem::GetScoreRecord(int score) {
    GetScoreInCharpterRecord(score, 0);
}
void HunterTaskSystem::GetScoreInCharpterRecord(int score, int ground) {
    RecordProgress(HunterTaskType::GetScore, [=](auto& row, auto& task) {
        return TaskRules::GoalOf(task).subject == ground ? TaskRules::SetScore(row, task, score)
                                                         : Change::None;
    });
}
void HunterTaskSystem::WinningStreakRecord(int streak) {
    RecordProgress(HunterTaskType::WinningStreak,
                   [=](auto& row, auto& task) { return TaskRules::CountWin(row, task, streak); });
}

// ---- The popup after a hunt or a chest ----

void HunterTaskSystem::AddNews(const std::shared_ptr<HunterTask>& task, int oldCount, int count,
                               bool isReached) {
    if (task->TaskTab == TaskRules::AchieVement) return;
    auto news = std::ranges::find(news_, task, &News::task);
    if (news == news_.end()) news = news_.insert(news, {.task = task, .oldCount = oldCount});
    news->count = count;
    news->isReached |= isReached;
}

void HunterTaskSystem::CheckShowPopup() {
    auto mostImportant = std::ranges::min_element(
        news_, {}, [](const News& news) { return std::pair(!news.isReached, news.task->ID); });
    Ref<UICommpont> root = UICommpont::Instance();
    if (mostImportant != news_.end() && root)
        root->ShowHunterTaskPopup({.name = mostImportant->task->TaskName,
                                   .now = mostImportant->count,
                                   .target = TaskRules::GoalOf(*mostImportant->task).target,
                                   .before = mostImportant->oldCount,
                                   .task = mostImportant->task->ID});
    news_.clear();
}

// ---- Collecting ----

std::map<int, int> HunterTaskSystem::GetTaskRedPoint() const {
    std::map<int, int> countsByTab;
    for (const auto& row : HunterPlayerTaskDatas)
        if (row->State == TaskRules::Reached) ++countsByTab[row->TaskTab];
    return countsByTab;
}

bool HunterTaskSystem::GetTaskAward(int taskID) {
    auto row = Table<HunterPlayerTaskData>().Where([=](const HunterPlayerTaskData& row) {
        return row.TaskID == taskID && row.State == TaskRules::Reached;
    });
    auto task = Row<HunterTask>(taskID);
    if (!row || !task) return false;
    auto nextTask = Row<HunterTask>(task->NextTask);
    InTransaction([&] {
        PayAward(*task);
        TaskRules::MoveToNext(*row, *task, nextTask.get(),
                              nextTask ? ScoreOnGround(TaskRules::GoalOf(*nextTask).subject) : 0);
        Table<HunterPlayerTaskData>().Update(row);
    });
    if (nextTask) std::ranges::replace(CurShowTask, task, nextTask);
    ReportTask("task_rewardcollect", taskID);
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
    auto careerRow = Table<HunterPlayerData>().Where();
    if (!careerRow) return; // the account was deleted, and the game is about to end
    const int64_t now = Deadline::Now();
    const DateTime localTime = TimeUtil::GetServerTimeNow();
    const int64_t nextDay = TaskRules::NextDay(localTime), nextWeek = TaskRules::NextWeek(localTime);
    const int64_t dailyRefresh = careerRow->HunterDailyTaskRefreshTime,
                  weeklyRefresh = careerRow->HunterWeekTaskRefreshTime;
    const bool isNewDay = dailyRefresh != 0 && (now >= dailyRefresh || now >= weeklyRefresh);
    // A stored time that is later than the next midnight or Monday was set while the clock was wrong, and is
    // replaced. Until the server has sent its time, one more day or week is allowed, because the device's
    // clock may be behind.
    const int64_t tolerance = TimeUtil::IsSync() ? 0 : kDay;
    if (dailyRefresh == 0 || isNewDay || dailyRefresh > nextDay + tolerance ||
        weeklyRefresh > nextWeek + 7 * tolerance)
        InTransaction([&] {
            if (isNewDay) RefreshTask(now >= weeklyRefresh);
            Table<HunterPlayerData>().UpdateAll(
                nullptr, {"HunterDailyTaskRefreshTime", "HunterWeekTaskRefreshTime"}, {nextDay, nextWeek});
        });
    nextDay_.Set(careerRow->HunterDailyTaskRefreshTime, [this] { CheckTaskRefresh(); });
    nextWeek_.Set(careerRow->HunterWeekTaskRefreshTime, [this] { CheckTaskRefresh(); });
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
    auto firstTask =
        HunterPlayerTaskDatas.empty() ? nullptr : Row<HunterTask>(HunterPlayerTaskDatas[0]->TaskID);
    if (!firstTask || firstTask->TaskTour < ground) return ReplaceTasks(ground);
    InTransaction([&] {
        for (const auto& row : HunterPlayerTaskDatas) {
            if (row->TaskTab != TaskRules::Daily && !(isAll && row->TaskTab == TaskRules::Week)) continue;
            TaskRules::Restart(*row);
            Table<HunterPlayerTaskData>().Update(row);
        }
    });
}

void HunterTaskSystem::ReplaceTasks(int ground) {
    std::vector<std::shared_ptr<HunterPlayerTaskData>> newRows;
    for (const auto& task : Table<HunterTask>().tableList())
        if (BelongsToGround(ground, *task)) newRows.push_back(MakeTaskRow(*task));
    std::map<int, int> paidAwards;
    InTransaction([&] {
        // Pays for completed tasks whose rewards the player hasn't collected.
        for (const auto& row : HunterPlayerTaskDatas)
            if (auto task = Row<HunterTask>(row->TaskID); task && row->State == TaskRules::Reached) {
                PayAward(*task);
                paidAwards[ReadAward(*task).currency] += ReadAward(*task).count;
            }
        Table<HunterPlayerTaskData>().DeleteAll();
        Table<HunterPlayerTaskData>().InsertAll(newRows);
    });
    UpdateShownTasks();
    if (!paidAwards.empty())
        TellOnMainScreen(
            [gold = paidAwards[HunterPlayer::Gold], diamonds = paidAwards[HunterPlayer::Diamond]] {
                return Words("task_paid") + SumLine("hunt_141", gold) + SumLine("hunt_142", diamonds);
            });
}

// Adds tasks that are new in this version of the game. Tasks form chains (`NextTask`): a player who has
// finished a chain continues with the tasks that were appended to it. Also adds new chains for the player's
// ground.
void HunterTaskSystem::AddNewTasks() {
    auto& playerTasks = HunterPlayerTaskDatas;
    auto firstTask = playerTasks.empty() ? nullptr : Row<HunterTask>(playerTasks[0]->TaskID);
    if (!firstTask) return;
    std::set<int> playerTaskIds;
    InTransaction([&] {
        for (const auto& row : playerTasks) {
            playerTaskIds.insert(row->TaskID);
            auto task = Row<HunterTask>(row->TaskID);
            auto nextTask = task ? Row<HunterTask>(task->NextTask) : nullptr;
            if (row->State != TaskRules::Closed || !nextTask) continue;
            TaskRules::MoveToNext(*row, *task, nextTask.get(),
                                  ScoreOnGround(TaskRules::GoalOf(*nextTask).subject));
            Table<HunterPlayerTaskData>().Update(row);
        }
        std::vector<std::shared_ptr<HunterPlayerTaskData>> newRows;
        for (const auto& task : Table<HunterTask>().tableList()) {
            if (!BelongsToGround(firstTask->TaskTour, *task)) continue;
            auto chainTask = task;
            while (chainTask && !playerTaskIds.contains(chainTask->ID))
                chainTask = Row<HunterTask>(chainTask->NextTask);
            if (!chainTask) newRows.push_back(MakeTaskRow(*task));
        }
        if (!newRows.empty()) Table<HunterPlayerTaskData>().InsertAll(newRows);
    });
}

void HunterTaskSystem::UpdateShownTasks() {
    CurShowTask.clear();
    for (const auto& row : HunterPlayerTaskDatas) {
        auto task = Row<HunterTask>(row->TaskID);
        if (task && std::ranges::find(CurShowTask, task) == CurShowTask.end()) CurShowTask.push_back(task);
    }
}

} // namespace game
