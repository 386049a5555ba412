// Greets a new player, whose first hunt starts from here without a fee or a rival's search.
#include "engine/services/Preferences.h"
#include "engine/services/Settings.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/ui/windows/UIController.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {
namespace {

class HunterGuideStart : public UIViewBase {
  public:
    void GuideStartBattle();

    void OnChildStart() override;
    void OnPhysicalBack() override {} // there is nothing to go back to

    REFLECT(HunterGuideStart, UIViewBase, GuideStartBattle)
};

REGISTER_COMPONENT(HunterGuideStart)

void HunterGuideStart::OnChildStart() {
    UIViewBase::OnChildStart();
    constexpr const char* kOnce = "Tutorial_start";
    if (!engine::Preferences().Has(kOnce)) {
        engine::Preferences().SetInt(kOnce, 1);
        AnalyticsSDKManager::AnalyticsEvent(engine::Settings::Text("attribution.tutorialStart"), E_AnalyticsType::Adjust);
    }
    AnalyticsSDKManager::AnalyticsGuide("tutorial_step_1_1");
}

void HunterGuideStart::GuideStartBattle() {
    AnalyticsSDKManager::AnalyticsGuide("tutorial_step_1_2");
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::UI_Effect, "tongyonganniu");
    // The hunt is still to come; until then the way leads on to the main screen.
    UIController::Instance().OpenWin(WinName::HunterMainUI);
}

} // namespace
} // namespace game
