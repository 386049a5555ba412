#include "game/online/reports/ReportOnce.h"

#include "engine/services/Preferences.h"
#include "game/online/reports/AnalyticsSDKManager.h"

namespace game {

void ReportOnce(const char* guide) {
    if (engine::Preferences().Int(guide) != 0) return;
    engine::Preferences().SetInt(guide, 1);
    AnalyticsSDKManager::AnalyticsEvent("guide", E_AnalyticsType::QarnData, {{"guide_id", guide}});
}

} // namespace game
