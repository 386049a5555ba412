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

    void OnMusicChanged(bool on);
    void OnEffectChanged(bool on);
    void OnClickLanguage(bool english);
    void onToggle1Select(bool) { Choose(Quality::VeryHigh); }
    void onToggle2Select(bool) { Choose(Quality::High); }
    void onToggle3Select(bool) { Choose(Quality::Medium); }
    void onToggle4Select(bool) { Choose(Quality::Low); }
    void ShowCDK() { UIController::Instance().PopupWin(WinName::HunterRedeemCodePopUI); }
    void ShowLayout() { UIController::Instance().PopupWin(WinName::CustomViewPopUI); }
    void CommunityPage() { Application::OpenAddress(Settings::Text("community.page")); }
    void AskDelete() { Appear(DeleteAsk, true); }
    void KeepAccount() { Appear(DeleteAsk, false); }
    void DeleteClick();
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
    void Choose(Quality quality);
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
    const AudioManager& sounds = AudioManager::Instance();
    const bool music = sounds.GetChannelVolume(EAudioChannel::Voice) > 0,
               effects = sounds.GetChannelVolume(EAudioChannel::Effect) > 0;
    musicToggle->SwitchTo(music);
    soundToggle->SwitchTo(effects);
    // A profile from another device may have other values. Each switch saves both settings, so both must have
    // this device's values first.
    PlayerSetting::playerSetting->SetOpenAudio(music);
    PlayerSetting::playerSetting->SetOpenEffect(effects);
    language_btn->SwitchTo(LanguageController::Instance().currentLanguage() == "English");
    DeleteAsk->SetActive(false);
    ShowQuality();
    RedeemService::Instance().IsRedeemEnable([button = CdkBtn](bool isOpen) {
        if (button) button->SetActive(isOpen);
    });
}

void HunterSetting::OnMusicChanged(bool on) {
    PlayerSetting::playerSetting->SetOpenAudio(on);
    PlayerSetting::playerSetting->UpdatePlayerSetting();
}

void HunterSetting::OnEffectChanged(bool on) {
    PlayerSetting::playerSetting->SetOpenEffect(on);
    PlayerSetting::playerSetting->UpdatePlayerSetting();
}

void HunterSetting::OnClickLanguage(bool english) {
    const std::string language = english ? "English" : "Chinese";
    LanguageController::Instance().ChangeLanguage(language);
    PlayerSetting::playerSetting->SetLanguage(language);
    PlayerSetting::playerSetting->UpdatePlayerSetting();
}

void HunterSetting::Choose(Quality quality) {
    PlayUISound("tongyonganniu");
    if (quality != Device::quality()) Device::SetQuality(quality);
    ShowQuality();
}

void HunterSetting::ShowQuality() {
    const Quality now = Device::quality();
    toggle1->SetSilently(now == Quality::VeryHigh);
    toggle2->SetSilently(now == Quality::High);
    toggle3->SetSilently(now == Quality::Medium);
    toggle4->SetSilently(now == Quality::Low);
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
