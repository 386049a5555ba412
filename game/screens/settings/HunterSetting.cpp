// The settings: sound, language and graphics quality. Also leads to redeem codes, the community's page and
// the deletion of the account.
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "engine/ui/controls/Toggle.h"
#include "game/account/DeleteAccount.h"
#include "game/core/Device.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/online/activities/RedeemService.h"
#include "game/player/PlayerSetting.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/HUtils.h"
#include "game/screens/settings/SettingToggle.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/windows/UIController.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {
namespace {

class HunterSetting : public UIViewBase {
  public:
    Ref<SettingToggle> musicToggle, soundToggle, language_btn; // `language_btn`: on = English, off = Chinese
    Ref<Toggle> toggle1, toggle2, toggle3, toggle4;            // graphics quality, the best one first
    Ref<SceneObject> CommunityBtn;                             // hidden without an address in the settings
    Ref<SceneObject> CdkBtn;                                   // shown while the server accepts codes
    Ref<SceneObject> DeleteAsk;
    Ref<SceneObject> Developer;

    void OnMusicChanged(bool isOn);
    void OnEffectChanged(bool isOn); // sound effects
    void OnClickLanguage(bool isEnglish);
    void onToggle1Select(bool) { ChooseQuality(Quality::VeryHigh); }
    void onToggle2Select(bool) { ChooseQuality(Quality::High); }
    void onToggle3Select(bool) { ChooseQuality(Quality::Medium); }
    void onToggle4Select(bool) { ChooseQuality(Quality::Low); }
    void ShowCDK() { UIController::Instance().PopupWin(WinName::HunterRedeemCodePopUI); }
    // Opens the window that arranges the controls of a hunt.
    void ShowLayout() { UIController::Instance().PopupWin(WinName::CustomViewPopUI); }
    void CommunityPage() { Application::OpenAddress(Settings::Text("community.page")); }
    void AskDelete() { Appear(DeleteAsk, true); }
    void KeepAccount() { Appear(DeleteAsk, false); }
    void DeleteClick(); // deletes the account
    void CloseHunterSetting() { OnPhysicalBack(); }
    void PopTipNetError() { UIController::Instance().Back(); } // for a notice that the layout doesn't have

    void OnChildStart() override;
    void Refresh(const WinArgs& args) override;
    void OnPhysicalBack() override;

    REFLECT(HunterSetting, UIViewBase, musicToggle, soundToggle, language_btn, toggle1, toggle2, toggle3,
            toggle4, CommunityBtn, CdkBtn, DeleteAsk, Developer, onToggle1Select, onToggle2Select,
            onToggle3Select, onToggle4Select, ShowCDK, ShowLayout, CommunityPage, AskDelete, KeepAccount,
            DeleteClick, CloseHunterSetting, PopTipNetError)

  private:
    void ChooseQuality(Quality quality);
    void ShowQuality();
};

REGISTER_COMPONENT(HunterSetting)

void HunterSetting::OnChildStart() {
    UIViewBase::OnChildStart();
    musicToggle->onSelectedChanged.Add(this, &HunterSetting::OnMusicChanged);
    soundToggle->onSelectedChanged.Add(this, &HunterSetting::OnEffectChanged);
    language_btn->onSelectedChanged.Add(this, &HunterSetting::OnClickLanguage);
    CommunityBtn->SetActive(!Settings::Text("community.page").empty());
    Developer->SetActive(Settings::Int("developer") != 0);
}

void HunterSetting::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    const AudioManager& audio = AudioManager::Instance();
    const bool isMusicOn = audio.GetChannelVolume(EAudioChannel::Voice) > 0,
               areEffectsOn = audio.GetChannelVolume(EAudioChannel::Effect) > 0;
    musicToggle->SwitchTo(isMusicOn);
    soundToggle->SwitchTo(areEffectsOn);
    // A profile from another device may have other values. Each switch saves both settings, so both must have
    // this device's values first.
    PlayerSetting::playerSetting->SetOpenAudio(isMusicOn);
    PlayerSetting::playerSetting->SetOpenEffect(areEffectsOn);
    language_btn->SwitchTo(LanguageController::Instance().currentLanguage() == "English");
    DeleteAsk->SetActive(false);
    ShowQuality();
    RedeemService::Instance().IsRedeemEnable([button = CdkBtn](bool isEnabled) {
        if (button) button->SetActive(isEnabled);
    });
}

void HunterSetting::OnMusicChanged(bool isOn) {
    PlayerSetting::playerSetting->SetOpenAudio(isOn);
    PlayerSetting::playerSetting->UpdatePlayerSetting();
}

void HunterSetting::OnEffectChanged(bool isOn) {
    PlayerSetting::playerSetting->SetOpenEffect(isOn);
    PlayerSetting::playerSetting->UpdatePlayerSetting();
}

void HunterSetting::OnClickLanguage(bool isEnglish) {
    const std::string language = isEnglish ? "English" : "Chinese";
    LanguageController::Instance().ChangeLanguage(language);
    PlayerSetting::playerSetting->SetLanguage(language);
    PlayerSetting::playerSetting->UpdatePlayerSetting();
}

void HunterSetting::ChooseQuality(Quality quality) {
    PlayUISound("tongyonganniu");
    if (quality != Device::quality()) Device::SetQuality(quality);
    ShowQuality();
}

void HunterSetting::ShowQuality() {
    const Quality quality = Device::quality();
    toggle1->SetSilently(quality == Quality::VeryHigh);
    toggle2->SetSilently(quality == Quality::High);
    toggle3->SetSilently(quality == Quality::Medium);
    toggle4->SetSilently(quality == Quality::Low);
}

void HunterSetting::DeleteClick() {
    KeepAccount();
    if (HUtils::isNetworking()) return DeleteAccount();
    BlackFlyTipSpawner::Show(Words("download01")); // the server can't be asked
    UIController::Instance().Back();
}

void HunterSetting::OnPhysicalBack() {
    if (DeleteAsk->ActiveSelf()) return KeepAccount();
    UIController::Instance().Back();
}

} // namespace
} // namespace game
