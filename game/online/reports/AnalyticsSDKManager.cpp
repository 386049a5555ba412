#include "game/online/reports/AnalyticsSDKManager.h"

#include <set>

#include <nlohmann/json.hpp>

#include "engine/frame/Runtime.h"
#include "engine/reflect/Json.h"
#include "engine/services/PhoneSdk.h"
#include "game/core/GameDebug.h"
#include "game/core/Kept.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/data/player/HuntingTables.h"
#include "game/data/player/ProfileTables.h"
#include "game/online/phone/SDKManager.h"

namespace game {

namespace {

using nlohmann::ordered_json;

constexpr auto kOwnService = E_AnalyticsType::QarnData;

struct RepeatedEvents {
    bool lastEventHadNoData = false, isNextEventSkipped = false;
};

template <class... Texts>
void CallAnalytics(const char* method, const Texts&... arguments) {
    GameDebug::Log(method, arguments...);
    PhoneSdk::Class("morvane.analytics.AnalyticsManager").Call(method, arguments...);
}

std::string PropertyJson(const std::string& propertyId, const AnalyticsSDKManager::Value& value) {
    return std::visit([&](const auto& typedValue) { return OneLine({{propertyId, typedValue}}); }, value);
}

std::string PlayerId() {
    return SDKManager::Instance().platform.UserID;
}

int AddToCount(const std::string& key, int increase) {
    const Kept<int> count(key);
    count = count + increase;
    return count;
}

// Remembers the key. Returns false if it was already remembered.
bool MarkIfNew(const std::string& key) {
    const Kept<bool> isMarked(key);
    if (isMarked) return false;
    isMarked = true;
    return true;
}

} // namespace

bool AnalyticsSDKManager::AnalyticsEvent(const std::string& id, E_AnalyticsType channel) {
    RepeatedEvents& repeatedEvents = Runtime::Current().Part<RepeatedEvents>();
    if (repeatedEvents.lastEventHadNoData) {
        After(3, engine::Clock::Scaled, [&repeatedEvents] { repeatedEvents.isNextEventSkipped = false; });
        if (repeatedEvents.isNextEventSkipped) return false;
    }
    AnalyticsEvent(id, channel, {});
    repeatedEvents = {true, true};
    return true;
}

void AnalyticsSDKManager::AnalyticsEvent(const std::string& id, E_AnalyticsType channel, const Pairs& pairs) {
    ordered_json data = ordered_json::object();
    for (const auto& [name, value] : pairs) data[name] = value;
    CallAnalytics("onEvent", id, OneLine(data), ToText(channel));
    Runtime::Current().Part<RepeatedEvents>() = {false, true};
}

void AnalyticsSDKManager::Analyticss(const std::string& id, E_AnalyticsType channel) {
    CallAnalytics("onEvent", id, ToText(channel));
}

void AnalyticsSDKManager::AnalyticsGuide(const std::string& guideId) {
    if (MarkIfNew(guideId + PlayerId()))
        CallAnalytics("onEvent", "guide", OneLine({{"guide_id", guideId}}), ToText(kOwnService));
}

void AnalyticsSDKManager::AnalyticsLookAds() {
    constexpr const char* kAnyAdEvent = "r5mowa";
    const std::pair<int, const char*> kEventsByAdCount[] = {
        {1, "t3vizu"}, {3, "b7yepo"}, {5, "n2xuwf"}, {10, "q9tabe"}};
    Analyticss(kAnyAdEvent, E_AnalyticsType::Adjust);
    const int adCount = AddToCount(PlayerId() + kAnyAdEvent, 1);
    for (const auto& [requiredCount, event] : kEventsByAdCount)
        if (adCount == requiredCount) Analyticss(event, E_AnalyticsType::Adjust);
}

void AnalyticsSDKManager::UserSet(const std::string& id, const Value& value) {
    CallAnalytics("onTrackUserSet", PropertyJson(id, value), ToText(kOwnService));
}

void AnalyticsSDKManager::UserSetOnce(const std::string& id, const Value& value) {
    if (MarkIfNew("UserSetOnce" + id + PlayerId()))
        CallAnalytics("onTrackUserSetOnce", PropertyJson(id, value), ToText(kOwnService));
}

void AnalyticsSDKManager::UserAddSet(const std::string& id, int64_t amount) {
    const int64_t total = AddToCount(id + PlayerId(), static_cast<int>(amount));
    CallAnalytics("onTrackUserAdd", PropertyJson(id, total), ToText(kOwnService));
}

void AnalyticsSDKManager::HuntUserPlayerProgress() {
    const auto hunterRow = Table<HunterPlayerData>().Where();
    int openGroundCount = 0;
    for (int groundNumber = 1; groundNumber <= Table<HuntingGround>().GetTableLength(); ++groundNumber)
        openGroundCount += KeptOpenGround(PlayerId(), groundNumber);
    UserSet_Hunt("current_coins", static_cast<int64_t>(hunterRow->HunterCurrency));
    UserSet_Hunt("current_cups", static_cast<int64_t>(hunterRow->HunterScore));
    UserSet_Hunt("current_rank", static_cast<int64_t>(hunterRow->PlayerRank));
    UserSet_Hunt("current_avatar", std::string(Table<PlayerData>().Where()->HeadImage));
    UserSet_Hunt("current_tour", static_cast<int64_t>(openGroundCount));
}

void PayStatistics::UpdateBuyPrice(int price) {
    if (const Kept<std::string> isPayer(PlayerId() + "payuser"); isPayer.Get() != "true") {
        isPayer = "true";
        AnalyticsSDKManager::UserSet("payuser", true);
    }
    AnalyticsSDKManager::UserAddSet("total_revenue", price);
    Table<PlayerData>().Update(nullptr, "buyPrice", Table<PlayerData>().Where()->buyPrice + price);
}

void PayStatistics::UpdateADSCount() {
    Table<PlayerData>().Update(nullptr, "adsAllNum", Table<PlayerData>().Where()->adsAllNum + 1);
}

} // namespace game
