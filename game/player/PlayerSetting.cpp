#include "game/player/PlayerSetting.h"

#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "engine/services/Preferences.h"
#include "game/core/ConstKey.h"
#include "game/core/GameDebug.h"
#include "game/core/Kept.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/player/Kept.h"
#include "game/player/Player.h"

namespace game {

namespace {

struct ControlPosition {
    const char *controlName, *x, *y;
};

const std::vector<ControlPosition>& DefaultLayout(bool isPvp) {
    static const std::vector<ControlPosition> kHuntLayout = {
        {"Pause_Cus", "112", "-76"},         {"Shot_Cus", "390", "180"},
        {"Magnification_Cus", "110", "30"},  {"EagleEye_Cus", "-552", "106"},
        {"BulletNumber_Cus", "-172", "254"}, {"Target_Cus", "-384", "-184"}};
    static const std::vector<ControlPosition> kPvpLayout = {
        {"HP_Cus", "278", "-56"},           {"Shot_Cus", "390", "180"},
        {"Magnification_Cus", "110", "30"}, {"BulletNumber_Cus", "-172", "254"},
        {"Target_Cus", "-254", "-166"},     {"TargetTip_Cus", "0", "-48"},
        {"KillTip_Cus", "0", "-152"}};
    return isPvp ? kPvpLayout : kHuntLayout;
}

Kept<std::string> KeptLayout(bool isPvp) {
    return game::KeptControlLayout(Player::player->UID, isPvp);
}

std::vector<CustomInfo> ReadSavedLayout(bool isPvp) {
    const std::string savedJson = KeptLayout(isPvp);
    std::vector<CustomInfo> controls;
    if (savedJson.empty()) return controls;
    try {
        FromJson(savedJson, controls, false);
    } catch (const std::exception& error) {
        Log::Error("the saved places of the hunt's controls can't be read: " + std::string(error.what()));
        controls.clear();
    }
    return controls;
}

} // namespace

AsyncLoadProcess PlayerSetting::Init(AsyncLoadProcess process) {
    process.Reset();
    playerSetting = std::make_unique<PlayerSetting>();
    process.SetComplete();
    return process;
}

PlayerSetting::PlayerSetting() {
    auto settingsRow = Table<PlayerSettingData>().Where();
    isMusicOn_ = settingsRow->openAudio;
    areSoundEffectsOn_ = settingsRow->openEffect;
    sensitivity = settingsRow->sensitivity;
    OpenBlood = !settingsRow->openBlood;
    SetLanguage(settingsRow->language.empty() ? "English" : std::string(settingsRow->language));
    SetOpenVibrate(!kVibrates.IsThere() || Util::ToBool(kVibrates.Get()));
}

void PlayerSetting::SetOpenAudio(bool isOn) {
    isMusicOn_ = isOn;
    OnAudioSetChanged.Raise();
}

void PlayerSetting::SetOpenEffect(bool isOn) {
    areSoundEffectsOn_ = isOn;
    OnAudioSetChanged.Raise();
}

void PlayerSetting::SetOpenVibrate(bool isOn) {
    isVibrationOn_ = isOn;
    kVibrates = ToText(isOn);
}

void PlayerSetting::SetLanguage(const std::string& language) {
    kTitleLanguage = language; // the loading screen needs the language before the profile is open
    language_ = language;
}

void PlayerSetting::UpdatePlayerSetting() {
    auto settingsRow = Table<PlayerSettingData>().Where();
    settingsRow->openAudio = isMusicOn_;
    settingsRow->openEffect = areSoundEffectsOn_;
    settingsRow->sensitivity = sensitivity;
    settingsRow->openBlood = !OpenBlood;
    settingsRow->language = language_;
    Table<PlayerSettingData>().Update(settingsRow);
}

// ---- The positions of the controls ----

void PlayerSetting::InitAllCustom() {
    for (bool isPvp : {false, true}) {
        ControlLayout(isPvp).clear();
        for (CustomInfo& control : ReadSavedLayout(isPvp))
            ControlLayout(isPvp).push_back(std::make_shared<CustomInfo>(std::move(control)));
        if (ControlLayout(isPvp).empty()) ReSetAllCustom(isPvp);
    }
}

std::shared_ptr<CustomInfo> PlayerSetting::GetCustom(const std::string& subject, bool isPvp) const {
    for (const auto& control : isPvp ? allCustomInfoPVP : allCustomInfo)
        if (control->subject == subject) return control;
    return nullptr;
}

void PlayerSetting::RefCustomInfo(std::shared_ptr<CustomInfo> customInfo, bool isPVP) {
    GameDebug::Log("刷新自定义" + ToJsonText(*customInfo));
    for (auto& control : ControlLayout(isPVP))
        if (control->subject == customInfo->subject) control = customInfo;
}

void PlayerSetting::SetCustomInfo(bool isPvp) {
    std::vector<CustomInfo> controls;
    for (const auto& control : ControlLayout(isPvp)) controls.push_back(*control);
    KeptLayout(isPvp) = ToJsonText(controls);
    Preferences().FlushInBackground();
}

void PlayerSetting::ReSetAllCustom(bool isPvp) {
    ControlLayout(isPvp).clear();
    for (const ControlPosition& position : DefaultLayout(isPvp))
        ControlLayout(isPvp).push_back(
            std::make_shared<CustomInfo>(DefaultPlace(position.controlName, isPvp)));
}

CustomInfo PlayerSetting::DefaultPlace(const std::string& subject, bool isPvp) {
    for (const ControlPosition& position : DefaultLayout(isPvp))
        if (position.controlName == subject) return {position.x, position.y, 100, 100, subject};
    return {.subject = subject};
}

} // namespace game
