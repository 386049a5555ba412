#include "game/screens/main/HunterGuideStart.h"

#include "engine/services/Preferences.h"
#include "engine/services/Settings.h"
#include "game/online/AnalyticsSDKManager.h"
#include "game/presentation/AudioManager.h"
#include "game/ui/UIController.h"

namespace game {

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

} // namespace game
