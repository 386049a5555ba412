// Greets new players and starts their first hunt, without a fee or a search for a rival.
#include "engine/services/Settings.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/WinName.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/screens/Kept.h"
#include "game/ui/windows/UIController.h"
#include "game/ui/windows/UIViewBase.h"
#include "game/world/ChapterController.h"
#include "game/world/HunterServer.h"

namespace game {
namespace {

constexpr int kFirstMissionId = 10001;

class HunterGuideStart : public UIViewBase {
  public:
    void GuideStartBattle();

    void OnChildStart() override;
    void OnOpenComplete() override;
    void OnPhysicalBack() override {} // there is no previous window

    REFLECT(HunterGuideStart, UIViewBase, GuideStartBattle)
};

REGISTER_COMPONENT(HunterGuideStart)

void HunterGuideStart::OnChildStart() {
    UIViewBase::OnChildStart();
    if (!kReportedGuideStart.IsThere()) {
        kReportedGuideStart = true;
        AnalyticsSDKManager::AnalyticsEvent(Settings::Text("attribution.tutorialStart"),
                                            E_AnalyticsType::Adjust);
    }
    AnalyticsSDKManager::AnalyticsGuide("tutorial_step_1_1");
}

// Offers the cloud save from another device, if there is one.
void HunterGuideStart::OnOpenComplete() {
    UIViewBase::OnOpenComplete();
    GoogleCloudSave::CheckNeedPop();
}

void HunterGuideStart::GuideStartBattle() {
    if (HunterServer::Instance().EnterHunter()) return; // a window shows the download of missing assets
    AnalyticsSDKManager::AnalyticsGuide("tutorial_step_1_2");
    Mission* firstMission = ChapterController::Instance().FindMission(kFirstMissionId);
    if (!firstMission || !Hunt().CanEnterBattle(*firstMission)) {
        UIController::Instance().OpenWin(WinName::HunterMainUI); // this window has no other exit
        return;
    }
    Hunt().EnterBattle(*firstMission);
    CloseSelf();
}

} // namespace
} // namespace game
