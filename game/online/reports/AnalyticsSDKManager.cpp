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
    bool lastHadNoPairs = false, skipsNext = false;
};

template <class... Texts>
void Call(const char* method, const Texts&... arguments) {
    GameDebug::Log(method, arguments...);
    PhoneSdk::Class("morvane.analytics.AnalyticsManager").Call(method, arguments...);
}

std::string Property(const std::string& id, const AnalyticsSDKManager::Value& value) {
    return std::visit([&](const auto& plain) { return OneLine({{id, plain}}); }, value);
}

std::string PlayerId() {
    return SDKManager::Instance().platform.UserID;
}

int AddToCount(const std::string& key, int more) {
    const Kept<int> count(key);
    count = count + more;
    return count;
}

// Remembers the key. Returns false if it was already remembered.
bool MarkOnce(const std::string& key) {
    const Kept<bool> isNoted(key);
    if (isNoted) return false;
    isNoted = true;
    return true;
}

} // namespace

bool AnalyticsSDKManager::AnalyticsEvent(const std::string& id, E_AnalyticsType channel) {
    RepeatedEvents& repeats = Runtime::Current().Part<RepeatedEvents>();
    if (repeats.lastHadNoPairs) {
        After(3, engine::Clock::Scaled, [&repeats] { repeats.skipsNext = false; });
        if (repeats.skipsNext) return false;
    }
    AnalyticsEvent(id, channel, {});
    repeats = {true, true};
    return true;
}

void AnalyticsSDKManager::AnalyticsEvent(const std::string& id, E_AnalyticsType channel, const Pairs& pairs) {
    ordered_json data = ordered_json::object();
    for (const auto& [name, value] : pairs) data[name] = value;
    Call("onEvent", id, OneLine(data), ToText(channel));
    Runtime::Current().Part<RepeatedEvents>() = {false, true};
}

void AnalyticsSDKManager::Analyticss(const std::string& id, E_AnalyticsType channel) {
    Call("onEvent", id, ToText(channel));
}

void AnalyticsSDKManager::AnalyticsGuide(const std::string& guide) {
    if (MarkOnce(guide + PlayerId()))
        Call("onEvent", "guide", OneLine({{"guide_id", guide}}), ToText(kOwnService));
}

void AnalyticsSDKManager::AnalyticsLookAds() {
    constexpr const char* kEach = "r5mowa";
    const std::pair<int, const char*> kSteps[] = {
        {1, "t3vizu"}, {3, "b7yepo"}, {5, "n2xuwf"}, {10, "q9tabe"}};
    Analyticss(kEach, E_AnalyticsType::Adjust);
    const int count = AddToCount(PlayerId() + kEach, 1);
    for (const auto& [step, event] : kSteps)
        if (count == step) Analyticss(event, E_AnalyticsType::Adjust);
}

void AnalyticsSDKManager::UserSet(const std::string& id, const Value& value) {
    Call("onTrackUserSet", Property(id, value), ToText(kOwnService));
}

void AnalyticsSDKManager::UserSetOnce(const std::string& id, const Value& value) {
    if (MarkOnce("UserSetOnce" + id + PlayerId()))
        Call("onTrackUserSetOnce", Property(id, value), ToText(kOwnService));
}

void AnalyticsSDKManager::UserAddSet(const std::string& id, int64_t amount) {
    const int64_t total = AddToCount(id + PlayerId(), static_cast<int>(amount));
    Call("onTrackUserAdd", Property(id, total), ToText(kOwnService));
}

void AnalyticsSDKManager::HuntUserPlayerProgress() {
    const auto hunter = Table<HunterPlayerData>().Where();
    int grounds = 0;
    for (int n = 1; n <= Table<HuntingGround>().GetTableLength(); ++n)
        grounds += KeptOpenGround(PlayerId(), n);
    UserSet_Hunt("current_coins", static_cast<int64_t>(hunter->HunterCurrency));
    UserSet_Hunt("current_cups", static_cast<int64_t>(hunter->HunterScore));
    UserSet_Hunt("current_rank", static_cast<int64_t>(hunter->PlayerRank));
    UserSet_Hunt("current_avatar", std::string(Table<PlayerData>().Where()->HeadImage));
    UserSet_Hunt("current_tour", static_cast<int64_t>(grounds));
}

void PayStatistics::UpdateBuyPrice(int price) {
    if (const Kept<std::string> pays(PlayerId() + "payuser"); pays.Get() != "true") {
        pays = "true";
        AnalyticsSDKManager::UserSet("payuser", true);
    }
    AnalyticsSDKManager::UserAddSet("total_revenue", price);
    Table<PlayerData>().Update(nullptr, "buyPrice", Table<PlayerData>().Where()->buyPrice + price);
}

void PayStatistics::UpdateADSCount() {
    Table<PlayerData>().Update(nullptr, "adsAllNum", Table<PlayerData>().Where()->adsAllNum + 1);
}

} // namespace game
