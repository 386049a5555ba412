// Where the game reports what players do. Nothing is sent yet.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(E_AnalyticsType, GA, Firebase, QarnData, Adjust)

class AnalyticsSDKManager {
  public:
    using Pairs = std::vector<std::pair<std::string, std::string>>;

    static void AnalyticsEvent(const std::string&, E_AnalyticsType, const Pairs& = {}) {}
    static void AnalyticsGuide(const std::string&) {}
    static void UserSetOnce(const std::string&, const std::string&) {}
    static void UserAddSet(const std::string&, int64_t) {}
    static void UserSet_Hunt(const std::string&, int) {}
    static void HuntUserPlayerProgress() {}
};

} // namespace game
