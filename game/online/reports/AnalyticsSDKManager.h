// Analytics: reports events, and properties of the player.
#pragma once

#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(E_AnalyticsType, GA, Firebase, QarnData, Adjust)

class AnalyticsSDKManager {
  public:
    using Pairs = std::vector<std::pair<std::string, std::string>>;
    using Value = std::variant<bool, int64_t, double, std::string>;

    // Sends an event without further data, then blocks more such events, even with other IDs: the function
    // drops them and returns false. The block ends three seconds after the first dropped event, or when an
    // event with data is sent.
    static bool AnalyticsEvent(const std::string& id, E_AnalyticsType channel);
    // Always sent, even with `{}`.
    static void AnalyticsEvent(const std::string& id, E_AnalyticsType channel, const Pairs& pairs);
    static void Analyticss(const std::string& id, E_AnalyticsType channel); // never skipped
    static void AnalyticsGuide(const std::string& guideId);                 // once per player
    static void AnalyticsLookAds(); // call it for each video or ad that was shown

    static void UserSet(const std::string& id, const Value& value);
    static void UserSet_Hunt(const std::string& id, const Value& value) { UserSet(id, value); }
    static void UserSetOnce(const std::string& id, const Value& value); // once per player
    // Adds `amount` to a stored total, and reports this total.
    static void UserAddSet(const std::string& id, int64_t amount);
    static void HuntUserPlayerProgress();
};

// Totals of what the player has paid, and of the ads they have watched.
class PayStatistics {
  public:
    static void UpdateBuyPrice(int price);
    static void UpdateADSCount();
};

} // namespace game
