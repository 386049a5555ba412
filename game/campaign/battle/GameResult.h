// The reward for a won battle.
#pragma once

#include <cstdint>
#include <string>

namespace game {

class GameResult {
  public:
    bool FirstCompleteMission = false;
    int64_t MissionReward = 0, HeadShotReward = 0, VIPReward = 0; // gold; `VIPReward` is only for members
    bool getHeadShotGold = false, VIPGold = false;
    bool IsVIP = false;
    std::string FaildTips;
    int exp = 0;

    int64_t TotalReward() const { return MissionReward + HeadShotReward + (IsVIP ? VIPReward : 0); }
    // Gold and experience are each paid only once, however often these functions are called.
    void EarnGoldReward();
    void EarnTotalReward(); // also pays the experience, and reports the reward

  private:
    void ReportReward() const; // also uploads the player's data
    bool isGoldPaid_ = false, isWholeRewardPaid_ = false;
};

} // namespace game
