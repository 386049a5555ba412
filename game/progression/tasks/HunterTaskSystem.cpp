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

void ReportTaskEvent(const char* eventName, int taskID) {
    AnalyticsSDKManager::AnalyticsEvent(eventName, E_AnalyticsType::QarnData,
                                        {{"taskname", std::to_string(taskID)}});
}

// Returns the score on the ground, or the total score for 0.
int ScoreOnGround(int groundId) {
    if (groundId == 0) return Table<HunterPlayerData>().Where()->HunterScore;
    auto scoreRow =
        Table<HunterPlayerChapterData>().Where([=](const auto& row) { return row.ChapterID == groundId; });
    return scoreRow ? scoreRow->Score : 0;
}

// Returns whether a player gets the task when this is their newest ground.
bool BelongsToGround(int groundId, const HunterTask& task) {
    return task.DefaultShow == 1 || task.TaskTour == groundId;
}

std::shared_ptr<HunterPlayerTaskData> MakeTaskRow(const HunterTask& task) {
    auto row = std::make_shared<HunterPlayerTaskData>(TaskRules::NewRow(task));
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
    auto& careerTable = Table<HunterPlayerData>();
    if (!HunterPlayer::hunterPlayer) { // `HunterPlayer` doesn't exist yet while the game starts
        if (currency == HunterPlayer::Diamond)
            careerTable.Update(nullptr, "HunterDiamond", careerTable.Where()->HunterDiamond + count);
        if (currency == HunterPlayer::Gold) {
            const int64_t totalGold = int64_t{careerTable.Where()->AccumulativeGold} + count;
            careerTable.UpdateAll(nullptr, {"HunterCurrency", "AccumulativeGold"},
                                  {careerTable.Where()->HunterCurrency + count,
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
            dailyRefresh_.Set(Deadline::Now() + kMaxWait, [this] { CheckTaskRefresh(); });
        else
            CheckTaskRefresh();
    });
}

// ---- What happened ----

void HunterTaskSystem::RecordProgress(HunterTaskType type, const UpdateRow& updateRow) {
    std::vector<std::shared_ptr<HunterPlayerTaskData>> changedRows;
    for (const auto& row : HunterPlayerTaskDatas) {
        auto task = Row<HunterTask>(row->TaskID);
        if (row->Type != static_cast<int>(type) || !task) continue;
        const int oldCount = GetTaskPros(*row);
        const Change change = updateRow(*row, *task);
        if (change == Change::None) continue;
        changedRows.push_back(row);
        if (change == Change::Reached) {
            GameDebug::Log(FormatText("触发任务打点: {0}", task->ID));
            ReportTaskEvent("task_accomplish", task->ID);
        }
        if (change != Change::Silent)
            AddChangedTask(task, oldCount, GetTaskPros(*row), change == Change::Reached);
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
    // After opening a chest, only chest tasks are shown.
    std::erase_if(changedTasks_, [](const ChangedTask& changedTask) {
        return changedTask.task->TaskType != static_cast<int>(HunterTaskType::Chest);
    });
    RecordProgress(HunterTaskType::Chest,
                   [=](auto& row, auto& task) { return TaskRules::CountOne(row, task, grade); });
}
void HunterTaskSystem::GetScoreRecord(int score) {
    GetScoreInCharpterRecord(score, 0);
}
void HunterTaskSystem::GetScoreInCharpterRecord(int score, int groundId) {
    RecordProgress(HunterTaskType::GetScore, [=](auto& row, auto& task) {
        return TaskRules::GoalOf(task).subject == groundId ? TaskRules::SetScore(row, task, score)
                                                           : Change::None;
    });
}
void HunterTaskSystem::WinningStreakRecord(int streak) {
    RecordProgress(HunterTaskType::WinningStreak,
                   [=](auto& row, auto& task) { return TaskRules::CountWin(row, task, streak); });
}

// ---- The popup after a hunt or a chest ----

void HunterTaskSystem::AddChangedTask(const std::shared_ptr<HunterTask>& task, int oldCount, int count,
                                      bool isComplete) {
    if (task->TaskTab == TaskRules::AchieVement) return;
    auto changedTask = std::ranges::find(changedTasks_, task, &ChangedTask::task);
    if (changedTask == changedTasks_.end())
        changedTask = changedTasks_.insert(changedTask, {.task = task, .oldCount = oldCount});
    changedTask->count = count;
    changedTask->isComplete |= isComplete;
}

void HunterTaskSystem::CheckShowPopup() {
    auto taskToShow = std::ranges::min_element(changedTasks_, {}, [](const ChangedTask& changedTask) {
        return std::pair(!changedTask.isComplete, changedTask.task->ID);
    });
    Ref<UICommpont> uiRoot = UICommpont::Instance();
    if (taskToShow != changedTasks_.end() && uiRoot)
        uiRoot->ShowHunterTaskPopup({.name = taskToShow->task->TaskName,
                                     .now = taskToShow->count,
                                     .target = TaskRules::GoalOf(*taskToShow->task).target,
                                     .before = taskToShow->oldCount,
                                     .task = taskToShow->task->ID});
    changedTasks_.clear();
}

// ---- Collecting ----

std::map<int, int> HunterTaskSystem::GetTaskRedPoint() const {
    std::map<int, int> countsByTab;
    for (const auto& row : HunterPlayerTaskDatas)
        if (row->State == TaskRules::Reached) ++countsByTab[row->TaskTab];
    return countsByTab;
}

bool HunterTaskSystem::GetTaskAward(int taskID) {
    auto playerTask = Table<HunterPlayerTaskData>().Where([=](const HunterPlayerTaskData& row) {
        return row.TaskID == taskID && row.State == TaskRules::Reached;
    });
    auto task = Row<HunterTask>(taskID);
    if (!playerTask || !task) return false;
    auto nextTask = Row<HunterTask>(task->NextTask);
    InTransaction([&] {
        PayAward(*task);
        TaskRules::MoveToNext(*playerTask, *task, nextTask.get(),
                              nextTask ? ScoreOnGround(TaskRules::GoalOf(*nextTask).subject) : 0);
        Table<HunterPlayerTaskData>().Update(playerTask);
    });
    if (nextTask) std::ranges::replace(CurShowTask, task, nextTask);
    ReportTaskEvent("task_rewardcollect", taskID);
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
    const int64_t dailyRefreshTime = careerRow->HunterDailyTaskRefreshTime,
                  weeklyRefreshTime = careerRow->HunterWeekTaskRefreshTime;
    const bool isNewDay = dailyRefreshTime != 0 && (now >= dailyRefreshTime || now >= weeklyRefreshTime);
    // A stored time that is later than the next midnight or Monday was set while the clock was wrong, and is
    // replaced. Until the server has sent its time, one more day or week is allowed, because the device's
    // clock may be behind.
    const int64_t tolerance = TimeUtil::IsSync() ? 0 : kDay;
    if (dailyRefreshTime == 0 || isNewDay || dailyRefreshTime > nextDay + tolerance ||
        weeklyRefreshTime > nextWeek + 7 * tolerance)
        InTransaction([&] {
            if (isNewDay) RefreshTask(now >= weeklyRefreshTime);
            Table<HunterPlayerData>().UpdateAll(
                nullptr, {"HunterDailyTaskRefreshTime", "HunterWeekTaskRefreshTime"}, {nextDay, nextWeek});
        });
    dailyRefresh_.Set(careerRow->HunterDailyTaskRefreshTime, [this] { CheckTaskRefresh(); });
    weeklyRefresh_.Set(careerRow->HunterWeekTaskRefreshTime, [this] { CheckTaskRefresh(); });
    if (isNewDay) EventCenter::Dispatch(ConstKey::Event_RefreshHunterTask);
}

void HunterTaskSystem::TestRefreshTask() {
    RefreshTask(true);
    EventCenter::Dispatch(ConstKey::Event_RefreshHunterTask);
}

void HunterTaskSystem::RefreshTask(bool includesWeekly) {
    changedTasks_.clear(); // otherwise, a hunt that lasts past midnight would report old tasks
    // The table lists a ground's own tasks before those for all grounds. So the first row tells for which
    // ground the player got their tasks.
    const int newestGroundId = Table<HunterPlayerData>().Where()->CurLockChapter;
    auto firstTask =
        HunterPlayerTaskDatas.empty() ? nullptr : Row<HunterTask>(HunterPlayerTaskDatas[0]->TaskID);
    if (!firstTask || firstTask->TaskTour < newestGroundId) return ReplaceTasks(newestGroundId);
    InTransaction([&] {
        for (const auto& row : HunterPlayerTaskDatas) {
            if (row->TaskTab != TaskRules::Daily && !(includesWeekly && row->TaskTab == TaskRules::Week))
                continue;
            TaskRules::Restart(*row);
            Table<HunterPlayerTaskData>().Update(row);
        }
    });
}

void HunterTaskSystem::ReplaceTasks(int groundId) {
    std::vector<std::shared_ptr<HunterPlayerTaskData>> newRows;
    for (const auto& task : Table<HunterTask>().tableList())
        if (BelongsToGround(groundId, *task)) newRows.push_back(MakeTaskRow(*task));
    std::map<int, int> paidByCurrency;
    InTransaction([&] {
        // Pays for completed tasks whose rewards the player hasn't collected.
        for (const auto& row : HunterPlayerTaskDatas)
            if (auto task = Row<HunterTask>(row->TaskID); task && row->State == TaskRules::Reached) {
                PayAward(*task);
                paidByCurrency[ReadAward(*task).currency] += ReadAward(*task).count;
            }
        Table<HunterPlayerTaskData>().DeleteAll();
        Table<HunterPlayerTaskData>().InsertAll(newRows);
    });
    UpdateShownTasks();
    if (!paidByCurrency.empty())
        TellOnMainScreen(
            [gold = paidByCurrency[HunterPlayer::Gold], diamonds = paidByCurrency[HunterPlayer::Diamond]] {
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
