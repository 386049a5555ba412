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

struct Place {
    const char *subject, *x, *y;
};

const std::vector<Place>& DefaultPlaces(bool isPvp) {
    static const std::vector<Place> kHunt = {
        {"Pause_Cus", "112", "-76"},         {"Shot_Cus", "390", "180"},
        {"Magnification_Cus", "110", "30"},  {"EagleEye_Cus", "-552", "106"},
        {"BulletNumber_Cus", "-172", "254"}, {"Target_Cus", "-384", "-184"}};
    static const std::vector<Place> kPvp = {
        {"HP_Cus", "278", "-56"},           {"Shot_Cus", "390", "180"},
        {"Magnification_Cus", "110", "30"}, {"BulletNumber_Cus", "-172", "254"},
        {"Target_Cus", "-254", "-166"},     {"TargetTip_Cus", "0", "-48"},
        {"KillTip_Cus", "0", "-152"}};
    return isPvp ? kPvp : kHunt;
}

Kept<std::string> KeptPlaces(bool isPvp) {
    return game::KeptPlaces(Player::player->UID, isPvp);
}

std::vector<CustomInfo> SavedPlaces(bool isPvp) {
    const std::string saved = KeptPlaces(isPvp);
    std::vector<CustomInfo> places;
    if (saved.empty()) return places;
    try {
        FromJson(saved, places, false);
    } catch (const std::exception& error) {
        Log::Error("the saved places of the hunt's controls can't be read: " + std::string(error.what()));
        places.clear();
    }
    return places;
}

} // namespace

AsyncLoadProcess PlayerSetting::Init(AsyncLoadProcess process) {
    process.Reset();
    playerSetting = std::make_unique<PlayerSetting>();
    process.SetComplete();
    return process;
}

PlayerSetting::PlayerSetting() {
    auto row = Table<PlayerSettingData>().Where();
    openAudio_ = row->openAudio;
    openEffect_ = row->openEffect;
    sensitivity = row->sensitivity;
    OpenBlood = !row->openBlood;
    SetLanguage(row->language.empty() ? "English" : std::string(row->language));
    SetOpenVibrate(!kVibrates.IsThere() || Util::ToBool(kVibrates.Get()));
}

void PlayerSetting::SetOpenAudio(bool on) {
    openAudio_ = on;
    OnAudioSetChanged.Raise();
}

void PlayerSetting::SetOpenEffect(bool on) {
    openEffect_ = on;
    OnAudioSetChanged.Raise();
}

void PlayerSetting::SetOpenVibrate(bool on) {
    openVibrate_ = on;
    kVibrates = ToText(on);
}

void PlayerSetting::SetLanguage(const std::string& language) {
    kTitleLanguage = language; // the loading screen needs the language before the profile is open
    language_ = language;
}

void PlayerSetting::UpdatePlayerSetting() {
    auto row = Table<PlayerSettingData>().Where();
    row->openAudio = openAudio_;
    row->openEffect = openEffect_;
    row->sensitivity = sensitivity;
    row->openBlood = !OpenBlood;
    row->language = language_;
    Table<PlayerSettingData>().Update(row);
}

// ---- The controls' places ----

void PlayerSetting::InitAllCustom() {
    for (bool isPvp : {false, true}) {
        Layout(isPvp).clear();
        for (CustomInfo& place : SavedPlaces(isPvp))
            Layout(isPvp).push_back(std::make_shared<CustomInfo>(std::move(place)));
        if (Layout(isPvp).empty()) ReSetAllCustom(isPvp);
    }
}

std::shared_ptr<CustomInfo> PlayerSetting::GetCustom(const std::string& subject, bool isPvp) const {
    for (const auto& place : isPvp ? allCustomInfoPVP : allCustomInfo)
        if (place->subject == subject) return place;
    return nullptr;
}

void PlayerSetting::RefCustomInfo(std::shared_ptr<CustomInfo> customInfo, bool isPVP) {
    GameDebug::Log("刷新自定义" + ToJsonText(*customInfo));
    for (auto& place : Layout(isPVP))
        if (place->subject == customInfo->subject) place = customInfo;
}

void PlayerSetting::SetCustomInfo(bool isPvp) {
    std::vector<CustomInfo> places;
    for (const auto& place : Layout(isPvp)) places.push_back(*place);
    KeptPlaces(isPvp) = ToJsonText(places);
    Preferences().FlushInBackground();
}

void PlayerSetting::ReSetAllCustom(bool isPvp) {
    Layout(isPvp).clear();
    for (const Place& place : DefaultPlaces(isPvp))
        Layout(isPvp).push_back(std::make_shared<CustomInfo>(DefaultPlace(place.subject, isPvp)));
}

CustomInfo PlayerSetting::DefaultPlace(const std::string& subject, bool isPvp) {
    for (const Place& place : DefaultPlaces(isPvp))
        if (place.subject == subject) return {place.x, place.y, 100, 100, subject};
    return {.subject = subject};
}

} // namespace game
