#include "game/spare/online/OtherReports.h"

#include <nlohmann/json.hpp>

#include "engine/reflect/Json.h"
#include "engine/services/PhoneSdk.h"
#include "engine/services/Preferences.h"
#include "engine/services/Settings.h"
#include "game/core/GameDebug.h"
#include "game/data/Rows.h"
#include "game/data/player/ProfileTables.h"
#include "game/online/phone/SDKManager.h"

namespace game {

namespace {

using Reports = AnalyticsSDKManager;
using nlohmann::ordered_json;

constexpr auto kAttributionService = E_AnalyticsType::Adjust;

} // namespace

void OtherReports::AnalyticsEvent1(const std::string& id, E_AnalyticsType channel,
                                   const Reports::Pairs& pairs) {
    ordered_json pairsJson = ordered_json::object();
    for (const auto& [name, value] : pairs) pairsJson[name] = value;
    const std::string eventText = OneLine(pairsJson) + SDKManager::Instance().platform.UserID;
    if (Preferences().Text(id) == eventText) return;
    if (!pairs.empty())
        Reports::AnalyticsEvent(id, channel, pairs);
    else if (!Reports::AnalyticsEvent(id, channel))
        return;
    Preferences().SetText(id, eventText);
}

void OtherReports::UserSetOnceHunterGround(const std::string& id,
                                           const std::map<std::string, Reports::Value>& values) {
    ordered_json properties = ordered_json::object();
    for (const auto& [name, value] : values)
        std::visit([&, &name = name](const auto& typedValue) { properties[name] = typedValue; }, value);
    PhoneSdk::Class("morvane.analytics.AnalyticsManager")
        .Call("onTrackUserSetOnce", OneLine(ordered_json{{id, properties}}),
              ToText(E_AnalyticsType::QarnData));
}

void OtherReports::AnalyticsLevelUp(int level) {
    auto reportAttribution = [](const std::string& setting) {
        Reports::Analyticss(Settings::Text("attribution." + setting), kAttributionService);
    };
    Reports::Analyticss("level_up", E_AnalyticsType::Firebase);
    reportAttribution("levelUp");
    const std::string levelName = "lv" + std::to_string(level);
    if (level == 3 || level == 5 || level == 10 || level == 20)
        Reports::Analyticss(levelName, E_AnalyticsType::Firebase);
    if (level == 5 || level == 10) reportAttribution(levelName);
}

void OtherReports::AnalyticsMissionStartOrOut(int mode, int mission) {
    const std::string setting =
        "attribution.mode" + std::to_string(mode) + ".mission" + std::to_string(mission);
    if (Settings::Has(setting)) Reports::Analyticss(Settings::Text(setting), kAttributionService);
}

int OtherReports::ADSCount() {
    return Table<PlayerData>().Where()->adsAllNum;
}

void OtherReports::UpdateMaxDamageWeapon(const Ref<WeaponInfo>& weapon) {
    if (!weapon) GameDebug::LogError("UpdateMaxDamageWeapon: no weapon");
}

} // namespace game
