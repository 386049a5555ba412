// Lists the daily, weekly and career tasks with the player's progress, and pays the prizes.

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "engine/services/Settings.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/controls/Slider.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/screens/ScreenEvents.h"
#include "game/time/TimeUtil.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/FlyingCoins.h"
#include "game/ui/widgets/ListRows.h"
#include "game/ui/widgets/MoneyCount.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

// A task and the player's progress in it.
struct HunterTaskInfo {
    std::shared_ptr<HunterTask> task;
    std::shared_ptr<HunterPlayerTaskData> progress;
};

class HunterTaskItem : public Component {
  public:
    Ref<Text> Name, Des, SliderNum, Award;
    Ref<Image> TaskImage, ItemBG, ItemOutlein, SliderImage, GoldIcon, DiamondIcon;
    Ref<Slider> Slider;
    Ref<SceneObject> Lock, Unlock, GetAwardBtn, Running;
    Color UnlockColor, UnlockOutlineColor, LockColor, LockOutlineColor, GetSliderColor, NotGetSliderColor;

    void Show(const HunterTaskInfo& taskInfo) {
        const HunterTask& task = *taskInfo.task;
        const int taskState = taskInfo.progress->State;
        curID = task.ID;
        Name->text = Words(task.TaskName);
        Des->text = Words(task.TaskDes);
        ShowPicture(TaskImage, kTaskPictures.Of(task.icon));

        const std::vector<std::string_view> awardParts = Util::Split(task.TaskAward, '_');
        isPrizeGold = Util::ToInt(awardParts[0]) == HunterPlayer::Gold;
        GoldIcon->object->SetActive(isPrizeGold);
        DiamondIcon->object->SetActive(!isPrizeGold);
        Award->text = awardParts.size() > 1 ? Grouped(Util::ToInt(awardParts[1])) : "";

        const bool isClosed = taskState == TaskRules::Closed, isComplete = taskState == TaskRules::Reached;
        Lock->SetActive(isClosed);
        Unlock->SetActive(!isClosed);
        GetAwardBtn->SetActive(isComplete);
        Running->SetActive(taskState == TaskRules::Running);
        ItemBG->color = isClosed ? LockColor : UnlockColor;
        ItemOutlein->color = isClosed ? LockOutlineColor : UnlockOutlineColor;
        SliderImage->color = taskState == TaskRules::Running ? GetSliderColor : NotGetSliderColor;
        ShowProgress(task, *taskInfo.progress);
    }

    void GetAward() {
        if (!Tasks().GetTaskAward(curID)) return; // the button was tapped twice
        EventCenter::Dispatch(ConstKey::Event_HunterTaskGetAward,
                              Ref<Transform>((isPrizeGold ? GoldIcon : DiamondIcon)->transform));
    }

    REFLECT(HunterTaskItem, Component, Name, Des, SliderNum, Award, TaskImage, ItemBG, ItemOutlein,
            SliderImage, GoldIcon, DiamondIcon, Slider, Lock, Unlock, GetAwardBtn, Running, UnlockColor,
            UnlockOutlineColor, LockColor, LockOutlineColor, GetSliderColor, NotGetSliderColor, GetAward)

  private:
    void ShowProgress(const HunterTask& task, const HunterPlayerTaskData& progress) {
        const int target = TaskRules::GoalOf(task).target;
        int progressCount = Tasks().GetTaskPros(progress);
        // Shows the player's streak, because `progress` counts all wins, and the task needs consecutive ones.
        // Shows at most one win less than the target: even if the streak was long enough when the task began,
        // the player has to win once more.
        if (progress.Type == static_cast<int>(HunterTaskType::WinningStreak) &&
            progress.State == TaskRules::Running)
            progressCount = std::min(HunterPlayer::hunterPlayer->HunterWinningStreak, target - 1);
        SliderNum->text = Grouped(std::min(progressCount, target)) + "/" + Grouped(target);
        Slider->SetValue(target > 0 ? static_cast<float>(progressCount) / static_cast<float>(target) : 1);
    }

    int curID = 0; // of the task
    bool isPrizeGold = true;
};

class TaskTab : public Component {
  public:
    Ref<SceneObject> On, RedDotTips;
    Ref<Text> RedDotTipsText;
    // Time until the tasks start over: on the tab, and on `On`, which covers the tab while it is chosen.
    // Empty for career tasks: they never restart.
    std::vector<Ref<Text>> Time;

    void ShowUnclaimedPrizeCount(int count) {
        RedDotTips->SetActive(count > 0);
        RedDotTipsText->text = std::to_string(count);
    }
    void StartCountdown(int64_t secondsLeft) {
        for (const Ref<Text>& text : Time)
            Countdown::Show(text, Deadline::Now() + secondsLeft, Deadline::By::Server, TimeLeftText);
    }
    static std::string TimeLeftText(int64_t seconds) {
        constexpr int64_t kDaySeconds = 86400;
        const auto secondsAsDouble = static_cast<double>(seconds);
        return seconds < kDaySeconds ? TimeUtil::GetRefreshTime(secondsAsDouble)
                                     : TimeUtil::ToTimeFormat(secondsAsDouble, "hunt_224");
    }
    REFLECT(TaskTab, Component, On, RedDotTips, RedDotTipsText, Time)
};

class HunterTaskUI : public UIViewBase {
  public:
    using E_TaskType = TaskRules::E_TaskType;
    using enum TaskRules::E_TaskType;
    std::vector<Ref<TaskTab>> Tabs;
    Ref<Text> GoldNum, diamondText;
    Ref<HunterTaskItem> Cell;
    Ref<SceneObject> CellParent, Empty;
    Ref<FlyingCoins> EffectParent;
    Ref<SceneObject> Unclaimed; // warns of prizes that expire with this list
    Ref<Text> UnclaimedTime;
    Ref<SceneObject> TestBtn; // for developers: restarts the daily and weekly tasks

    void OnChildStart() override {
        UIViewBase::OnChildStart();
        TestBtn->SetActive(Settings::Int("developer") != 0);
        EventCenter::GetEvent(ConstKey::Event_HunterTaskGetAward)
            ->Register(this, &HunterTaskUI::TaskGetAward);
        EventCenter::GetEvent(ConstKey::Event_RefreshHunterTask)
            ->Register(this, &HunterTaskUI::RefreshHunterTask);
    }
    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        goldDisplay_.Forget(), diamondDisplay_.Forget();
        ShowTab(Daily);
        RefreshHunterTask();
    }
    void OnCloseStart() override {
        UIViewBase::OnCloseStart();
        EffectParent->object->SetActive(false);
    }
    void OnPlayerChanged() override {
        ShowTasks();
        ShowUnclaimedPrizeCounts();
    }
    void OnPhysicalBack() override { UIController::Instance().Back(); }
    void CloseForm() { UIController::Instance().Back(); }

    void DailyClick() { ChooseTab(Daily); }
    void WeekClick() { ChooseTab(Week); }
    void AchieVementClick() { ChooseTab(AchieVement); }
    void TestRefreshTask() { Tasks().TestRefreshTask(); }
    void TipsClick() {
        BlackFlyTipSpawner::Show(Words(curType == AchieVement ? "task_career_info" : "hunt_195"));
    }
    void OpenShopUIDiamonds() { HunterShopSystem::OpenShopSupplementCurrency(NewGiftType::Diamonds, false); }
    void OpenShopUIGolds() { HunterShopSystem::OpenShopSupplementCurrency(NewGiftType::Coins, false); }

    REFLECT(HunterTaskUI, UIViewBase, Tabs, GoldNum, diamondText, Cell, CellParent, Empty, EffectParent,
            Unclaimed, UnclaimedTime, TestBtn, CloseForm, DailyClick, WeekClick, AchieVementClick,
            TestRefreshTask, TipsClick, OpenShopUIDiamonds, OpenShopUIGolds)

  private:
    void ChooseTab(E_TaskType tab) {
        if (tab != curType) ShowTab(tab);
    }
    void ShowTab(E_TaskType tab) {
        curType = tab;
        for (size_t i = 0; i < Tabs.size(); ++i) Tabs[i]->On->SetActive(static_cast<int>(i) + 1 == tab);
        RectOf(CellParent.Get())->SetAnchoredPosition(Vector2(0)); // scrolled to the top
        ShowTasks();
        ShowUnclaimedPrizeCounts();
        items.FadeIn();
    }

    // Lists the tasks: first those with a prize to collect, then running ones, then finished ones.
    void ShowTasks() {
        std::vector<HunterTaskInfo> tasks;
        for (const auto& task : Tasks().CurShowTask) {
            if ((task->TaskTab == Daily || task->TaskTab == Week ? task->TaskTab : AchieVement) != curType)
                continue;
            auto& progressRows = Tasks().HunterPlayerTaskDatas;
            auto found = std::ranges::find_if(progressRows,
                                              [&](const auto& each) { return each->TaskID == task->ID; });
            if (found != progressRows.end())
                tasks.push_back({task, *found});
            else
                Log::Error("task " + std::to_string(task->ID) + " is shown, but the player doesn't have it");
        }
        std::ranges::sort(tasks, [](const HunterTaskInfo& a, const HunterTaskInfo& b) {
            return a.progress->State != b.progress->State ? a.progress->State > b.progress->State
                                                          : a.task->ID < b.task->ID;
        });
        for (size_t i = 0; i < tasks.size(); ++i) items.At(i).Show(tasks[i]);
        items.HideFrom(tasks.size());
        Empty->SetActive(tasks.empty());
        const HunterPlayer& career = *HunterPlayer::hunterPlayer;
        goldDisplay_.Show(GoldNum, career.HunterGold.ownCount);
        diamondDisplay_.Show(diamondText, career.HunterDiamond);
    }

    void ShowUnclaimedPrizeCounts() {
        std::map<int, int> unclaimedPrizeCounts = Tasks().GetTaskRedPoint();
        for (size_t i = 0; i < Tabs.size(); ++i)
            Tabs[i]->ShowUnclaimedPrizeCount(unclaimedPrizeCounts[static_cast<int>(i) + 1]);
        Unclaimed->SetActive(curType != AchieVement && unclaimedPrizeCounts[curType] > 0);
        if (!Unclaimed->ActiveSelf()) return;
        const int64_t secondsLeft =
            curType == Daily ? Tasks().SecondsToNextDay() : Tasks().SecondsToNextWeek();
        Countdown::Show(UnclaimedTime, Deadline::Now() + secondsLeft, Deadline::By::Server,
                        [](int64_t seconds) {
                            return FormatText(Words("task_unclaimed"), TaskTab::TimeLeftText(seconds));
                        });
    }

    void RefreshHunterTask() { // also called when a new day begins while the window is open
        ShowTasks();
        ShowUnclaimedPrizeCounts();
        Tabs.at(0)->StartCountdown(Tasks().SecondsToNextDay());
        Tabs.at(1)->StartCountdown(Tasks().SecondsToNextWeek());
    }

    void TaskGetAward(Ref<Transform> icon) { // a prize was collected; `icon` is the one on the task's row
        PlayUISound("getGold");
        // Starts the coins first. They fly from the icon, and `ShowTasks` may move its row.
        const bool isGold = icon->object->name == "GoldIcon";
        EffectParent->Fly(icon->object->Get<Image>(), (isGold ? GoldNum : diamondText)->transform);
        ShowTasks();
        ShowUnclaimedPrizeCounts();
    }

    ListRows<HunterTaskItem> items{Cell, CellParent}; // the rows of tasks
    E_TaskType curType = Daily;                       // the chosen tab
    MoneyCount goldDisplay_, diamondDisplay_;
};

REGISTER_COMPONENT(HunterTaskItem)
REGISTER_COMPONENT(TaskTab)
REGISTER_COMPONENT(HunterTaskUI)

} // namespace
} // namespace game
