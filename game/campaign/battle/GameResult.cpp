#include "game/campaign/battle/GameResult.h"

#include <utility>

#include "game/account/cloud/GoogleCloudSave.h"
#include "game/core/EventCenter.h"
#include "game/data/Rows.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/PlayerOtherModes.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/shop/NewGiftType.h"

namespace game {

void GameResult::EarnGoldReward() {
    if (std::exchange(isGoldPaid_, true)) return;
    PlayerOtherModes::Instance().gold.GetObjDirect(TotalReward(), false);
}

void GameResult::EarnTotalReward() {
    if (std::exchange(isWholeRewardPaid_, true)) return;
    InTransaction([this] {
        EarnGoldReward();
        PlayerOtherModes::Instance().level.AddExp(exp);
    });
    ReportReward();
}

void GameResult::ReportReward() const {
    GoogleCloudSave::UploadData2Cloud(true);
    EventCenter::Dispatch(ConstKey::Event_SwitchType, NewGiftType::Diamonds);
    AnalyticsSDKManager::AnalyticsEvent("currency_change", E_AnalyticsType::QarnData,
                                        {{"change_count", "+" + std::to_string(TotalReward())},
                                         {"change_type", "cash"},
                                         {"change_reason", "battle_reward"}});
}

} // namespace game
