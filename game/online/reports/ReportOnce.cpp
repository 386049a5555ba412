#include "game/online/reports/ReportOnce.h"

#include "game/core/Kept.h"
#include "game/online/reports/AnalyticsSDKManager.h"

namespace game {

void ReportOnce(const char* guideId) {
    const Kept<bool> isReported(guideId);
    if (isReported) return;
    isReported = true;
    AnalyticsSDKManager::AnalyticsEvent("guide", E_AnalyticsType::QarnData, {{"guide_id", guideId}});
}

} // namespace game
