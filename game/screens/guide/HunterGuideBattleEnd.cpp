// Opens after the tutorial's hunt: explains how hunts, chests and rifles lead to each other, then returns to
// the main screen.
#include "game/battle/BattleHuntController.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/ui/windows/UIController.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {
namespace {

class HunterGuideBattleEnd : public UIViewBase {
  public:
    void CloseUI();

    void OnChildStart() override;
    void OnPhysicalBack() override {} // there is no previous window

    REFLECT(HunterGuideBattleEnd, UIViewBase, CloseUI)
};

REGISTER_COMPONENT(HunterGuideBattleEnd)

void HunterGuideBattleEnd::OnChildStart() {
    UIViewBase::OnChildStart();
    AnalyticsSDKManager::AnalyticsGuide("tutorial_step_2_10");
}

// `EndGame` closes this window, once the loading screen covers the hunt.
void HunterGuideBattleEnd::CloseUI() {
    if (UIController::Instance().isLoading) return; // already leaving
    AnalyticsSDKManager::AnalyticsGuide("tutorial_step_2_11");
    Hunt().EndGame();
}

} // namespace
} // namespace game
