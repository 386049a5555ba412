// Arguments: [0] the mission
#include "game/campaign/battle/CommandExhibitionUI.h"

#include "engine/ui/Text.h"
#include "game/campaign/levels/GameTaskItem.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/ui/windows/UIController.h"
#include "game/ui/windows/UIViewBase.h"
#include "game/world/ChapterController.h"

namespace game {

namespace {

class CommandExhibitionUI : public UIViewBase {
  public:
    Ref<Text> Name, Orders;

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        Mission* const* mission = args.Get<Mission*>();
        const bool hasMission = mission && *mission;
        Name->text = hasMission ? Words((*mission)->missionData->missionName) : "";
        const std::shared_ptr<const LevelInfo> level = hasMission ? (*mission)->levelData() : nullptr;
        std::string orders;
        if (level)
            for (const NodeInfo& node : level->nodeInfos)
                for (const auto* tasks : {&node.taskInfo.taskSuccessList, &node.taskInfo.taskBranchList})
                    for (const TaskItem& task : *tasks) orders += TaskLine(task);
        Orders->text = orders;
    }
    void OnPhysicalBack() override { UIController::Instance().Back(); } // the back key

    REFLECT(CommandExhibitionUI, UIViewBase, Name, Orders)

  private:
    static std::string TaskLine(const TaskItem& task) {
        bool showNumber = false;
        const std::string text = GetDescription(task, showNumber);
        return text.empty() ? "" : text + "\n";
    }
};
REGISTER_COMPONENT(CommandExhibitionUI)

Routine OpenWindowAfterDelay() {
    const std::string kFreezeKey = "SwitchToCommandExhibitionUI";
    UIController& windows = UIController::Instance();
    windows.FreezeUI(kFreezeKey);
    co_await Seconds(0.1f);
    windows.UnFreezeUI(kFreezeKey);
    const Chapter* chapter = ChapterController::Instance().currentChapter;
    Mission* mission = chapter && chapter->currentMode ? chapter->currentMode->currentMission : nullptr;
    windows.OpenWin(WinName::CommandExhibitionUI, OpenFlag::Ignore, {mission});
}

} // namespace

void SwitchToCommandExhibitionUI() {
    StartOnRoot(OpenWindowAfterDelay());
}

} // namespace game
