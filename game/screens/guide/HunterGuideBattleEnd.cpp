// Tells a new player after their first prey how a hunter lives, and leads to the main screen.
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
    void OnPhysicalBack() override {} // there is nothing to go back to

    REFLECT(HunterGuideBattleEnd, UIViewBase, CloseUI)
};

REGISTER_COMPONENT(HunterGuideBattleEnd)

void HunterGuideBattleEnd::OnChildStart() {
    UIViewBase::OnChildStart();
    AnalyticsSDKManager::AnalyticsGuide("tutorial_step_2_10");
}

// The way home closes it, once the loading screen hides the hunt behind it.
void HunterGuideBattleEnd::CloseUI() {
    if (UIController::Instance().isLoading) return; // on that way already
    AnalyticsSDKManager::AnalyticsGuide("tutorial_step_2_11");
    Hunt().EndGame();
}

} // namespace
} // namespace game
