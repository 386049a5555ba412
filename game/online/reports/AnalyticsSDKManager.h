// Where the game reports what players do: events, and what is known of a player.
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

    // One that follows another is left out until a moment has passed, whatever their names.
    static void AnalyticsEvent(const std::string& id, E_AnalyticsType channel);
    // Always told, also with `{}`.
    static void AnalyticsEvent(const std::string& id, E_AnalyticsType channel, const Pairs& pairs);
    static void Analyticss(const std::string& id, E_AnalyticsType channel); // never left out
    static void AnalyticsGuide(const std::string& guide);                   // once a player
    static void AnalyticsLookAds();                                         // for each video or advert shown

    static void UserSet(const std::string& id, const Value& value);
    static void UserSet_Hunt(const std::string& id, const Value& value) { UserSet(id, value); }
    static void UserSetOnce(const std::string& id, const Value& value); // once a player
    static void UserAddSet(const std::string& id, int64_t amount);      // reports the new total
    static void HuntUserPlayerProgress();
};

// What the player has paid and watched in all.
class PayStatistics {
  public:
    static void UpdateBuyPrice(int price);
    static void UpdateADSCount();
};

} // namespace game
